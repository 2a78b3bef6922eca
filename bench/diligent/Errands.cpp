// What the diligent player claims, opens, draws and buys.

#include "Diligent.h"
#include "app/Data/Activities/ActivityAwardData.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Activities/HappySkyData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Draws/BarGachaData.h"
#include "app/Data/Draws/WeaponGachaData.h"
#include "app/Data/Events/SnatchData.h"
#include "app/Data/Events/WorshipData.h"
#include "app/Data/Events/ZhaoCaiData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/Timers.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Shops/ShopData.h"
#include "app/Data/Social/EmailData.h"
#include "rules/trade/Bag.h"
#include "rules/trade/DrawTable.h"
#include "rules/trade/Draws.h"

namespace {

constexpr int64_t diamondsKept = 150;  // for the day's stamina and pills
constexpr char buns[] = "21_item", wine[] = "2_item", grain[] = "123_item";

int64_t owned(std::string_view stuffId) {
    return ComFunc::getNumById(stuffId);
}

bool boughtToday(std::string_view kind) {
    return Diligent::user().vipInfo_[kind].toInt() > 0;
}

}  // namespace

// Flags and timers in the client's stores are looked at first, so that he spares himself requests
// with nothing to fetch. The usual activities stand last because the method returns early if they
// have none.
void Diligent::claimAwards() {
    if (the<EmailData>().getRedTip()) ask(Req::MailGetAllAward);
    if (user().guild_id_.empty() && ComFunc::checkOpen(Feature::union_, Quiet::yes)) ask(Req::GuildAutoEnterGuild);
    if (const Meal meal = ComFunc::checkGetStamina(); meal.canGet)
        ask(Req::BuyGetStamimaFree, {{"statima_free_type", meal.name}});
    if (!boughtToday("buy_gold_times") && user().coin_ >= diamondsKept) ask(Req::BuyBuyGold, {{"num", 1}});

    ActivityData& activities = the<ActivityData>();
    // Zero means that the timed award is ready. The lines below count on a chain with at least one
    // row in that case.
    if (activities.getTimeAwardTime() == 0) {
        const ActivityEntry& chain = *activities.getTimeAward();
        ask(Req::ActiveGetAward, {{"award_type", chain.myId}, {"award_id", chain.myData.front().award_id}});
    }

    const ActivityAwardData& hub = the<ActivityAwardData>();
    if (!hub.getRedTip() || !ask(Req::ActiveGetUsualActiveInfo)) return;
    // Claims are gathered first and sent afterwards, since a reply may change the pages that the
    // loop is walking.
    std::vector<Json> due;
    const auto note = [&](const std::string& type, const std::vector<ClaimRow>& rows, size_t offered = SIZE_MAX) {
        for (size_t i = 0; i < std::min(rows.size(), offered); ++i)
            if (rows[i].claimable()) due.push_back({{"award_type", type}, {"award_id", rows[i].award_id}});
    };
    for (const ActivityEntry& page : hub.getAllActivityInfo()) {
        // The first row of the tasks tells the day, and three rows belong to each: on day 2 only
        // the first 6 are looked at, even if a later one seems claimable.
        const bool byDay = page.myId == "task_award" && !page.myData.empty();
        note(page.myId, page.myData, byDay ? size_t(3 * page.myData[0]["now_process"].toInt()) : SIZE_MAX);
        note("full_sign_award", page.myFullData);
    }
    note("taskToken_award", hub.getDailyTaskBox());
    for (const Json& claim : due) ask(Req::ActiveGetUsualAward, claim);
}

