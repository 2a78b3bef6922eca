/*
 * Checks how the companion store turns server records, config tables and the player's level and
 * gold into levels, bonuses, pet texts and tips. Each test builds its own stage with the same few
 * tables, sends one companion's record through a merged reply and reads the store back. Replies
 * add up within a test: what a record leaves out stays as an earlier one set it. Level and gold
 * live in the shared user record, so the tests write them before they send.
 */
#include <gmock/gmock.h>

#include "app/Data/Companions/HaremData.h"
#include "app/Data/Player/UserData.h"
#include "app/TestStage.h"

using namespace testing;

namespace {

struct CompanionStore : Test {
    CompanionStore() {
        stage.setTable("beautyconfig", R"({
            "2_beauty": {"name": "Lan", "open_lv": 25, "special_food": ["2_delicacy"], "exp_table": "a"},
            "1_beauty": {"name": "Mei", "open_lv": 20, "special_food": ["3_delicacy"], "exp_table": "a",
                         "unlock_cost": {"gold": 500}, "pet": "1_pet", "buff": "song"}})");
        // Row 3 has no value for line a and so takes no level: the thresholds 0, 100, 300 and 600
        // make levels 1 to 4, and 300 experience is level 3.
        stage.setTable("beautyexp", R"({"1": {"a": 0}, "2": {"a": 100}, "3": {}, "4": {"a": 300}, "5": {"a": 600}})");
        stage.setTable("beautyfoodconfig", R"({"2_delicacy": {}, "10_delicacy": {}, "3_delicacy": {}})");
        stage.setTable("beautypetconfig", R"({"1_pet": {"skill": "bite"}})");
        stage.setTable("buffconfig", R"({"song": {"buff_effect": ["hurt", "guard"]}})");
        stage.setTable("buffeffectconfig", R"({"hurt": {"effect_type": "abs", "desc": "%d more"},
                                               "guard": {"effect_type": "rel", "desc": "%d%% less"}})");
        stage.setTable("buffeffectexp", R"({"2": {"hurt": -20, "guard": -0.29}, "3": {"hurt": 30}})");
        stage.setTable("petskillconfig", R"({"bite": {"desc": "Every %d s", "cooldown": 16, "skill_effect": ["x"]}})");
        stage.setTable("petskilleffectconfig", R"({"x": {"effect_type": "rel", "desc": " for %d%%"}})");
        stage.setTable("skilleffectexp", R"({"1": {"x": 0.5}, "2": {"x": 0.75}})");
    }

    void send(const Json& mei, const Json& food = {}) {
        stage.merge(Json{{"beauty_info", {{"beauty", {{"1_beauty", mei}}}, {"delicacy", food}}}}.dump());
    }
    const HaremModule& mei() const { return *store.getAllUserHaremsById("1_beauty"); }

    // Has to stay the first member: members are initialised in this order, and both lookups below
    // need the stage to exist already.
    TestStage stage;
    HaremData& store = the<HaremData>();
    UserModule& user = the<UserData>().getUserInfo();
};

}  // namespace

TEST_F(CompanionStore, LevelsFollowTheExperienceLine) {
    // At 250 the bar is 250 - 100 = 150 of a span of 300 - 100 = 200. From 600 on there is no next
    // threshold, and the bar reads 1 of 1.
    const struct {
        int exp, lv, bar, span, petLv;
    } cases[] = {{0, 1, 0, 100, 1}, {250, 2, 150, 200, 1}, {300, 3, 0, 300, 2}, {600, 4, 1, 1, 2}, {999, 4, 1, 1, 2}};
    for (const auto& [exp, lv, bar, span, petLv] : cases) {
        send({{"exp", exp}});
        EXPECT_EQ(std::tie(mei().lv_, mei().nowExp_, mei().lvNeedExp_, mei().petData_.lv_),
                  std::tie(lv, bar, span, petLv));
        EXPECT_EQ(store.getCanNew(), exp == 0);
    }
    EXPECT_EQ(mei().maxExp_, 600);
}

