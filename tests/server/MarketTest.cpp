#include "server/ServerLogic.h"

using namespace testing;

namespace {

class Market : public ServerLogic {
protected:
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

    Account grown = saved();
    grown.property.lv = 60;
    grown.property.next_guide_step = 0;
    world.accounts.keep(grown);
    EXPECT_EQ(onSale(), paidFor);
    buy("goods", paidFor.back());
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
    const auto note = [&](const Json& lots) {
        for (const Json& lot : lots.items())
            for (const Json& id : lot["of"].items())
                for (const auto& [currency, price] : lot["old_price"].orElse(lot["price"]).members())
                    prices[{id.toText(), currency}] = price.toReal() / lot["count"].toReal(1);
    };
    const Json market = world.content.own("market")["normal_shop"];
    note(market["items"]);
    for (const Json& shelf : market["goods"].items()) note(shelf["lots"]);

    int sales = 0;
    for (const auto& [event, rules] : world.content.own("activities").members())
        for (const auto& [id, row] : rules["rows"].members()) {
            if (!row["discount"].exists()) continue;
            SCOPED_TRACE(event + " " + id);
            const auto [currency, cost] = row["cost"].members().front();
            std::vector<double> worth;  // what the player gets, or may choose from
            for (const auto& [thing, count] : row["award"].members()) {
                const auto price = prices.find({thing, currency});
                ASSERT_NE(price, prices.end()) << "the market doesn't sell " << thing << " for " << currency;
                if (worth.empty() || row["get_type"] == 2) worth.push_back(0);
                worth.back() += price->second * count.toReal();
            }
            EXPECT_THAT(worth, Each(DoubleNear(cost.toReal() * 10 / row["discount"].toReal(), 1)));
            ++sales;
        }
    EXPECT_GT(sales, 15);
}
