#pragma once

#include <string>
#include <vector>

#include "app/Data/Rules/Cost.h"
#include "rules/Stats.h"

// A treasure, owned or only shown. Its main stat grows with level and refining, its second stays as it is.
struct WeaponBabyModule {
    struct Progress {
        int lv;
        double percent;  // of the way to the next level; 100 where it can't rise
        bool operator==(const Progress&) const = default;
    };

    explicit WeaponBabyModule(std::string_view tid);  // throws a DataError for an id that the tables lack
    // Also takes a plain "lv" or "refinelv", for previews on a copy.
    WeaponBabyModule& update(const Json& record);

    double getRefineRate(std::optional<int> refineLevel = {}) const;
    // Where that much experience gets it: never beyond the player's own level.
    Progress getLvExpPercent(int64_t exp) const;
    double getAddNumWithType(Stat) const;
    static std::string pictureOf(Stat);  // its name on a small plate

    std::string tid_, orname_;
    std::string desc_, display_;
    int quality_ = 0;
    int refinemaxlv_ = 0;
    int64_t offer_exp_ = 0;  // when it is fed to another
    std::vector<std::string> get_way_;
    std::optional<Stat> type_, type2_;
    double offernum_ = 0, offernum2_ = 0;
    std::string offerWord_, offerWord2_;
    std::string offerpic_, offerpic2_;

    std::string utid_;
    std::string used_by_;  // the hero; empty when unworn
    std::string name_;     // with the refine level
    int lv_ = 1, refinelv_ = 0;
    int64_t current_exp_ = 0;
    Cost refineCost_;  // a treasure's id means spare ones of it
    int64_t refineGold_ = 0;
    double myoffernum_ = 0, myoffernum2_ = 0;
    bool redtip_ = false;  // better than the treasure that the store was last asked about
};
