/*
 * Checks the stores behind the two kinds of draws, the tavern's and the barracks'. Replies and
 * data blocks are merged into a HeroStage, and the stores are then asked for their infos, results
 * and red tips. What differs between the stores is how they treat old data: a tavern reply
 * replaces what was there, while barracks blocks are merged field by field.
 */
#include <gmock/gmock.h>

#include "app/Data/Draws/BarGachaData.h"
#include "app/Data/HeroStage.h"
#include "app/Data/Temple/GachaData.h"
#include "app/Network/ServerClock.h"

using namespace testing;

// A time equal to now has already come, while one second later has not. A missing rest_cnt counts
// as a draw left and only a 0 rules it out. The tip of getRedBiDeTip follows need_gacha_cnt, which
// the second reply no longer brings.
TEST(BarGachaData, ADrawIsFreeWhenItsTimeHasComeAndOneIsLeft) {
    HeroStage stage;
    const BarGachaData& store = the<BarGachaData>();
    const int64_t now = the<ServerClock>().getTimeStamp();
    const auto tell = [&](const Json& gold, const Json& coin) {
        const Json infos{{"gold_gacha_info", gold}, {"coin_gacha_info", coin}};
        stage.merge(Json{{"api_return", infos}}.dump(), Req::GachaGetGachaInfo);
    };
    EXPECT_THAT(store.getRedTip(), FieldsAre(false, false));
    EXPECT_FALSE(store.getRedBiDeTip());

    tell({{"next_free_gacha_time", now}, {"rest_cnt", 0}}, {{"next_free_gacha_time", now}, {"need_gacha_cnt", 0}});
    EXPECT_THAT(store.getRedTip(), FieldsAre(false, true));
    EXPECT_TRUE(store.getRedBiDeTip());
    tell({{"next_free_gacha_time", now}}, {{"next_free_gacha_time", now + 1}, {"rest_cnt", 1}});
    EXPECT_THAT(store.getRedTip(), FieldsAre(true, false));
    EXPECT_FALSE(store.getRedBiDeTip()) << "each reply replaces all";
    stage.closeAllFeatures();
    EXPECT_THAT(store.getRedTip(), FieldsAre(false, false));
}

// Until a reply arrives the price is 999,999. The heroes of the day are put in a new order, not
// that of the reply, and a single id in place of an array becomes a list of one.
TEST(BarGachaData, TheVipDrawShowsItsHumblestHeroFirst) {
    HeroStage stage;
    BarGachaData& store = the<BarGachaData>();
    EXPECT_EQ(store.getVipGachaInfo().vip_cost, 999'999);
    stage.merge(R"({"api_return": {"gacha_info": {"vip_gacha_info": {
        "single_cost": 400, "vip_day_card": ["20_card", "21_card", "5_card"], "vip_week_card": "12_card"}}}})",
                Req::HiredPeopel);
    const VipDrawInfo& vip = store.getVipGachaInfo();
    EXPECT_EQ(vip.vip_cost, 400);
    EXPECT_THAT(idsOf(vip.pathData, &StuffInfo::id_), ElementsAre("21_card", "5_card", "20_card"));
    EXPECT_THAT(idsOf(vip.weekData, &StuffInfo::name_), ElementsAre("Sun Quan"));
}

TEST(BarGachaData, EachDrawReplacesTheResultAndItsExtraGift) {
    HeroStage stage;
    stage.block("item", "{}");
    stage.merge(R"({"extra_give": {"12_item": 3}, "award_show": [{"gold": 1}]})", Req::GachaGoldGacha);
    EXPECT_THAT(the<BarGachaData>().getResultExInfo(), HasSubstr("Pill x 3"));
    // This reply has no extra_give, so the text about the three pills must be gone and not linger
    // beside the new result.
    stage.merge(R"({"award_show": [{"5_card": 1}, {"12_card_patch": 2}]})", Req::gachaLimitGacha);
    EXPECT_THAT(idsOf(the<BarGachaData>().getResultInfo(), &StuffInfo::myId_), ElementsAre("5_card", "12_card_patch"));
    EXPECT_EQ(the<BarGachaData>().getResultExInfo(), "");
}

// The second block changes the hired count and adds hp_add, while attack_add stays from the first.
// That leaves 10 - 4 = 6 hires, and 20 + 5 = 25 people for the level. The reply about the kings
// brings only the spokesmen: had its count of 9 been taken, one hire would be left.
TEST(GachaData, MergesTheBarracksFieldByFieldAndSpokesmenAlone) {
    HeroStage stage;
    stage.setTable("casernevolution", R"({"2_casern": {"cost": {"food": 7, "gold": 8}}})");
    stage.block("casern", R"({"casern_id": "2_casern", "1_hired_max_times": 10, "1_hired_times": 3,
                              "now_lv_hired_peopel": 20, "this_lv_people_gap": 5, "next_add": {"hp_add": "60"},
                              "hero_add": {"attack_add": 6}, "weapon_add": {"6": "4"}})");
    stage.block("casern", R"({"1_hired_times": 4, "hero_add": {"hp_add": 9}})");
    stage.merge(R"({"api_return": {"kings": ["Liu"], "1_hired_times": 9}})", Req::CasernGetKing);

    const GachaModule& camp = the<GachaData>().getGachaInfo();
    EXPECT_THAT(std::tie(camp.nowcasern_, camp.name_, camp.rest_time_, camp.this_lv_all_people_),
                FieldsAre(2, "County Barracks", 6, 25));
    EXPECT_THAT(std::tie(camp.attack_add_, camp.hp_add_, camp.nextaddtype_, camp.nextaddnum_),
                FieldsAre(6, 9, "HP", 60));
    EXPECT_THAT(std::tie(camp.casern_evolution_foodnum_, camp.casern_evolution_goldnum_), FieldsAre(7, 8));
    EXPECT_EQ(camp.weaponaddnum(6), 4);
    EXPECT_EQ(camp.weaponaddnum(7), 0);
    EXPECT_EQ(camp.spokeman_[0].toText(), "Liu");
}

// The progress (1, 3, 9) still has the Wind God's trial ahead and (1, 4, 1) the Ice God's. Beyond
// (6, 1, 1) there is none, and the result is empty.
TEST(GachaData, NamesTheNextRitualBeyondTheProgress) {
    HeroStage stage;
    EXPECT_THAT(GachaData::getWiilSp(1, 3, 9), Optional(FieldsAre(EndsWith("/2_god_head.png"), "Wind God's Trial", 1)));
    EXPECT_THAT(GachaData::getWiilSp(1, 4, 1), Optional(FieldsAre(_, "Ice God's Trial", 2)));
    EXPECT_FALSE(GachaData::getWiilSp(6, 1, 1));
}

// Either sign is enough for the tip, the red point of the fight or a clear_status of 1. A
// red_point block without god_fight takes the first one back.
TEST(GachaData, TipsTheTrialWhileTheBarracksIsOpen) {
    HeroStage stage;
    const GachaData& store = the<GachaData>();
    stage.block("property", R"({"red_point": {"god_fight": true}})");
    EXPECT_THAT(std::tuple(store.getFightRed(), store.getClearRed(), store.getRedTip()), FieldsAre(true, false, true));
    stage.block("property", R"({"red_point": {}})");
    EXPECT_FALSE(store.getRedTip());
    stage.block("god", R"({"clear_status": 1})");
    EXPECT_TRUE(store.getRedTip());
    // The clear_status is still 1 here, so the tip disappears only because the barracks is closed.
    stage.closeAllFeatures();
    EXPECT_FALSE(store.getRedTip());
}
