/*
 * Checks the shops from two sides. Some tests buy and look as a player and see how the goods on
 * offer change with a purchase, a refresh, a new day or a higher level. The others send no request
 * and go through the content, comparing prices, discounts and levels between tables, so that a
 * change in one table which contradicts another is noticed here.
 */
#include "rules/StuffId.h"
#include "rules/battles/ArenaTraits.h"
#include "rules/heroes/GearGrowth.h"
#include "rules/leader/LeaderEquipment.h"
#include "server/ServerLogic.h"

using namespace testing;

namespace {

class Market : public ServerLogic {
protected:
    // Keeps the order of the reply, so comparing two results also notices goods that have merely
    // changed places.
    std::vector<std::string> onSale(std::string_view list = "goods") {
        std::vector<std::string> ids;
        for (const Json& goods : ask(Req::ShopShopInfo)["shop"]["normal_shop"][list].items())
            ids.push_back(goods["goods_id"].toText());
        return ids;
    }
    void buy(std::string_view list, const std::string& id) {
        ask(Req::ShopBuy, {{"shop_type", "normal_shop"}, {"buy_type", list}, {"buy_id", id}, {"buy_num", 1}});
    }
};

}  // namespace

TEST_F(Market, TheDaysGoodsStayWhenALevelOrAFeaturePutsMoreOnSale) {
    enrol("Ann", account().room("3_1").lv(14).coin(5000).gold(500'000).stuff("7_item", 500));
    const std::vector<std::string> first = onSale();
    ask(Req::ShopRefreshGood, {{"shop_type", "normal_shop"}});
    const std::vector<std::string> paidFor = onSale();
    EXPECT_NE(paidFor, first);

    // Levels him up directly in the store. The account is a copy and has no effect before keep().
    Account grown = saved();
    grown.property.lv = 60;
    grown.property.next_guide_step = 0;
    world.accounts.keep(grown);
    // More goods are open to him now, but the ones he paid to see must not be replaced in the
    // middle of the day.
    EXPECT_EQ(onSale(), paidFor);
    buy("goods", paidFor.back());
    // What has been bought stays on the list, at its place.
    EXPECT_EQ(onSale(), paidFor);

    now += Calendar::day;
    EXPECT_NE(onSale(), paidFor);
}

TEST_F(Market, WhatIsSoldOnceInALifetimeIsGoneAfterwards) {
    enrol("Ann", account().coin(5000));
    buy("items", "96_item");
    EXPECT_THAT(onSale("items"), Not(Contains("96_item")));
}

// Each thing that a sale offers costs less than the market's daily price, by just what its tag says.
TEST_F(Market, SalesKeepWhatTheirTagsSay) {
    std::map<std::pair<std::string, std::string>, double> prices;  // of one, by its id and the currency
    // Brings every lot down to the price of one piece, a missing count meaning 1. A lot that is
    // itself reduced is entered at its old price, since discounts are measured from that.
    const auto note = [&](const Json& lots) {
        for (const Json& lot : lots.items())
            for (const Json& id : lot["of"].items())
                for (const auto& [currency, price] : lot["old_price"].orElse(lot["price"]).members())
                    prices[{id.toText(), currency}] = price.toReal() / lot["count"].toReal(1);
    };
    const Json market = world.content.own("market")["normal_shop"];
    note(market["items"]);
    // Comes after the items, so where both sell the same thing for the same currency, the price
    // from the goods counts.
    for (const Json& shelf : market["goods"].items()) note(shelf["lots"]);

    int sales = 0;
    for (const auto& [event, rules] : world.content.own("activities").members())
        for (const auto& [id, row] : rules["rows"].members()) {
            if (!row["discount"].exists()) continue;
            SCOPED_TRACE(event + " " + id);
            // The first currency of the cost is the one in which the award is valued as well.
            const auto [currency, cost] = row["cost"].members().front();
            std::vector<double> worth;  // what the player gets, or may choose from
            for (const auto& [thing, count] : row["award"].members()) {
                const auto price = prices.find({thing, currency});
                ASSERT_NE(price, prices.end()) << "the market doesn't sell " << thing << " for " << currency;
                // With get_type 2 the player picks one thing, so each gets a sum of its own and
                // must match the tag alone. Otherwise everything goes into a single sum.
                if (worth.empty() || row["get_type"] == 2) worth.push_back(0);
                worth.back() += price->second * count.toReal();
            }
            // The tag gives the price in tenths: a cost of 80 with a discount of 8 must stand
            // against goods worth 80 * 10 / 8 = 100. A difference of 1 is left for rounding.
            EXPECT_THAT(worth, Each(DoubleNear(cost.toReal() * 10 / row["discount"].toReal(), 1)));
            ++sales;
        }
    // Guards against a test that passes because it found no discounts to check.
    EXPECT_GT(sales, 15);
}

// What stands in a thing's own row, or in the rules of what takes it. A fashion is good for something while it hangs.
TEST_F(Market, NothingIsOnSaleBeforeItCanBeUsed) {
    // Finds the level from which a thing is of use, looking first at its kind and then at a few
    // single items. 0 means that nothing holds it back.
    const auto levelFor = [&](const std::string& id) -> int64_t {
        const std::string kind{StuffId::typeWordOf(id)};
        if (kind == "equipment") return world.content.table("lweaponidconfig")[id]["require_lv"].toInt();
        if (kind == "lgweapon") return world.content.table("lgweaponconfig")[id]["need_lv"].toInt();
        if (kind == "box") return world.content.table("itemconfig")[id]["min_user_lv"].toInt();
        // What feeds treasures is useless before the treasures themselves, so both wait for the
        // level of the same hero stage.
        const bool isForTreasures =
            kind == "treasure" || std::ranges::count(GearGrowth::treasureExpItems, std::string_view(id)) > 0;
        if (isForTreasures)
            return world.content.table("cardstageconfig")[std::to_string(GearGrowth::treasureHeroStage)]["need_card_lv"]
                .toInt();
        // Json holds the values because one comes out of a table and the others are plain numbers.
        const std::map<std::string, Json> others{{"13_item", GearGrowth::treasureRefineLevel},
                                                 {"99_item", world.content.table("mainconfig")["weapon_gacha_open"]},
                                                 {LeaderEquipment::starStone, LeaderEquipment::starsOpenAt}};
        const auto found = others.find(id);
        return found == others.end() ? 0 : found->second.toInt();
    };
    for (const char* shop : {"normal_shop", "guild_shop", "pvp_shop"}) {
        const Json lists = world.content.own("market")[shop];
        std::vector<Json> lots = lists["items"].items();
        for (const Json& shelf : lists["goods"].items())
            for (const Json& lot : shelf["lots"].items()) lots.push_back(lot);
        // A lot without show_lv is on sale from level 1, so it may hold nothing that needs more
        // than that.
        for (const Json& lot : lots)
            for (const Json& id : lot["of"].items())
                EXPECT_GE(std::max<int64_t>(lot["show_lv"].toInt(), 1), levelFor(id.toText())) << shop << " " << id;
    }
}

TEST_F(Market, ALaterArenasShopOpensWithItsArena) {
    const auto shops = [&] {
        std::vector<std::string> names;
        for (const auto& [name, page] : ask(Req::ShopShopInfo)["shop"].members()) names.push_back(name);
        return names;
    };
    // One level short of what the next arena asks for.
    enrol("Ann", account().lv(44));
    EXPECT_THAT(shops(), AllOf(Contains("pvp_shop"), Not(Contains("war_shop")), Not(Contains("chaos_shop"))));
    TestAccount grown = account().lv(45);
    // The level alone isn't enough: the arena also wants a number of heroes, taken here from its
    // own entry rule.
    for (int hero = 1; hero <= warlordsEntry.needHeroNum; ++hero) grown.given(std::to_string(hero) + "_card");
    enrol("Bo", grown);
    EXPECT_THAT(shops(), AllOf(Contains("war_shop"), Not(Contains("chaos_shop"))));
}

// By what the market asks for a pouch of gold, and a refill for sweep tickets.
TEST_F(Market, AVipPackHoldsWhatItIsSaidToBeWorth) {
    const Json prices = world.content.own("top_up")["pack_price_per_level"];
    // What one piece of gold costs in coins, from a pouch at 10 coins.
    const double ofGold = 10.0 / world.content.table("itemconfig")["5_box"]["offer"]["gold"].toReal();
    const double ofTicket = world.content.table("buytimesconfig")["1"]["buy_ticket_coin"].toReal() /
                            world.content.own("refills")["ticket"]["ticket"].toReal();
    for (const auto& [level, row] : world.content.table("vipconfig").members()) {
        const Json pack = row["vip_pack"];
        // The sum below knows these two alone. Anything else in a pack would be left out of its
        // worth, so it has to fail here.
        ASSERT_EQ(pack.size(), 2u) << "gold and tickets";
        const double worth = pack["gold"].toReal() * ofGold + pack["ticket"].toReal() * ofTicket;
        // The claim grows with the level: at VIP 3 the contents must be worth at least three times
        // the first price.
        EXPECT_LE(prices[0].toReal() * std::stod(level), worth) << "VIP " << level;
    }
    EXPECT_LT(prices[1].toInt(), prices[0].toInt());
}
