#pragma once

#include <string>
#include <vector>

#include "rules/Stats.h"

// One line of what armour gives.
struct ArmorBonus {
    Stat propType;
    double num;
    std::string text;  // "ATK:+30"
};

// A piece of a hero's armour, owned or only shown.
struct ArmorModule {
    explicit ArmorModule(std::string_view armorId);  // throws a DataError for an id that the tables lack
    ArmorModule& update(const Json& record);

    std::string armor_id_;
    std::string name_ = "Nameless Armour";
    std::string desc_;
    std::string bonus_type_;  // pieces of one type feed each other's next stage
    int top_lv_ = 1;
    int stage_ = 1, quality_ = 1;
    int pos_ = 1;
    std::vector<ArmorBonus> suitData_;  // of six pieces of this stage

    std::string uaid_;
    std::string used_by_;  // the hero; empty when unworn
    int lv_ = 1;
    int64_t num_ = 1;
    std::vector<ArmorBonus> offerNow_;  // of this level

private:
    std::vector<ArmorBonus> levelBonus() const;
};

Stats sumOf(const std::vector<ArmorBonus>&);
