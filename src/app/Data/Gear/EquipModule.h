#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/Data/Rules/Cost.h"
#include "engine/base/Json.h"

// A hero's weapon, owned or only shown. One that has merged no record has neither power nor sale value.
struct EquipModule {
    static constexpr int lowestRefinedQuality = 2;

    // Throws a DataError for an id that the tables lack. `EquipData::getBaseEquipByWid` is the faster way to one.
    explicit EquipModule(std::string_view wid);
    // Also takes a plain "lv" or "refinelv", for previews on a copy.
    EquipModule& update(const Json& record);

    double getPowerRefineRate(std::optional<int> refineLevel = {}) const;
    int64_t getRefineCost(int targetLevel) const;  // in gold
    int64_t getSellGold() const;

    std::string wid_, orname_;
    std::string desc_, display_;  // both end with who can wear it
    double power_ = 0, hit_right_ = 0;
    int quality_ = 1;
    int pinji_ = 1;             // the grade, finer than the quality
    int left_weapon_ = 1;       // its type for the barracks' bonus and in battle
    int right_weapon_ = 1;      // heroes wear weapons of their own kind
    std::string related_hero_;  // empty for any hero of its kind
    int64_t weapon_patch_ = 0, patch_gold_ = 0;
    std::vector<std::string> patch_getway_;
    std::string disintegrateitem_;
    int64_t disintegrateitemnum_ = 0;
    int maxlv_ = 100, refinemaxlv_ = 0;
    std::vector<int64_t> uplvcostgoldcfg_, refinelvgold_;  // the gold of each level, from level 1 on

    std::string uwid_;
    std::string used_by_;     // the hero; empty when unworn
    std::string name_;        // with the refine level
    bool bornequip_ = false;  // it came with its hero
    int lv_ = 1, refinelv_ = 0;
    int64_t mypower_ = 0;
    double myhit_right_ = 0;
    int64_t uplvcostgold_ = 0, sellgold_ = 0;
    Cost refineCost_;  // a weapon's id means spare ones of it
    int64_t refineGold_ = 0;
    bool redtip_ = false;  // better than the worn weapon that it was last compared with

private:
    void readGoldTables();
    std::string wearersText() const;
};