// Of what is sold there he buys what a promotion lacks, as in the shops.
void Diligent::useTheEvents() {
    ask(Req::ActiveGetActiveInfo);
    const Cost lacking = lackingMaterials();
    // Each price must fit its own purse. With 240 diamonds 90 are free to spend, so a row that
    // costs 100 is passed over; with 250 it can be bought.
    const auto affords = [](const ClaimRow& row) {
        return std::ranges::all_of(row["cost"].members(), [](const Json::Member& price) {
            const int64_t spare = price.key == "gold"   ? spareGold()
                                  : price.key == "coin" ? user().coin_ - diamondsKept
                                                        : owned(price.key);
            return price.value.toInt() <= spare;
        });
    };
    // What costs nothing is taken whatever it holds; what costs something must hold at least one
    // lacking material.
    const auto wants = [&](const ClaimRow& row) {
        if (!row.claimable()) return false;
        if (!row["cost"].exists()) return true;
        return affords(row) && std::ranges::any_of(row.awardList, [&](const StuffInfo& award) {
                   return lacking.contains(award.myId_);
               });
    };
    for (const ActivityEntry& page : std::vector(the<ActivityData>().getAllActivityInfo()))
        for (const ClaimRow& row : page.myData)
            if (page.myId != "lucky_grid" && wants(row)) {
                const Json choice = row["get_type"] == 2 ? Json(row.awardList.front().myId_) : Json();
                ask(Req::ActiveGetAward, {{"award_type", page.myId}, {"award_id", row.award_id}, {"item_id", choice}});
            }
}

// What can be drawn for nothing, and a stake where more comes back than is laid.
void Diligent::tryHisLuck() {
    const ActivityData& hub = the<ActivityData>();
    // The price is looked up for the next spin: with now_cnt 0 it is that of spin 1. He spins once
    // per visit, and only if that price is zero.
    if (const ActivityEntry* wheel = hub.getAllActivityInfoById("lucky_wheel");
        wheel && DrawTable(wheel->value["cost_coin"]).of(wheel->value["now_cnt"].toInt() + 1) == 0)
        ask(Req::ActiveRollLuckyWheel, {{"num", 1}});
    if (const ActivityEntry* camera = hub.getAllActivityInfoById("ar_gacha"); camera && ask(Req::ARGachaInfo))
        for (int64_t left = camera->value["daily_rest_cnt"].toInt(); left > 0; --left) {
            // Stops at the first marker whose award has gold. If none of 1 to 5 has it, 6 is taken
            // unchecked.
            int marker = 1;
            while (marker < 6 && !hub.getARGachaAward(std::to_string(marker))["gold"].toBool()) ++marker;
            if (!ask(Req::ARGacha, {{"choice", std::to_string(marker)}})) break;
        }
    if (the<UserData>().checkShowTimeZhaoCai() && the<ZhaoCaiData>().getRed() && ask(Req::ActiveGetJackpotInfo) &&
        user().coin_ >= the<ZhaoCaiData>().getInfo()["cost_coin"].toInt() + diamondsKept)
        ask(Req::ActiveRollJackpot, Json::object());

    SnatchData& lottery = the<SnatchData>();
    if (lottery.getLotteryToken() > 0 && the<UserData>().checkLottery() && ask(Req::Active_LotteryInfo) &&
        !lottery.getLotteryInfoAward().empty()) {
        const SnatchGood good = lottery.getLotteryInfoAward().back();
        const int64_t shares = lottery.getMaxSnatchNumber(good.cost_token, good.cost_coin, 20).shares;
        // For 3 shares at 10 diamonds he must hold 180: 30 for the stake and 150 kept.
        if (shares > 0 && user().coin_ >= shares * good.cost_coin + diamondsKept)
            ask(Req::Active_BuyLottery, {{"good_id", good.good_id}, {"cnt", shares}, {"cycle", good.cycle}});
    }
}

// What awaits him in the city itself.
void Diligent::visitTheCity() {
    if (user().can_red_gift_) ask(Req::MainGetRedGift);
    if (the<WorshipData>().redTip()) ask(Req::WorshipKneelOther);

    const HappySkyData& carnival = the<HappySkyData>();
    if (!the<UserData>().checkShowHappySky() || !carnival.getRedTip() || !ask(Req::ActiveGetJoyInfo)) return;
    std::vector<Json> due;
    // All days up to the current one are searched, so a task left over from an earlier day is
    // still claimed if its row allows it.
    for (int64_t day = 1; day <= carnival.getAllHappySkyExInfo().day; ++day)
        for (const ActivityEntry& category : carnival.getAllHappySkyInfoByItag(day)->myData)
            for (const ClaimRow& task : category.myData)
                if (task.claimable())
                    due.push_back({{"day", day}, {"joy_name", category.myId}, {"award_id", task.award_id}});
    for (const Json& claim : due) ask(Req::ActiveGetJoyAward, claim);
    // The tip is read again here, because the claims just sent may have made the final award due.
    if (carnival.getRedTip()) ask(Req::ActiveGetJoyFinalAward);
}

