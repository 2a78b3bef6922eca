/*
 * Pins the leader's stats, power, form and decorations to numbers worked out by hand. Each test
 * sends small server blocks to a LeaderStage and reads the leader back, so most of them reuse one
 * stage and also show that a new block replaces the old values. Stats are summed as fractions and
 * cut only at the end, which the worked sums beside the cases rely on. Power banners and
 * decoration dots are checked from the same blocks.
 */
#include <gmock/gmock.h>

#include "app/Common/PowerBanners.h"
#include "app/Data/LeaderStage.h"
#include "app/Data/Player/PowerChange.h"

using namespace testing;

namespace {

// The stats are {{attack, defence, hp, mdefence}, hit, critical, dodge, luck}.
constexpr Stats withLordsSecondaries(MainStats main) {
    return {main, 96, 20, 15, 30};
}

}  // namespace

// With g = factor x 0.3 x level: hp = 10 + level + 100 g, attack = 2.8 + level + 10 g, defence = 1.7 + level + 5 g,
// mdefence = 1.7 + level + 4 g; power = (0.1 hp + 5 attack + 10 defence + 10 mdefence) / 10 + 12 level.
TEST(Leader, GrowsWithThePlayersLevel) {
    LeaderStage stage;
    const struct {
        int level;
        MainStats stats;
        int64_t power;
    } cases[] = {
        // g = 0.02 x 2.7 = 0.054: 12.34, 10.97, 24.4, 10.916. (2.44 + 61.7 + 109.7 + 109.16) / 10 + 108 = 136.3,
        // where whole stats would give 134.
        {9, {12, 10, 24, 10}, 136},
        // g = 0.05 x 3 = 0.15: 14.3, 12.45, 35, 12.3. (3.5 + 71.5 + 124.5 + 123) / 10 + 120 = 152.25
        {10, {14, 12, 35, 12}, 152},
        // g = 1.14 x 60 = 68.4: 886.8, 543.7, 7050, 475.3. (705 + 4434 + 5437 + 4753) / 10 + 2400 = 3932.9
        {200, {886, 543, 7050, 475}, 3932},
    };
    // All levels are sent to one stage, so the stats have to be computed afresh each time and not
    // added to the previous ones.
    for (const auto& [level, stats, power] : cases) {
        stage.property({{"lv", level}});
        const LeaderInfo info = stage.leader().getHeroAddInfo();
        EXPECT_EQ(info.stats, withLordsSecondaries(stats)) << level;
        EXPECT_EQ(info.fightPower, power) << level;
    }

    // Without growth: 3.8, 2.7, 11, 2.7. (1.1 + 19 + 27 + 27) / 10 + 12 = 19.41
    stage.property({{"lv", 1}, {"leader", "2_leader"}});
    EXPECT_EQ(stage.leader().getHeroAddInfo().fightPower, 19);
}

