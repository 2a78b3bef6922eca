/*
 * Holds the shops' pages as the last reply gave them and tells when a shop has new stock. Base
 * data builds pages with only their refresh time; a shop reply builds them anew the same way and
 * then fills in the goods. The normal shop's fashions are also copied into two lists, which
 * outlast replies without that shop. For the red dot, two times per shop are kept in the settings,
 * written by noteVisit and read by checkShopRedTip.
 */
#include "app/Data/Shops/ShopData.h"

#include <algorithm>

#include "app/Data/Items/ItemModule.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Services.h"
#include "engine/base/Settings.h"

namespace {

struct ShopRow {
    std::string_view type;
    std::array<int, 3> cellTypes;  // by list; 0: it has none
    std::optional<Feature> gate{};
};

// Pages follow the order of these rows, and absent shops leave no gap: if a reply has only
// general_shop and pvp_shop, the latter is page 2. Lists not given a cell type are 0 and are
// skipped.
constexpr ShopRow shopRows[]{
    {"normal_shop", {1, 2, 9}},
    {"general_shop", {4}, Feature::killGeneral},
    {"guild_shop", {ShopCell::guildGoods, ShopCell::guildItem}, Feature::union_},
    {"pvp_shop", {7}, Feature::pvp},
    {"war_shop", {10}, Feature::pvp},
    {"chaos_shop", {10}, Feature::pvp},
};

const ShopRow* rowOf(std::string_view type) {
    const ShopRow* row = std::ranges::find(shopRows, type, &ShopRow::type);
    return row == std::end(shopRows) ? nullptr : row;
}

// The money of the three-team arena's shop is won there alone.
bool isInEdition(std::string_view type) {
    return type != "chaos_shop" || UserData::getShowFeaturesEN(4);
}

// Asked quietly, because a red dot check must not raise a toast. An unknown shop counts as locked.
bool isUnlocked(std::string_view type) {
    const ShopRow* row = rowOf(type);
    return row && (!row->gate || ComFunc::checkOpen(*row->gate, Quiet::yes));
}

bool isForHiddenFeature(const ShopModule& goods) {
    return StuffId::typeWordOf(goods.offerId_) == "delicacy" && !UserData::getShowFeaturesEN(3);
}

// The bare type is already the key of the last visit, so the restock time needs one of its own:
// "pvp_shop" and "pvp_shopold".
std::string seenKeyOf(std::string_view type) {
    return std::string(type) + "old";
}

}  // namespace

std::string_view wordOf(ShopList list) {
    // The words stand in the order of ShopList, whose value is the index.
    return std::array{"goods", "items", "fashions"}[size_t(list)];
}

// The pointer leads into the page's own list and doesn't outlast the next rebuilding of the pages.
const ShopModule* ShopPage::find(ShopList which, std::string_view goodsId) const {
    const auto found = std::ranges::find(list(which), goodsId, &ShopModule::goods_id_);
    return found == list(which).end() ? nullptr : &*found;
}

ShopData::ShopData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::GetBaseData}, [this](const Json& data) { setShopRefreshTime(data["shop"]); });
    replies.on(*this, {Req::ShopShopInfo, Req::ShopRefreshGood, Req::ShopBuy},
               [this](const Json& data) { setShopData(data["shop"]); });
    replies.on(*this, {Req::ShopBuy}, [](const Json& data) { ComFunc::showAwardAlert(data["award_show"]); });
}

void ShopData::setShopRefreshTime(const Json& block) {
    // Goods go along with the pages, so base data that comes after a shop reply leaves the lists
    // empty until the next shop reply.
    pages_.clear();
    for (const ShopRow& row : shopRows) {
        if (!block[row.type].exists() || !isInEdition(row.type)) continue;
        ShopPage& page = pages_.emplace_back();
        page.shopType = row.type;
        page.next_refresh_time = block[row.type]["next_refresh_time"].toText();
    }
}

