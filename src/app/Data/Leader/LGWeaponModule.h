#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/Data/Leader/GemHole.h"
#include "rules/Stats.h"

// A god weapon: one that the player owns, or, built from its id alone, one that is on show.
struct LGWeaponModule {
    struct Attribute {
        std::string mykey;  // "attack_add"
        double mynum = 0;
        double basenum = 0;  // what the table gives a new weapon under that key
        std::string mytextnum, mypic;

        // Of a secondary attribute only.
        double mynumEx1 = 0;  // what the weapon's level adds
        int64_t mynumEx = 0;  // the same as it is shown
        int mylv = 0;         // the refine grade
        bool isLvMax = true;
        int64_t myneednum = 0;  // "8_item" for the next refine
        int64_t mynowexp = 0, myallexp = 0;
    };

    // What this weapon gives an attribute of another one that is refined with it.
    struct Offer {
        int num = 0;  // how many of its secondary attributes have that key
        std::string textnum = "???", maxminnum = "???";
    };

    explicit LGWeaponModule(std::string_view lgId, std::string_view uniqueId = {});
    LGWeaponModule& update(const Json& record);

    Stats getAddInfo() const;  // for the leader; the main attack doesn't count
    Offer getOfferText(std::string_view key) const;
    static std::string getTypePis(std::string_view key);  // empty for a key without an icon

    std::string lg_id_, ulgwid_;
    std::string name_;    // with its level
    std::string exname_;  // without
    std::string desc_;
    int left_weapon_ = 0, need_lv_ = 0, quality_ = 0, suit_ = 0;
    std::string lg_skill_;
    int effect_lv_ = 1, pos_ = 1;  // of the skill's animation

    int lv_ = 0, max_lv_ = 0;
    bool isLvMax_ = false;
    double baseLvAdd_ = 0;                                   // the share that the level adds to secondary attributes
    int64_t ironnum_ = 0, stonenum_ = 0, girlstonenum_ = 0;  // the next level's "8_item", "9_item" and "10_item"

    std::vector<Attribute> first_attr_;  // attack and hit
    std::vector<Attribute> second_attr_;
    std::map<std::string, double, std::less<>> second_attrOr_;
    GemHoles hole;
    int64_t mygodpower_ = 0;

private:
    void takeLevel(const Json& system);
    void takeAttributes(const Json& record);
    Attribute getAddText(std::string_view key, double value, const Json& refine = {}) const;
};