void Diligent::openChests() {
    const DungeonData& campaign = the<DungeonData>();
    // Floors already passed are looked through each time, so a chest whose stars are won later is
    // still opened. With 12 stars on a floor, a chest of 10 opens and one of 15 doesn't.
    for (int floor = 1; floor <= campaign.getNowFloor(); ++floor)
        for (const StarChest& chest : campaign.chestsOf(floor))
            if (!chest.has_got && chest.star <= campaign.starsOfFloor(floor))
                ask(Req::DungeonGetWorldAward, {{"world_id", floor}, {"star", chest.star}});
}

void Diligent::unpack() {
    const ItemData& bag = the<ItemData>();
    for (const auto& [id, item] : bag.getAllUserItems()) {
        if (!item.isBox() || item.num_ == 0 || item.min_user_lv_ > user().lv_) continue;
        // Where a box lets him choose, the first choice is taken for all of its kind, since the
        // whole stack is opened with one request.
        const Json choice = item.choice_.empty() ? Json() : Json(item.choice_[0].id);
        ask(Req::PackOpenBox, {{"box_id", id}, {"box_num", item.num_}, {"player_choice", choice}});
    }
    if (const int64_t sacks = owned(grain)) ask(Req::BuyUseItems, {{"item_id", grain}, {"num", sacks}});
    // For a hero he may spend all his gold, for a weapon only what spareGold leaves. The shards
    // are copied, since making something may change the list.
    for (const Shards& shards : std::vector(bag.getAllUserCardPatch()))
        if (shards.num_ >= shards.needed_ && shards.patch_gold_ <= user().gold_)
            ask(Req::CardMakeCardsByPatch, {{"card_patch", StuffId(shards.id_).bare + "_patch"}});
    for (const Shards& shards : std::vector(bag.getAllUserWeaponPatch()))
        if (shards.num_ >= shards.needed_ && shards.patch_gold_ <= spareGold())
            ask(Req::WeaponMakeWeaponByPatch, {{"weapon_patch", StuffId(shards.id_).bare + "_patch"}});
}

void Diligent::draw() {
    const BarGachaData& tavern = the<BarGachaData>();
    const Json once{{"is_ten", 0}};
    ask(Req::GachaGetGachaInfo);
    if (tavern.getGoldGachaInfo().isFree()) ask(Req::GachaGoldGacha, once);
    // Ten at once are drawn only when three times the price is spare: at 9,000 he needs 27,000.
    // Here is_ten is 9, while the weapon draw below takes 1.
    while (spareGold() >= 3 * tavern.getGoldGachaInfo().ten_cost && ask(Req::GachaGoldGacha, {{"is_ten", 9}})) {
    }
    // The state is read anew before each draw, so a free one can be followed by paid ones as long
    // as 150 diamonds remain. The break on a refusal keeps him from trying forever.
    while (tavern.getCoinGachaInfo().isFree() || user().coin_ >= tavern.getCoinGachaInfo().single_cost + diamondsKept)
        if (!ask(Req::GachaCoinGacha, once)) break;
    if (owned(Bag::singleDrawOrder) > 0) ask(Req::GachaCoinGacha, once.with("use_item", 1));
    if (owned(Bag::tenDrawOrder) > 0) ask(Req::GachaCoinGacha, {{"is_ten", 9}, {"use_item", 1}});
    if (owned("gachaToken") > 0 && ask(Req::gachaLimitGachaInfo)) ask(Req::gachaLimitGacha, {{"is_ten", 0}});

    const bool drawsWeapons = user().lv_ >= the<DICT>().serverMainCfg["weapon_gacha_open"].toInt();
    if (!drawsWeapons || !ask(Req::WeaponGachaInfo)) return;
    while (the<WeaponGachaData>().getGachaInfo()["is_free"].toBool() || owned(Draws::forgeOrder(false)) > 0)
        if (!ask(Req::WeaponGacha, {{"is_ten", 0}})) break;
    while (owned(Draws::forgeOrder(true)) > 0 && ask(Req::WeaponGacha, {{"is_ten", 1}})) {
    }
}

