#pragma once

#include <array>

#include "app/Data/Shops/ShopModule.h"
#include "engine/base/Weak.h"

// A shop's lists, in the order of its tabs.
enum class ShopList { goods, items, fashions };
std::string_view wordOf(ShopList);  // in replies and requests

// The values of `ShopModule::cellType_` that are told apart.
namespace ShopCell {
inline constexpr int guildGoods = 5, guildItem = 6;
}

// One shop as the last reply described it.
struct ShopPage {
    std::string shopType;
    std::string next_refresh_time;  // "2026-01-02 00:00:00"
    int me_guild_lv = 0;
    std::array<std::vector<ShopModule>, 3> lists;

    const std::vector<ShopModule>& list(ShopList which) const { return lists[size_t(which)]; }
    const ShopModule* find(ShopList, std::string_view goodsId) const;
    bool locks(const ShopModule& goods) const {
        return goods.cellType_ == ShopCell::guildItem && goods.guild_lv_ > me_guild_lv;
    }
};

// The six currency shops, and their red dots.
class ShopData : public virtual Mortal {
public:
    ShopData();

    void setShopData(const Json& block);
    void setShopRefreshTime(const Json& block);  // pages without goods

    const std::vector<ShopPage>& getShopData() const { return pages_; }
    const ShopPage& getShopDataByType(std::string_view type) const;  // an empty page when there is none
    // Pages are counted from 1. What isn't there reads as the first page, and as the normal shop.
    int getShopIdxByType(std::string_view type) const;
    std::string getShopTypeByIdx(int index) const;

    const std::vector<ShopModule>& getFashionCity() const { return cityFashions_; }
    std::vector<ShopModule> getFashionLeader(std::optional<std::string_view> leaderId = {}) const;
    std::vector<ShopModule> getAllFashion() const;

    // Whether there are goods that nobody has looked at on this device, under whichever account.
    bool checkShopRedTip(std::string_view type) const;
    void noteVisit(std::string_view type) const;
    static void setOldRefreshTime(std::string_view type, std::string_view refreshTime);

private:
    std::vector<ShopPage> pages_;
    std::vector<ShopModule> cityFashions_, leaderFashions_;
    ShopPage noPage_;
};
