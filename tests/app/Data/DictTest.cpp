/*
 * Checks the lookups that DICT offers over the configuration tables: heroes, stamina limits,
 * levels and star bonuses. Except in the last test, each sets small tables of its own and asks for
 * values at and around their limits. Row keys are numbers written as text, so the cases include
 * keys whose text order differs from their number order.
 */
#include <gtest/gtest.h>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/TestStage.h"

// Tables set after the session starts stay unseen until bindTables, and the later of two settings
// wins. The highest of the rows 0, 1 and 2 becomes the VIP limit, which is empty before the
// binding.
TEST(Dict, SeesTablesOnlyFromTheBindingUntilTheSessionEnds) {
    TestStage stage;
    the<MyApp>().newSession();
    const DICT& dict = the<DICT>();
    the<ConfigFunc>().setConfig("cardconfig", {{"7_card", Json{{"name", "Old"}}}});
    the<ConfigFunc>().setConfig("cardconfig", {{"7_card", Json{{"name", "New"}}}});
    the<ConfigFunc>().setConfig("vipconfig", Json::parse(R"({"0": {}, "1": {}, "2": {}})"));
    EXPECT_EQ(dict.getAllBaseCard(), Json::object());
    EXPECT_FALSE(the<UserData>().maxVipLevel);

    bindTables();
    EXPECT_EQ(dict.getBaseCardByCid("7_card")["name"].toText(), "New");
    EXPECT_FALSE(dict.getBaseCardByCid("8_card").exists());
    EXPECT_EQ(dict.getAllBaseItem(), Json::object());
    EXPECT_EQ(the<UserData>().maxVipLevel, 2);
}

// Level 29 still has the 20 of threshold 5, and 30 already has 25. Level 1 is below all thresholds
// and gets the lowest value; without the table the answer is 1.
TEST(Dict, StarStaminaFollowsTheHighestThresholdReached) {
    TestStage stage;
    stage.setTable("mainconfig", R"({"max_star_stamina_lv": {"100": 40, "30": 25, "5": 20}})");
    for (const auto& [level, cap] : {std::pair{1, 20}, {29, 20}, {30, 25}, {99, 25}, {100, 40}})
        EXPECT_EQ(the<DICT>().getMaxStarStamina(level), cap) << level;
    the<UserData>().getUserInfo().lv_ = 30;
    EXPECT_EQ(the<DICT>().getMaxStarStamina(), 25);

    stage.setTable("mainconfig", "{}");
    EXPECT_EQ(the<DICT>().getMaxStarStamina(), 1);
}

// With 99 experience the hero stays at level 1, as level 2 asks for 100. The curve named gap has
// no row 3, so the climb ends at 2 although row 4 could be paid.
TEST(Dict, HeroLevelClimbsUntilExperienceOrRowsRunOut) {
    TestStage stage;
    stage.setTable("cardlvtypeconfig", R"({"a": {"3": {"exp": 300}, "1": {"exp": 10}, "2": {"exp": 100}},
                                           "gap": {"1": {"exp": 0}, "2": {"exp": 100}, "4": {"exp": 300}}})");
    const std::tuple<int64_t, const char*, int> cases[] = {
        {0, "a", 1}, {99, "a", 1}, {100, "a", 2}, {5000, "a", 3}, {5000, "gap", 2}, {5000, "unknown", 1},
    };
    for (const auto& [exp, curve, level] : cases) EXPECT_EQ(the<DICT>().getCardLvByExp(exp, curve), level) << exp;
}

TEST(Dict, StarsOfLeaderEquipmentCountFromOneToNine) {
    TestStage stage;
    // The rows 0 and 10 hold a 5 that must not come back: outside 1 to 9 the answer is 100
    // percent, which is no bonus.
    stage.setTable("weaponstarattr", R"({"0": {"add": 5}, "1": {"add": 110}, "9": {"add": 190}, "10": {"add": 5}})");
    for (const auto& [star, percent] : {std::pair{0, 100}, {1, 110}, {9, 190}, {10, 100}})
        EXPECT_EQ(the<DICT>().getUpStarAdd(star), percent) << star;

    stage.setTable("upweaponstar", R"({"30": {"2": {"gold": 400}}})");
    // The star is the first argument, but the table is keyed by the other one first.
    EXPECT_EQ(the<DICT>().getUpStarCost(2, 30)["gold"].toInt(), 400);
    EXPECT_FALSE(the<DICT>().getUpStarCost(3, 30).exists());
}

TEST(Dict, AnUnknownBonusHasALabelThatStandsOut) {
    EXPECT_EQ(DICT::getTypeText("luck_add"), "Luck");
    EXPECT_EQ(DICT::getTypeText("luck"), "Other");
}