TEST(Leader, AddsEveryBonus) {
    LeaderStage stage{50};
    stage.setTable("godconfig", R"({"1_god": {}})");
    // Several entries must not count: the belt that isn't in the deck, the deck places "lost" and
    // "", the set bonus for four pieces when two are worn, the 999 defence under star_attr, and
    // the weapon's own 500 attack. That last block still gives its hit bonus. Only the first two
    // of the weapon's second_attr entries have a refine_system entry, so attack and defence are
    // raised by 1.25 and the 30 hp is not.
    stage.merge(R"({
        "leader": {
            "decorations": {"1": {"lv": 10, "hole": [0, -1, -1]}, "2": {"lv": 10, "hole": ["2_gem", 0, -1]}},
            "l_weapons": {
                "a": {"lwid": "helm", "star": 3, "first_attr": {"attack_add": 101},
                      "second_attr": [{"attr_stage": 2, "hp_add": 55}, {"luck_add": 9, "attr_stage": 1}],
                      "group_attr": {"2": {"hp_add": 100}, "4": {"attack_add": 900}}},
                "b": {"lwid": "mail", "first_attr": {"defence_add": 20},
                      "group_attr": {"2": {"hp_add": 100}, "4": {"attack_add": 900}}},
                "inTheBag": {"lwid": "belt", "first_attr": {"hp_add": 5000}}},
            "l_weapon_deck": ["a", "b", "lost", ""]},
        "god_weapons": {"lgw_deck": "w", "god_weapons": {"w": {
            "lgw_id": "1_lgweapon", "lv_system": {"lv": 5}, "hole": ["1_gem", 0, -1, -1],
            "first_attr": {"attack_add": 500, "hit_right_add": 8},
            "second_attr": [{"attack_add": 100}, {"defence_add": 10}, {"hp_add": 30}],
            "refine_system": [{"stage": 1}, {"stage": 1}]}}},
        "god": {"god_deck": ["1_god"], "gods": {"1_god": {"lv": 2, "star": 3,
                "hero_add": {"attack_add": 1, "defence_add": 2, "hp_add": 3, "mdefence_add": 4}}}},
        "star": {"star_attr": {"1": {"attack_add": 10, "hp_add": 200, "defence_add": 999}}},
        "casern": {"hero_add": {"attack_add": 5, "defence_add": 6, "hp_add": 70, "mdefence_add": 8}},
        "beauty_info": {"beauty": {"1_beauty": {"exp": 7}}}})");

    // g = 0.42 x 15 = 6.3
    //           bare    pieces      suit  decorations  weapon      gems  gods  stars  barracks
    // attack    115.8   101 x 1.3         30           100 x 1.25  12    1     10     5        = 430.1
    // defence   83.2    20                             10 x 1.25         2            6        = 123.7
    // hp        690     55 x 1.3    100                30          150   3     200    70       = 1314.5
    // mdefence  76.9                      7                        3     4            8        = 98.9
    // (131.45 + 2150.5 + 1237 + 989) / 10 + 600 = 1050.795. Hit: 96 + 8; the piece's luck doesn't count.
    const LeaderInfo info = stage.leader().getHeroAddInfo();
    EXPECT_EQ(info.stats, (Stats{{430, 123, 1314, 98}, 104, 20, 15, 30}));
    // The fraction is dropped here, 1050.795 to 1050, while the god weapon's own power further
    // down is rounded up, 81.3 to 82.
    EXPECT_EQ(info.fightPower, 1050);
    EXPECT_THAT(info.shen, FieldsAre("1_lgweapon", 5));
    EXPECT_EQ(info.wid, "1_lgweapon");
    EXPECT_THAT(info.godlv, ElementsAre(DeckGod{"1_god", 2, 3}));
    EXPECT_EQ(info.beauty["1_beauty"]["exp"], 7);

    // The set: (17.15 + 656.5 + 200) / 10. The weapon with its own gem: (3 + (125 + 12) x 5 + 125) / 10 = 81.3
    EXPECT_NEAR(stage.leader().getOneLWeapon("a")->epPower_, 87.365, 1e-9);
    EXPECT_EQ(the<LeaderGodData>().getLeaderGInfo().lgw_deck_data()->mygodpower_, 82);

    // g = 0.54 x 18 = 9.72: 160 + 314.3, 110.3 + 40.5, 1042 + 624.5, 100.58 + 22
    EXPECT_EQ(MainStats(stage.leader().getLeaderAttributesByLv(60)), (MainStats{474, 150, 1666, 122}));
}

TEST(Leader, AFormLendsItsRowButNotItsId) {
    LeaderStage stage{10};
    stage.property({{"shaper", "3_leader"}});
    // The form takes effect through this call, made after the property block has set shaper.
    the<LeaderData>().setShaperLeaderInfo();

    // hp = 20 + 0.15 x 200; what the form's row lacks is the leader's own, although that was never on show.
    const LeaderInfo info = stage.leader().getHeroAddInfo();
    EXPECT_EQ(info.stats, withLordsSecondaries({14, 12, 50, 12}));
    // The leader's id stays as it was, and only shaper names the form.
    EXPECT_EQ(std::tie(info.leader_id, info.shaper, info.sex, info.ctype, info.speed, info.atkCD),
              std::tuple("1_leader", "3_leader", 2, 2, 190, 2));
    EXPECT_EQ(stage.leader().name_, "Fox");

    // Clearing shaper and calling again must undo everything the form lent. 35 hp is the plain
    // level 10 value from the growth test.
    stage.property({{"shaper", ""}});
    the<LeaderData>().setShaperLeaderInfo();
    EXPECT_EQ(stage.leader().getHeroAddInfo().stats.hp, 35);
    EXPECT_EQ(stage.leader().name_, "Lord");
}

TEST(Leader, AbsurdAmountsDoNotWrapAround) {
    LeaderStage stage;
    stage.merge(R"({"god_weapons": {"lgw_deck": "w", "god_weapons": {"w": {
        "lgw_id": "1_lgweapon", "first_attr": {}, "second_attr": [{"hp_add": 1e300}]}}}})");
    // Converting a double this large to an integer is undefined in C++ and often gives a negative
    // number, so the amount has to be limited first. Any large positive result passes.
    EXPECT_GT(the<LeaderGodData>().getLeaderGInfo().lgw_deck_data()->mygodpower_, 1'000'000);
    EXPECT_GT(the<LeaderData>().getBestTeamPower(), 1'000'000);
}

TEST(Leader, PowerChangesShowFromTheLoginsBaselineOn) {
    LeaderStage stage{10};
    // Each call replaces the barracks bonus and doesn't add to it. One point of defence is worth
    // 10 / 10 = 1 power.
    const auto hireFor = [&](int defence) { stage.send({{"casern", {{"hero_add", {{"defence_add", defence}}}}}}); };
    hireFor(1);
    hireFor(2);
    the<Session>().HASLOGIN = true;
    the<PowerChange>().watchLeader();
    // Both earlier changes came before the login, and this one repeats the same bonus, so there is
    // nothing to show.
    hireFor(2);
    EXPECT_EQ(powerBanners(stage), "");

    hireFor(10);
    hireFor(0);
    // Level 10 alone gives 152.25, so the baseline with 2 defence is 154. Going to 10 shows +8 on
    // 154, and going to 0 shows -10 on 162: each banner has the power before the change and the
    // difference.
    EXPECT_EQ(powerBanners(stage), "154+8 162-10");
}