// Gold and diamonds go only for what he lacks. The tokens of a shop buy the best that it has, and when there are many,
// anything.
void Diligent::shop() {
    const Cost lacking = lackingMaterials();
    const auto wants = [&](const ShopModule& ware) {
        const std::string& id = ware.goods_id_;
        if (ware.left_times_ == 0 || ware.is_sold_) return false;
        if (!ware.priceType2_.empty() && (ware.priceType2_ != "gold" || ware.priceNum2_ > spareGold())) return false;
        // Unlike the draws, this may use up the diamonds that are kept back.
        if (ware.priceType_ == "coin") return lacking.contains(id) && ware.priceNum_ <= user().coin_;
        if (ware.priceType_ != "gold") {
            // At a price of 20 tokens, a lacking material, a hero's shards or a treasure needs 20
            // in hand, and anything else needs 100.
            const bool isPrecious = lacking.contains(id) || id.ends_with("_card_patch") || id.ends_with("_treasure");
            return owned(ware.priceType_) >= ware.priceNum_ * (isPrecious ? 1 : 5);
        }
        if (ware.priceNum_ > spareGold()) return false;
        // He buys wine only when he has none and a favourite lags two levels or more: at level 30
        // a hero of 28 counts, one of 29 doesn't. favourites() must name heroes he owns, as the
        // card found is used unchecked.
        if (id == wine)
            return owned(wine) == 0 && std::ranges::any_of(favourites(), [](const std::string& cid) {
                       return the<CardData>().getAllUserCardsByUcid(cid)->lv_ < user().lv_ - 1;
                   });
        if (id.ends_with("_treasure")) return the<WeaponBabyData>().getAllUserWeaponBaby().size() < placesInTheTeam();
        if (!id.ends_with("_equipment")) return lacking.contains(id);
        // Gear must ask for a higher level than what the leader wears in the same place, so an
        // equal piece is left; an empty place takes whatever is offered.
        const LWeaponModule piece(id);
        const LWeaponModule* worn = the<LeaderData>().getLeaderInfo().getEqTeamWithPos(piece.pos_);
        return !worn || worn->require_lv_ < piece.require_lv_;
    };
    ask(Req::ShopShopInfo);
    // The wares are copies, but wants reads the purses anew before each one, so an earlier
    // purchase counts against the next.
    for (const ShopPage& page : std::vector(the<ShopData>().getShopData()))
        for (const ShopList list : {ShopList::goods, ShopList::items})
            for (const ShopModule& ware : page.list(list))
                if (wants(ware))
                    ask(Req::ShopBuy, {{"shop_type", page.shopType},
                                       {"buy_type", wordOf(list)},
                                       {"buy_id", ware.goods_id_},
                                       {"buy_num", 1}});
}

// He buys the one helping a day that a task asks for.
bool Diligent::findStamina() {
    // With 12 or more he needs none, and false lets play go on to its other battles. Buns from the
    // bag come before the one purchase of the day, which may dip into the diamonds kept back.
    constexpr int64_t dearestBattle = 12, price = 50;
    if (user().stamina_ >= dearestBattle) return false;
    if (owned(buns) > 0) return ask(Req::BuyUseItems, {{"item_id", buns}, {"num", 1}});
    return !boughtToday("buy_statima_times") && user().coin_ >= price && ask(Req::BuyBuyStamina, {{"num", 1}});
}