void ShopData::setShopData(const Json& block) {
    setShopRefreshTime(block);
    for (ShopPage& page : pages_) {
        const Json shop = block[page.shopType];
        page.me_guild_lv = int(shop["me_guild_lv"].toInt());
        for (size_t i = 0; i < page.lists.size(); ++i) {
            // The row is there for certain, since pages are made only from shopRows.
            const int cellType = rowOf(page.shopType)->cellTypes[i];
            if (cellType == 0) continue;
            for (const Json& record : shop[wordOf(ShopList(i))].items())
                page.lists[i].emplace_back().update(record).cellType_ = cellType;
            // Done after the filling, because the check needs the offer id that update has read.
            std::erase_if(page.lists[i], isForHiddenFeature);
        }
    }
    // A reply about other shops must not empty the fashions.
    if (!block["normal_shop"].exists()) return;
    cityFashions_.clear();
    leaderFashions_.clear();
    for (const ShopModule& fashion : getShopDataByType("normal_shop").list(ShopList::fashions)) {
        const bool isForCity = ItemModule(fashion.offerId_).type_.find("city") != std::string::npos;
        (isForCity ? cityFashions_ : leaderFashions_).push_back(fashion);
    }
}

const ShopPage& ShopData::getShopDataByType(std::string_view type) const {
    const auto found = std::ranges::find(pages_, type, &ShopPage::shopType);
    return found == pages_.end() ? noPage_ : *found;
}

int ShopData::getShopIdxByType(std::string_view type) const {
    const auto found = std::ranges::find(pages_, type, &ShopPage::shopType);
    return found == pages_.end() ? 1 : int(found - pages_.begin()) + 1;
}

std::string ShopData::getShopTypeByIdx(int index) const {
    return index >= 1 && index <= std::ssize(pages_) ? pages_[size_t(index - 1)].shopType : "normal_shop";
}

std::vector<ShopModule> ShopData::getFashionLeader(std::optional<std::string_view> leaderId) const {
    std::vector<ShopModule> fashions;
    for (const ShopModule& fashion : leaderFashions_)
        if (!leaderId || ItemModule(fashion.offerId_).belong_ == *leaderId) fashions.push_back(fashion);
    return fashions;
}

std::vector<ShopModule> ShopData::getAllFashion() const {
    std::vector<ShopModule> fashions = leaderFashions_;
    fashions.insert(fashions.end(), cityFashions_.begin(), cityFashions_.end());
    return fashions;
}

// The shop's next restock counts once its time has come and the last visit was before it. The
// remembered restock covers pages that have already moved on: after a visit at 100 with a restock
// due at 200, a page at 250 may name 300, yet 200 has passed since the visit and the dot lights. A
// remembered time of 0 lights it too.
bool ShopData::checkShopRedTip(std::string_view type) const {
    const std::string& nextRefresh = getShopDataByType(type).next_refresh_time;
    if (nextRefresh.empty() || !isUnlocked(type)) return false;
    const int64_t lastLook = the<Settings>().getInt(type), seen = the<Settings>().getInt(seenKeyOf(type));
    const auto cameUnseen = [&](int64_t restock) {
        return restock <= the<ServerClock>().getTimeStamp() && lastLook < restock;
    };
    return cameUnseen(ComFunc::stringToDate(nextRefresh)) || seen == 0 || cameUnseen(seen);
}

void ShopData::noteVisit(std::string_view type) const {
    the<Settings>().set(type, the<ServerClock>().getTimeStamp());
    // Remembers which restock was due at this visit. If the page has no time, the one remembered
    // before stays.
    setOldRefreshTime(type, getShopDataByType(type).next_refresh_time);
}

void ShopData::setOldRefreshTime(std::string_view type, std::string_view refreshTime) {
    if (!refreshTime.empty()) the<Settings>().set(seenKeyOf(type), ComFunc::stringToDate(refreshTime));
}
