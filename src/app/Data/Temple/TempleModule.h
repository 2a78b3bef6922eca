#pragma once

#include <map>
#include <optional>

#include "rules/Stats.h"
#include "rules/StuffId.h"

enum class GodState { locked = 1, callable, owned };

// One god of the temple, owned or not.
struct TempleModule {
    explicit TempleModule(std::string_view godId);
    TempleModule& update(const Json& record);
    GodState getState() const { return state_; }

    // The god items that the slots of its level take, and whether one of these slots has been filled.
    const std::vector<std::string>& slots() const;
    bool isFilled(size_t slot) const { return slot < gitem_.size() && !gitem_[slot].empty(); }

    std::string god_id_;
    std::string name_, desc_;
    std::string open_desc_;  // shown while it is locked
    std::string gskid_;      // its battle skill
    int gtype_ = 1;
    int stage_ = 5;
    std::optional<int> open_lv_;  // the trial level that makes it callable
    int64_t call_cost_gold_ = 1;
    std::map<std::string, std::vector<std::string>> gitem_lv_;  // by level
    int maxlv_ = 0;

    GodState state_ = GodState::locked;
    std::string ugid_;
    int index_ = 0;
    int lv_ = 1;
    int star_ = 1;
    std::vector<std::string> gitem_;  // what lies in each slot
    MainStats hero_add_;
};

// One kind of item that raises the gods, with the count that the player holds.
struct TempleItemModule {
    explicit TempleItemModule(std::string_view itemId);  // stays empty for an id without a row
    TempleItemModule& update(const Json& count);

    std::string gitem_id_;
    std::string name_, gitem_explain_;
    int stage_ = 0;
    std::vector<std::string> get_way_;
    std::vector<StuffCount> mychild_;  // the recipe; empty when it can't be composed
    int64_t need_gold_ = 0;
    MainStats provide_;

    int64_t num_ = 0;
    bool iscom_ = false;  // held, or composable from what is held
};
