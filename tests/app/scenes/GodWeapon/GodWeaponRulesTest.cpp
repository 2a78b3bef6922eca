/*
 * Checks the rules of god weapons where server, client and texts must agree: prices, chances,
 * rolls, old saves, refinement and refusals. Requests go out through a bare Sender, without the
 * screens, and the results are read from the saved Leader or from the client's LeaderGodData. The
 * weapons come from the helpers for players, which put them straight into the account.
 */
#include <gtest/gtest.h>

#include "app/Data/Leader/LeaderGodData.h"
#include "app/Language/Language.h"
#include "app/Network/Sender.h"
#include "app/scenes/GodWeapon/GodWeaponPlayers.h"
#include "rules/leader/GodWeapons.h"

namespace {

// Waits until the request is no longer under way and takes an empty list of successes as a
// refusal. The sender is new for each call, so earlier answers can't count.
bool accepted(TestStage& stage, Request request, const Json& fields) {
    Sender sender;
    sender.send(request, fields, anyPrice);
    stage.waitUntil([&] { return !sender.isSending(request); });
    return !sender.succeeded.empty();
}

TEST(GodWeaponRules, MissingIronIsPricedUpwards) {
    const struct {
        // Missing iron is divided by the rate and rounded up: 20 less 10 at 10 costs 1, 20 less 9
        // costs 2. More iron than needed costs 0, and a rate of 0 counts as 1, so 3 missing cost
        // 3.
        int64_t needed, owned, rate, price;
    } cases[] = {{20, 20, 10, 0}, {20, 99, 10, 0}, {20, 19, 10, 1}, {20, 10, 10, 1}, {20, 9, 10, 2}, {3, 0, 0, 3}};
    for (const auto& [needed, owned, rate, price] : cases)
        EXPECT_EQ(GodWeapons::priceOfMissingIron(needed, owned, rate), price) << needed << " " << owned;
}

TEST(GodWeaponRules, TriesSucceedAndFailAsTheRulesTextSays) {
    constexpr int tries = 40;
    const struct {
        // For the level aimed at: the chance in percent, and the level that a failed weapon ends
        // up with. A try for 15 starts at 14 and falls to 13, one for 10 falls from 9 to 8.
        int level, percent, afterFailure;
    } cases[] = {{1, 100, 0}, {4, 80, 3}, {7, 60, 6}, {10, 50, 8}, {15, 40, 13}};
    for (const auto& [level, percent, afterFailure] : cases) {
        SCOPED_TRACE(level);
        TestAccount player = smith().stuff("8_item", 100'000).stuff("9_item", 1000);
        for (int i = 0; i < tries; ++i) player.with(godWeapon(formatText("w%d", i), "2_lgweapon", level - 1));
        TestStage stage{player};
        // The text for players must name the same chance as the one measured below.
        EXPECT_NE(Language::getLanTable("CommonRulesTip2")["godWeapon"].toText().find(
                      formatText("%d%% from +%d", percent, level)),
                  std::string::npos);

        Sender sender;
        for (int i = 0; i < tries; ++i) sender.send(Req::GWdUpulgw, {{"ulgw_id", formatText("w%d", i)}}, anyPrice);
        stage.settle();
        int risen = 0;
        const Leader saved = savedLeader(stage);
        for (int i = 0; i < tries; ++i) {
            const Leader::GodWeapon& weapon = saved.godWeapons.at(formatText("w%d", i));
            risen += weapon.lv == level;
            EXPECT_TRUE(weapon.lv == level || weapon.lv == afterFailure) << weapon.lv;
            // A failure may lower the level, but the best one ever reached stays: at least level -
            // 1.
            EXPECT_EQ(weapon.max_lv, std::max(weapon.lv, level - 1));
        }
        // Leaves room for luck, except where success is certain. At 50 % anything from 13 to 27
        // risen weapons out of 40 passes.
        EXPECT_NEAR(risen * 100 / tries, percent, percent == 100 ? 0 : 19);
        EXPECT_EQ(stage.savedAccount().deeds.total.at("god_weapon_up"), tries);
    }
}

TEST(GodWeaponRules, NewWeaponsRollWithinTheRangeOnTheirCards) {
    TestStage stage{account().given("7_lgweapon", 20)};
    std::set<double> shares;
    // The share is the rolled value over the base value, so different attributes can be compared.
    for (const LGWeaponModule& weapon : the<LeaderGodData>().getLeaderGInfo().getEqTeamWithOutDeck())
        for (const auto& attribute : weapon.second_attr_) shares.insert(attribute.mynum / attribute.basenum);
    // Twenty weapons must come within 0.05 of both ends of the range, 0.7 and 1.1, without leaving
    // it.
    EXPECT_NEAR(*shares.begin(), 0.725, 0.0251);
    EXPECT_NEAR(*shares.rbegin(), 1.075, 0.0251);
}

TEST(GodWeaponRules, TheFirstHoleOfAnOlderSaveComesOpen) {
    TestStage stage{smith().with(godWeapon("old", "2_lgweapon", 0, {-1, -1, -1, -1}))};
    ASSERT_TRUE(accepted(stage, Req::GWLGWInfo, Json::object()));
    // Here -1 is a closed hole and 0 an open, empty one. Only the first may change.
    EXPECT_EQ(savedLeader(stage).godWeapons["old"].hole, (Leader::Holes{0, -1, -1, -1}));
    EXPECT_TRUE(the<LeaderGodData>().getLeaderGInfo().find("old")->hole.front().isEmpty());
}

TEST(GodWeaponRules, NoRankPassesTheBestLevel) {
    TestStage stage{smith()
                        .with(godWeapon("worn", "7_lgweapon", 8))
                        .with(godWeapon("spare", "7_lgweapon"))
                        .with(editing("worn", [](auto& weapon) {
                            // Rank 7 with 159 points, so that the spare weapon's points would
                            // carry it over the edge.
                            weapon.attributes[0] = {"attack_add", 7, 159};
                        }))};
    ASSERT_TRUE(accepted(stage, Req::GWdUpFineUp, {{"attr_pos", 1}, {"master_ulgw", "worn"}, {"slave_ulgw", "spare"}}));
    const LGWeaponModule::Attribute& shown = the<LeaderGodData>().getLeaderGInfo().lgw_deck_data()->second_attr_[0];
    // The weapon's best level is 8, so the rank stops there, and the points left over must not
    // fill the next one.
    EXPECT_EQ(shown.mylv, 8);
    EXPECT_LT(shown.mynowexp, shown.myallexp);
    // Each rank adds 5 % of the base: 8 ranks make 1.4 times 120, which is 168.
    EXPECT_EQ(shown.mynum, 120 * 1.4);
}

TEST(GodWeaponRules, TheServerRefusesWhatNoScreenWouldSend) {
    // The weapon in hand is at +10 and there are plenty of materials, so a refusal comes from the
    // odd field itself. Attribute positions run from 1 to 3, for example, so 0 and 4 both miss.
    const std::pair<Request, const char*> cases[] = {
        {Req::GWUseulgw, R"({})"},
        {Req::GWUseulgw, R"({"ulgw_id": "nobody's"})"},
        {Req::GWdUpulgw, R"({"ulgw_id": "spare", "use_stone": true})"},
        {Req::GWdisulgw, R"({"ulgw_ids": ["worn"]})"},
        {Req::GWdisulgw, R"({"ulgw_ids": ["first"]})"},
        {Req::GWdisulgw, R"({"ulgw_ids": ["spare", "spare"]})"},
        {Req::GWdisulgw, R"({"ulgw_ids": ["spare"], "stage": [6]})"},
        {Req::GWdisulgw, R"({"stage": [3]})"},
        {Req::GWdRecastUlgw, R"({"ulgw_ids": "worn", "preview": false})"},
        {Req::GWdRecastUlgw, R"({"ulgw_ids": "spare", "preview": false})"},
        {Req::GWdUpFineUp, R"({"attr_pos": 4, "master_ulgw": "worn", "slave_ulgw": "spare"})"},
        {Req::GWdUpFineUp, R"({"attr_pos": 0, "master_ulgw": "worn", "slave_ulgw": "spare"})"},
        {Req::GWdUpFineUp, R"({"attr_pos": 1, "master_ulgw": "worn", "slave_ulgw": "worn"})"},
        {Req::GWdUpFineUp, R"({"attr_pos": 1, "master_ulgw": "strong", "slave_ulgw": "spare"})"},
    };
    TestStage stage{smith(10)
                        .with(godWeapon("spare", "5_lgweapon"))
                        .with(godWeapon("strong", "5_lgweapon", 10))
                        .with(godWeapon("first", "5_lgweapon"))
                        .with([](Account& saved) {
                            Leader& leader = saved.state<Leader>();
                            // Makes "first" the default weapon and erases the one whose id
                            // exchange() hands back, so that no weapon is left without a role.
                            leader.godWeapons.erase(std::exchange(leader.default_lg, "first"));
                        })};
    // The cases share one stage, so the whole Leader is compared: a refusal must not leave even a
    // partial change behind.
    const Json before = toJson(savedLeader(stage));
    for (const auto& [request, fields] : cases) EXPECT_FALSE(accepted(stage, request, Json::parse(fields))) << fields;
    EXPECT_EQ(toJson(savedLeader(stage)), before);
}

}  // namespace
