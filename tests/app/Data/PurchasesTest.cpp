/*
 * Checks prices and limits of purchases that depend on the VIP level and on how many were already
 * made. The fixture fills both tables, and the tests set the player's level, counts and diamonds
 * directly on the user before asking. In a Quote the price comes first, then the purchases allowed
 * and those used.
 */
#include <gtest/gtest.h>

#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Purchases.h"
#include "app/TestStage.h"

using namespace ComFunc;

namespace {

// VIP level 1; gold costs 10, 20, 30, and its fourth purchase has no price.
struct Purchases : testing::Test, TestStage {
    Purchases() {
        setTable("vipconfig", R"({
            "1": {"buy_gold_times": 3, "buy_statima_times": 1, "buy_pvp_times": 0, "refresh_goods_times": 2,
                  "reset_room_times": 2, "send_red_times": 4, "reset_general_kill_times": 2},
            "2": {"buy_gold_times": 3}, "4": {"buy_gold_times": 5}, "21": {"buy_pvp_times": 9}})");
        // Rows go by the number of the purchase. Row 4 is empty and row 3 has an empty text for
        // stamina, which covers two ways for a price to be absent.
        setTable("buytimesconfig", R"({
            "0": {"buy_pvp_coin": 77},
            "1": {"buy_gold_coin": 10, "buy_statima_coin": 50, "buy_pvp_coin": 5, "reset_general_kill_coin": 100},
            "2": {"buy_gold_coin": 20, "buy_statima_coin": 60, "buy_refresh_goods_coin": 7, "reset_room_coin": 8},
            "3": {"buy_gold_coin": 30, "buy_statima_coin": ""}, "4": {}, "5": {"buy_gold_coin": 50}})");
        user().viplv_ = 1;
    }
    static UserModule& user() { return the<UserData>().getUserInfo(); }
};

TEST_F(Purchases, TheNextOneIsPricedByItsKindsRule) {
    // Gold stops at the row of the last allowed purchase, so after three it still costs 30, while
    // stamina goes on to row 2 although one is allowed. With none allowed, pvp costs 0, neither
    // the 77 of row 0 nor the 5 of row 1. The war shop ignores the normal shop's count.
    const std::tuple<std::string, Json, Quote> cases[]{
        {"gold", Json::object(), {10, 3, 0}},
        {"gold", {{"buy_gold_times", 2}}, {30, 3, 2}},
        {"gold", {{"buy_gold_times", 3}}, {30, 3, 3}},
        {"stamina", {{"buy_statima_times", 1}}, {60, 1, 1}},
        {"stamina", {{"buy_statima_times", 2}}, {0, 1, 2}},
        {"pvp", Json::object(), {0, 0, 0}},
        {"war_shop", {{"refresh_war_shop", 1}, {"refresh_normal_shop", 2}}, {7, 2, 1}},
        {"guidRed", Json::object(), {0, 4, 0}},
        {"reset_general_kill", {{"reset_general_kill_times", 1}}, {100, 2, 1}},
        {"nothing", Json::object(), {0, 0, 0}},
    };
    for (const auto& [kind, counts, quote] : cases) {
        user().vipInfo_ = counts;
        EXPECT_EQ(getNeedCoinByVip(kind), quote) << kind << counts;
    }
    // The dungeon's count is passed in: after one reset, row 2 gives 8.
    EXPECT_EQ(getNeedCoinByVip("resetDungeon", 1), (Quote{8, 2, 1}));
}

TEST_F(Purchases, SeveralAreSummedAndAffordedInTurn) {
    const auto total = [](int count) { return getNeedCoinByVipTimeByTime("buy_gold_times", "buy_gold_coin", count); };
    const auto affordedWith = [](int64_t diamonds) {
        user().coin_ = diamonds;
        return getCanBuyNum("buy_gold_times", "buy_gold_coin");
    };
    user().vipInfo_ = {{"buy_gold_times", 1}};
    // One is used, so this buys the second and third, and two more past the limit at the price of
    // the third.
    EXPECT_EQ(total(4), (Quote{20 + 30 + 30 + 30, 3, 1}));
    EXPECT_EQ(total(0).price, 0);
    // The second costs 20 and the third 30, so 49 pays for one and 50 for two. 9000 buys no more,
    // as the limit leaves two.
    for (const auto& [diamonds, count] : {std::pair{19, 0}, {49, 1}, {50, 2}, {9000, 2}})
        EXPECT_EQ(affordedWith(diamonds), count) << diamonds;

    user().viplv_ = 4;
    // Level 4 allows five, so the fourth purchase is within the limit, and its missing price
    // counts as 9999. That also stops 9000 diamonds after two.
    EXPECT_EQ(total(3).price, 50 + 9999);
    EXPECT_EQ(affordedWith(9000), 2);
    // Level 3 has no row, which means nothing allowed and no price.
    user().viplv_ = 3;
    EXPECT_EQ(total(2), (Quote{0, 0, 1}));
}

TEST_F(Purchases, TheNextLevelThatAllowsMoreIsSoughtUpToTwenty) {
    // Level 2 allows the same three and level 3 has no row, so level 4 is next, with 5 - 3 = 2
    // more. For pvp only level 21 would help, which is past the search.
    EXPECT_EQ(getNNextHaveTimes("buy_gold_times"), (VipGain{4, 2}));
    EXPECT_FALSE(getNNextHaveTimes("buy_pvp_times"));
}

}  // namespace
