#pragma once

#include "server/States.h"

class Content;

// A player's heroes, what they wear, and the barracks. Gear is kept by unique id, and knows who wears it.
struct Army {
    SAVED_AS("army")

    struct Potential {
        int64_t attack_know = 0, defence_know = 0, hp_know = 0, mdefence_know = 0;
        int64_t understandin = 0, exchange_understandin = 0;
        RECORD(attack_know, defence_know, hp_know, mdefence_know, understandin, exchange_understandin)
    };
    struct Office {
        int lv = 1;
        int64_t up_time = 0;
        RECORD(lv, up_time)
    };
    struct Hero {
        int lv = 1, stage = 1, star = 1;
        int64_t exp = 0;            // all that it has gathered
        std::vector<int> skills{};  // their levels, in the order of its row
        Potential potential{};
        Office office{};
        std::string starterWeapon{};  // the unique id of the weapon that it came with
        RECORD(lv, stage, star, exp, skills, potential, office, starterWeapon)
    };
    struct Gear {
        std::string kind;  // the id of its row
        std::string used_by{};
        int lv = 1, refinelv = 0;
        int64_t exp = 0;       // a treasure has this in place of a level
        bool starter = false;  // a weapon that came with its hero
        RECORD(kind, used_by, lv, refinelv, exp, starter)
    };
    using GearSet = std::map<std::string, Gear, std::less<>>;

    std::map<std::string, Hero, std::less<>> heroes;
    GearSet weapons, treasures, armor;
    int64_t lastGearId = 0;
    int64_t barracksPeople = 0;  // all that were ever hired

    RECORD(heroes, weapons, treasures, armor, lastGearId, barracksPeople)

    // Adds a hero with its starter weapon; false when it is there already. Both throw a DataError for an unknown id.
    bool recruit(const std::string& cid, const Content&);
    Gear& addGear(const Gear&, const Content&);
    // And the levels that it is worth, up to `topLevel`, the lord's: there a hero gathers up to one point short of the
    // next. One that stands higher already stays there. Answers how many levels it was.
    int gainExp(const std::string& cid, int64_t amount, int topLevel, const Content&);
    // Off those whose stage is too low for one: their screens would hide it behind a lock.
    void takeOffHiddenTreasures();
};
