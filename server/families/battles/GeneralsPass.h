#pragma once

#include "rules/battles/GeneralsPass.h"
#include "server/Account.h"

// How far a player has come on the pass since its generals were drawn.
struct PassCourse {
    SAVED_AS("generalsPass")

    // What is left of a unit's health, from 0 to 1, by card or leader id. Who isn't there is unhurt.
    using Health = std::map<std::string, double, std::less<>>;

    // Another lord as he was on that morning, whatever he has changed since.
    struct General {
        std::string uid;
        Json info, team;  // for his card, and to fight him
        RECORD(uid, info, team)
    };

    int64_t number = 0;          // of the courses so far
    Rows<General> generals{};    // by `numberId` of the barrier; empty until the player comes
    int beaten = 0, opened = 0;  // barriers and boxes, from the first on
    Health own{}, theirs{};      // theirs is the next general's
    std::vector<int64_t> crystals{};
    int64_t resets = 0;     // today
    int64_t goldBoxes = 0;  // that are on offer
    int64_t factor = 1;     // of the box that waits, as it was when its battle began
    bool isNew = false;     // the morning has renewed the pass, and the player hasn't been told

    int farthest = 0;  // the most barriers ever beaten
    Json deck = Json::object();
    RECORD(number, generals, beaten, opened, own, theirs, crystals, resets, goldBoxes, factor, isNew, farthest, deck)

    int barrier() const { return beaten == GeneralsPass::barriers ? GeneralsPass::allBeaten : beaten + 1; }
    bool hasBox() const { return opened < beaten; }
    void renew();
};
