#pragma once

#include <optional>

#include "app/Data/Leader/GemHole.h"
#include "rules/Stats.h"
#include "rules/StuffId.h"

// One row of the item table with the count that the player owns: an item, box, gem, fashion, ore or title.
struct ItemModule {
    explicit ItemModule(std::string_view itemId);
    ItemModule& update(const Json& count);

    bool isGem() const { return is("gem"); }
    bool isBox() const { return is("box"); }
    bool isFashion() const { return is("fashion"); }
    bool is(std::string_view typeWord) const { return item_id_.find(typeWord) != std::string::npos; }
    MainStats getFashionAddInfo() const { return fashionAdd_; }  // as fractions: 0.05 is 5 %

    std::string item_id_;
    std::string name_;
    std::string desc_;
    int quality_ = 0;
    int min_user_lv_ = 0;  // to use, open or inlay it
    std::string type_;     // a gem's colour; a fashion for the city has "city" in it
    std::vector<std::string> get_way_;
    Json offer_ = Json::object();
    Json other_message_ = Json::object();  // of a fashion: "extra_award", and "delay_time", the seconds it lasts

    // Of a box.
    std::string boxpic_;
    std::string box_type_;  // with "player_choice" the player picks one entry of `choice_`
    std::vector<StuffCount> choice_;

    // Of a gem.
    int gem_lv_ = 1;
    MainStats leaderAdd_;
    std::optional<GemHeroAdd> gem_card_offer_;

    // Of a fashion.
    std::string belong_;                      // the one leader who can wear it; empty for any
    std::vector<std::string> fashionAddTab_;  // its bonuses as texts

    int64_t num_ = 0;
    bool isNew_ = false;
    bool openTip_ = false;  // a box that the player can open

private:
    void setFashionAddInfo();

    MainStats fashionAdd_;
};
