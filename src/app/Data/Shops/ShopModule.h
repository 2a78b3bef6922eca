#pragma once

#include "app/Data/Rules/StuffInfo.h"
#include "rules/trade/Tiers.h"

// One entry of a shop: what it offers, for how much, and how often.
struct ShopModule {
    ShopModule& update(const Json& record);

    // What the n-th purchase, counted from 1, costs in the main currency.
    int64_t getPriceByTimes(int64_t n) const;
    RisingPrice risingPrice() const { return {buy_times_price_, listPrice_, bought_times_}; }
    // How many purchases a VIP level allows.
    int64_t getTimesByVip(int vipLevel) const;
    int vipWithMore(int vipLevel) const;  // the first level above it that allows more; 0: none does

    std::string goods_id_;
    std::string name_, desc_;
    int quality_ = 1;
    int recommend_ = 0;  // 1: marked as recommended
    int cellType_ = 0;   // the kind of cell that shows it; the shop's store says

    std::string offerId_;     // bare
    std::string offerIdOld_;  // as the server names it
    int64_t offerNum_ = 0;
    bool exPatch_ = false, exMessage_ = false, isCard_ = false;
    StuffInfo stuffInfo_;

    std::string priceType_, priceType2_;  // the second is empty when there is one currency
    int64_t priceNum_ = 0;                // of the next purchase
    int64_t priceNum2_ = 0;
    std::string priceTypeOld_;  // struck through
    int64_t priceNumOld_ = 0;
    Tiers buy_times_price_;  // from which purchase on which price holds

    std::string buy_type_;  // "once_per_day", "once" or "unlimit"
    Tiers buy_times_;       // from which VIP level on how many purchases are allowed
    int64_t bought_times_ = 0, left_times_ = 0;
    bool is_sold_ = false;
    int need_vip_ = 0, guild_lv_ = 0, show_lv_ = 0;
    std::string start_time_, end_time_;

private:
    void takeOffer(const Json&);
    void takePrices(const Json& record);

    int64_t listPrice_ = 0;  // before the first step of `buy_times_price_`
};