TEST(Decoration, TakesItsLookFromTheLastBreakThrough) {
    LeaderStage stage;
    const Cost atTen{{"1_item", 4}, {"gold", 50}};
    const struct {
        int lv;
        bool waits;
        std::string name;
        int stage, picture, leadLv;
        Cost cost;
    } cases[] = {
        {10, true, "Tin Ring", 1, 1, 15, atTen},
        {10, false, "Iron Ring", 1, 1, 15, atTen},
        {15, false, "Iron Ring", 1, 1, 0, atTen},
        {20, false, "Jade Ring", 2, 2, 25, {{"1_item", 9}}},
        {101, false, "Gold Ring", 5, 6, 0, {{"1_item", 99}}},
        {0, false, "", 1, 1, 0, {}},
    };
    // At level 10 need_break decides between the old name and the new one, while the cost is the
    // same. Between breaks the last one reached still applies, so 15 looks like 10, and 101 uses
    // the highest. Level 0 comes last, on a ring that had values, so name and cost must be emptied
    // again.
    for (const auto& [lv, waits, name, colour, picture, leadLv, cost] : cases) {
        stage.send({{"leader", {{"decorations", {{"1", {{"lv", lv}, {"need_break", waits}}}}}}}});
        const DecorationModule& ring = stage.leader().decorations_.at(1);
        EXPECT_EQ(std::tie(ring.need_break_, ring.name_, ring.stage_, ring.stageDec_, ring.lead_lv_, ring.costBreak_),
                  std::tie(waits, name, colour, picture, leadLv, cost))
            << lv;
    }
    // addNext_ is filled at a break level and is zero one level later. These modules are updated
    // directly, without a reply.
    EXPECT_EQ(DecorationModule(1).update({{"lv", 10}}).addNext_, 4);
    EXPECT_EQ(DecorationModule(1).update({{"lv", 11}}).addNext_, 0);
}

TEST(Decoration, DotsFollowGoldMaterialsAndLevel) {
    LeaderStage stage;
    LeaderData& store = the<LeaderData>();
    // It waits as well, but for no materials: it has no dot, and hides none.
    stage.merge(R"({"leader": {"decorations": {"2": {"lv": 10, "need_break": true, "cost": {"gold": 1}}}}})");
    const Json growing{{"lv", 11}, {"cost", {{"gold", 100}}}};
    const Json waiting{{"lv", 10}, {"cost", {{"gold", 100}}}, {"need_break", true}};
    // A growing ring needs only its 100 gold. A waiting one needs player level 15 and the four
    // 1_item of its break: with three it keeps the green dot but loses the red one, and at level
    // 14 it has neither. Guide step 16 puts out the dots, yet checkDecAllUp stays true for the
    // growing ring. For a waiting ring it is false even when everything is there.
    const struct {
        std::string what;
        Json record;
        int level, gold, items, guideStep;
        bool red, green, allUp;
    } cases[] = {
        {"can pay", growing, 15, 100, 0, 0, true, false, true},
        {"can't pay", growing, 15, 99, 0, 0, false, false, false},
        {"at the top", {{"lv", 11}, {"cost", Json::object()}}, 15, 999, 9, 0, false, false, false},
        {"locked", growing, 15, 100, 0, 16, false, false, true},
        {"can break", waiting, 15, 100, 4, 0, true, true, false},
        {"lacks an item", waiting, 15, 100, 3, 0, false, true, false},
        {"lacks a level", waiting, 14, 100, 4, 0, false, false, false},
        {"locked at a break", waiting, 15, 100, 4, 16, false, false, false},
    };
    for (const auto& [what, record, level, gold, items, guideStep, red, green, allUp] : cases) {
        stage.property({{"lv", level}, {"gold", gold}, {"next_guide_step", guideStep}});
        stage.send({{"item", {{"1_item", items}}}, {"leader", {{"decorations", {{"1", record}}}}}});
        // The checks over all decorations must agree with those for decoration 1, the only one
        // that may have a dot here.
        EXPECT_EQ(std::tuple(store.checkRedTipDec(), store.checkRedTipDecById(1), store.checkGreenTipDec(),
                             store.checkGreenTipDecById(1), store.checkDecAllUp()),
                  std::tie(red, red, green, green, allUp))
            << what;
        // No reply here mentions decoration 3, so a check by number must also answer false for one
        // that was never sent.
        EXPECT_FALSE(store.checkRedTipDecById(2) || store.checkGreenTipDecById(2) || store.checkRedTipDecById(3));
    }
}