TEST_F(CompanionStore, KeepWhatARecordLeavesOut) {
    send({{"exp", 100}, {"name", "Plum"}, {"unlocked", true}, {"status", 1}});
    send({{"unlocked", false}});
    EXPECT_EQ(mei().myName_, "Plum");
    EXPECT_EQ(store.getMyPetId(), "1_pet");
    // The numbers keep their sign and the texts drop it. The share has to be rounded, since 0.29 x
    // 100 falls just under 29 in floating point.
    EXPECT_THAT(mei().buffData_.buffInfo, ElementsAre(FieldsAre(-20, "20 more"), FieldsAre(-0.29, "29% less")));
    EXPECT_EQ(mei().petData_.petSkillData_.myDesc, "Every 16 s for 50%");
    send({{"status", 0}});
    EXPECT_FALSE(store.getMyPetId());
}

TEST_F(CompanionStore, AnOpponentsGiveBonusesOfTheirOwnLevel) {
    send({{"exp", 100}});
    const auto bonusesOf = [](bool unlocked, int status) {
        // 9_beauty is not in the table and is skipped. Experience 300 is level 3, whose row has
        // hurt 30 but no guard, so guard comes out as 0.
        return HaremData::getOppositeADD({{"9_beauty", {{"unlocked", true}}},
                                          {"1_beauty", {{"exp", 300}, {"unlocked", unlocked}, {"status", status}}}});
    };
    const auto buff = ElementsAre(Pair("1_beauty", FieldsAre(30, 0)));
    EXPECT_THAT(bonusesOf(true, 1), FieldsAre(buff, ElementsAre(Pair("1_pet", FieldsAre(16, 0.75, 0)))));
    EXPECT_THAT(bonusesOf(true, 0), FieldsAre(buff, IsEmpty()));
    EXPECT_THAT(bonusesOf(false, 1), FieldsAre(IsEmpty(), IsEmpty()));
    EXPECT_EQ(mei().lv_, 2);
}

TEST_F(CompanionStore, AFavouriteFoodRaisesTheTip) {
    user.lv_ = 19;
    send({{"exp", 0}}, {{"3_delicacy", "3"}, {"7_delicacy", 1}});
    EXPECT_EQ(store.openLv(), 20);
    EXPECT_FALSE(store.getRedTip("1_beauty"));

    user.lv_ = 20;
    send({{"exp", 0}}, {{"10_delicacy", 5}});
    EXPECT_TRUE(store.getRedTip("1_beauty"));
    EXPECT_FALSE(store.getRedTip("2_beauty"));
    const auto has = [](int count) { return Field(&HaremItemModule::num_, count); };
    // The favourite comes first. Its 3 was sent as text in an earlier reply and survives one that
    // names only 10_delicacy; 7_delicacy is not in the table and has no entry.
    EXPECT_THAT(store.getAllUserHaremsItem(mei().foodKey_), ElementsAre(has(3), has(5), has(0)));

    send({{"exp", 600}}, Json::object());
    EXPECT_FALSE(store.getRedTip("1_beauty"));
    stage.merge(R"({"property": {"red_point": {"beauty": true}}})");
    EXPECT_TRUE(store.getRedTip());
}

TEST_F(CompanionStore, TheUnlockHintShowsUntilThisPlayerHasLooked) {
    const auto hintsWith = [&](int level, int gold) {
        user.lv_ = level;
        user.gold_ = gold;
        send(Json::object());
        return store.getFindBeautiy();
    };
    EXPECT_FALSE(hintsWith(19, 500));
    store.setLookBeautiy(mei());  // too early to count
    EXPECT_FALSE(hintsWith(20, 499));
    stage.merge(R"({"property": {"lv": 20, "gold": 500}})");
    EXPECT_TRUE(store.getFindBeautiy());

    store.setLookBeautiy(mei());
    EXPECT_FALSE(store.getFindBeautiy("1_beauty"));
    EXPECT_FALSE(hintsWith(20, 500));
    // A look counts for one uid_ only, so the same level and gold bring the hint back for another
    // player.
    user.uid_ = "another";
    EXPECT_TRUE(hintsWith(20, 500));
    send({{"unlocked", true}});
    EXPECT_FALSE(store.getFindBeautiy());
}
