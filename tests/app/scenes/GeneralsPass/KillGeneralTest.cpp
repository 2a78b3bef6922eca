/*
 * Plays the generals' pass through its real screens and server, from the first barrier to the
 * boxes, the sweep and the reset. A scenario plants a PassCourse in an account, walks in with
 * PassRoad and then compares what the player sees with the client's KillGeneralData, the saved
 * counts or the last request sent. The table of screens comes first and only reaches and leaves
 * them; the tests after it play through the course. Most fights are decided by DuelStage::wipeOut,
 * which has to wait until the FightDirector reports the fight state.
 */
#include <gmock/gmock.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "app/Days.h"
#include "app/Language/Language.h"
#include "app/LostAnswer.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Campaign/FieldArmy.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/DuelStage.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/GeneralsPass/PassRoad.h"
#include "app/scenes/UI/Arena/PlayerCards.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralBoxes.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralChooseLayer.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralMap.h"
#include "server/families/battles/GeneralsPass.h"

using namespace testing;
using Language::getLanText;

namespace {

TestAccount lord() {
    return account().full().lv(60).coin(5000);
}

// On the pass, with so many barriers behind him.
TestAccount behind(int beaten, int opened) {
    // The numbers are captured by value because the change may run after this function has
    // returned. With opened below beaten a box is still waiting: behind(4, 3) leaves box 4 to be
    // taken, behind(4, 4) leads straight to barrier 5.
    return lord().with([=](Account& account) {
        PassCourse& course = account.state<PassCourse>();
        course.beaten = beaten;
        course.opened = opened;
    });
}

}  // namespace

SCREENS(KillGeneral) {
    // Of the three maps, behind(8, 7) has box 8 still closed and behind(15, 15) has neither a
    // general nor a box left.
    return {
        {.name = "PassStart", .reach = PassRoad::enter, .wayOut = "btnBack", .player = behind(0, 0)},
        {.name = "PassMiddle", .reach = PassRoad::enter, .wayOut = "btnBack", .player = behind(8, 7)},
        {.name = "PassEnd", .reach = PassRoad::enter, .wayOut = "btnBack", .player = behind(15, 15)},
        {.name = "PassGeneral",
         .reach =
             [](TestStage& stage) {
                 // The popup is opened without going through PassRoad::enter, so the course must
                 // be fetched first; getEnemyInfo() is read on the very next line.
                 PassRoad::ask(stage, Req::DungeonKillGeneralInfo);
                 open<KillGeneralInfo>(stage.scene(), the<KillGeneralData>().getEnemyInfo(), Callback<>([] {}),
                                       KillGeneralInfo::Form::genernal);
             },
         .player = lord().with([](Account& account) {
             account.state<PassCourse>().theirs = {{"1_leader", 0}, {"2_leader", 0}};
         })},
        {.name = "PassTeam",
         .reach =
             [](TestStage& stage) {
                 PassRoad::ask(stage, Req::DungeonKillGeneralInfo);
                 open<KillGeneralChooseLayer>(stage.scene(), 1);
             },
         .wayOut = "backBtn",
         .player = lord().with([](Account& account) {
             // These are the shares of hit points left: 13_card goes on with 35 %, while 2_card
             // has fallen at 0.
             account.state<PassCourse>().own = {{"13_card", 0.35}, {"2_card", 0}};
         })},
        {.name = "PassBox",
         .reach =
             [](TestStage& stage) {
                 // The contents are handed to the popup directly, so no box has to be opened on
                 // the server and the row needs no player of its own.
                 open<KillGeneralBox>(
                     stage.scene(),
                     Json{{"generalToken", 100}, {"gold", 32000}, {"24_item", 4}, {"96_item", 1}, {"18_item", 1}});
             }},
        {.name = "PassGoldBox",
         .reach = [](TestStage& stage) { open<KillGeneralBoxLayer>(stage.scene(), 4); },
         .wayOut = "btnLeave"},
        {.name = "PassSweep",
         .reach =
             [](TestStage& stage) {
                 // Element 0 of the awards is read right after this, so the sweep must have been
                 // answered by then.
                 PassRoad::ask(stage, Req::DungeonClearKillGeneral);
                 open<KillGeneralClear>(stage.scene(), the<KillGeneralData>().getAwardShow()[0]);
             },
         .player = lord()},
    };
}

namespace {

// Against the next general, until one side is gone, and back on the map.
void fight(TestStage& stage, SoldierGroupType loser) {
    PassRoad::challenge(stage, {"13_card", "1_card"});
    // challenge() returns as soon as the fight layer is open, which is too early to wipe out a
    // side.
    stage.waitUntil([] { return the<FightDirector>().getIsFightState(); });
    DuelStage::wipeOut(loser);
    PassRoad::comeBack(stage);
}

}  // namespace

TEST(KillGeneral, IsFoughtFromBarrierToBox) {
    TestStage stage{lord()};
    PassRoad::enter(stage);
    // Barrier 1 is still unbeaten, so barrier 2 answers with a tip only.
    stage.tap("barrier2").settle();
    EXPECT_TRUE(stage.toasted(getLanText("KillGTip6")));
    fight(stage, SoldierGroupType::Enemy);
    // A beaten side has no wounds to carry over, so its deck goes out as an empty object.
    EXPECT_EQ(stage.lastSent(Req::DungeonKillGeneralEnd)["enemy_deck"], Json::object());
    EXPECT_FALSE(stage.isOpen<KillGeneralChooseLayer>());

    // Now barrier 1 is beaten but its box is closed, and this bars barrier 2 with a different tip.
    stage.tap("barrier2").settle();
    EXPECT_TRUE(stage.toasted(getLanText("KillGTip7")));
    // Both counts are taken before the box: its tokens must raise the first, and the golden box
    // behind it must lower the second by exactly 10.
    const int64_t tokens = stage.savedCount("generalToken"), coin = stage.savedCount("coin");
    stage.tap("box1").wait(1.5).settle();
    EXPECT_TRUE(stage.isOpen<KillGeneralBox>());
    EXPECT_GT(stage.savedCount("generalToken"), tokens);
    stage.tap("btnGet").wait(1.2).tap("btnOpen").wait(2);
    EXPECT_EQ(stage.savedCount("coin"), coin - 10);
    EXPECT_FALSE(stage.shows("btnOpen")) << "it opens once";
    // With the box taken, the same barrier that gave two tips opens at last.
    stage.tap("btnLeave").settle().tap("barrier2").settle();
    EXPECT_TRUE(stage.isOpen<KillGeneralInfo>());

    // His crystals go along.
    stage.tap("btnFIght").settle().tap("fightBtn");
    stage.waitUntil([] { return the<FightDirector>().getIsFightState(); });
    std::vector<int> colours;
    // This second fight has not ended, so the last DungeonKillGeneralEnd is still the first
    // fight's. The crystals sent with it must be the ones that this fight starts with, in the same
    // order.
    for (const enumCrystalType crystal : the<EnergyData>().getEnergyArr()) colours.push_back(int(crystal));
    EXPECT_FALSE(colours.empty());
    EXPECT_EQ(toJson(colours), stage.lastSent(Req::DungeonKillGeneralEnd)["energy_data"]);
}

TEST(KillGeneral, CelebratesTheLastVictoryAndIsMannedAnewWhenAsked) {
    // Fourteen generals beaten and their boxes taken leave only barrier 15.
    TestStage stage{behind(14, 14).vip(9)};
    PassRoad::enter(stage);
    fight(stage, SoldierGroupType::Enemy);
    // Counts the figures that are playing "allkill" at this moment; none reads as false.
    const auto celebrates = [&] {
        return std::ranges::count(stage.all<Figure>(), "allkill", [](const Figure* one) { return one->animation(); });
    };
    EXPECT_TRUE(celebrates());
    stage.wait(5);
    EXPECT_FALSE(celebrates());
    stage.tap("box15").wait(1.5).settle().tap("btnGet").wait(1.2).tap("btnLeave").settle();
    // Taken after the last box, so that only the reset lies between the two readings.
    const int64_t coins = stage.savedCount("coin");
    stage.tap("btnReset").settle().tap("rightBtnNode").settle();
    EXPECT_EQ(the<KillGeneralData>().getBarrierId(), 1);
    EXPECT_EQ(stage.savedCount("coin"), coins) << "the first time is free";
}

TEST(KillGeneral, CannotBeLeftBetweenTakingABoxAndSeeingWhatItHeld) {
    TestStage stage{behind(1, 0)};
    // Both answers are held up, so that the taps below fall between a request and its answer.
    for (const Request request : {Req::DungeonOpenKillGeneralBox, Req::OpenKillGeneralGoldBox})
        stage.fail(request, Fault::late(1));
    PassRoad::enter(stage);
    // There is no settling between the box and the way back: leaving must wait for the box's
    // contents instead of dropping them.
    stage.tap("box1").tap("btnBack").wait(3).settle();
    ASSERT_TRUE(stage.isOpen<KillGeneralBox>());
    stage.tap("btnGet").wait(1.2).tap("btnOpen");
    // The golden box hides its exit while its answer is under way and shows it again afterwards.
    EXPECT_FALSE(stage.shows("btnLeave"));
    EXPECT_TRUE(stage.wait(2).shows("btnLeave"));
}

TEST(KillGeneral, LeavesItsWounds) {
    TestStage stage{lord()};
    PassRoad::enter(stage);
    PassRoad::challenge(stage, {"13_card", "1_card"});
    stage.waitUntil([] { return the<FightDirector>().getIsFightState(); });
    BaseSoldier& general = *the<FightDirector>().getLiveEnemyArr().front();
    general.setCurrentHp(general.hp / 4);
    // A leader's wounds are kept under his leader_id, another soldier's under his initId. The id
    // is copied here because the soldier belongs to a fight that comeBack() leaves.
    const std::string id =
        general.getBLeader() ? the<KillGeneralData>().getEnemyInfo()["leader_id"].toText() : general.initId;
    DuelStage::wipeOut(SoldierGroupType::Army);
    PassRoad::comeBack(stage);
    // The player's side has lost, so both heroes are at 0 and no longer fit, while the general
    // keeps his quarter.
    EXPECT_THAT(PassRoad::fitHeroes(), Not(AnyOf(Contains("13_card"), Contains("1_card"))));
    EXPECT_NEAR(the<KillGeneralData>().getEnemyCard().of(id), 0.25, 0.01);

    PassRoad::challenge(stage, {"2_card"});
    // Looks as soon as the enemies stand there, without waiting for the fight state, since the
    // first blows could already change the share.
    stage.waitUntil([] { return the<FightDirector>().getFightLayer() && !the<FightDirector>().getEnemyArr().empty(); });
    EXPECT_NEAR(the<FightDirector>().getEnemyArr().front()->getHpPer(), 0.25, 0.01);
}

TEST(KillGeneral, KnowsItsLeadersInWhateverFormTheyFight) {
    for (const char* form : {"", "3_leader", "4_leader"}) {
        SCOPED_TRACE(form);
        TestStage stage{lord().with([&](Account& account) {
            // He is the only one on his team, so the first live enemy below is surely the leader.
            // Only "shaper" changes from round to round.
            const Json record{{"leader_id", "2_leader"}, {"shaper", form}, {"lv", 60}, {"hp", 1e6}, {"attack", 1}};
            account.state<PassCourse>().generals[numberId(1)] = {
                .uid = "1",
                .info = {{"leader_id", "2_leader"}, {"pvp_defend_deck", Json::array({{{"cid_", "2_leader"}}})}},
                .team = {{"pos_6", record}}};
        })};
        PassRoad::enter(stage);
        PassRoad::challenge(stage, {"13_card"});
        stage.waitUntil([] { return the<FightDirector>().getIsFightState(); });
        BaseSoldier& leader = *the<FightDirector>().getLiveEnemyArr().front();
        leader.setCurrentHp(leader.hp / 4);
        DuelStage::wipeOut(SoldierGroupType::Army);
        PassRoad::comeBack(stage);
        // The share must be filed under "2_leader" even when he fought as "3_leader" or
        // "4_leader".
        EXPECT_NEAR(the<KillGeneralData>().getEnemyCard().of("2_leader"), 0.25, 0.01);
    }
}

// Whatever is begun before five belongs to the course that is over by then.
TEST(KillGeneral, IsMannedAnewWhileThePlayerLooksFightsOrHesitates) {
    const auto morningIn = [](TestStage& stage) { Days(stage).sleepUntil(GeneralsPass::renewedAt); };
    // The new course must show in the client's data and on the map alike, and its first barrier
    // must be playable.
    const auto expectNewCourse = [](TestStage& stage) {
        stage.settle();
        EXPECT_TRUE(stage.toasted(getLanText("KillGTipNewDay")));
        EXPECT_EQ(the<KillGeneralData>().getBarrierId(), 1);
        EXPECT_FALSE(stage.shows("barrier4")) << "the map shows it";
        stage.tap("barrier1").settle();
        EXPECT_TRUE(stage.isOpen<KillGeneralInfo>());
    };
    for (const std::string moment : {"box", "team", "battle"}) {
        SCOPED_TRACE(moment);
        // Only "box" leaves box 4 closed, as it has to be tapped; the other two need it open to
        // reach barrier 5.
        TestStage stage{behind(4, moment == "box" ? 3 : 4)};
        PassRoad::enter(stage);
        EXPECT_TRUE(stage.shows("barrier4"));
        if (moment == "box") {
            morningIn(stage);
            stage.tap("box4");
        } else {
            // PassRoad::challenge() would go on into the battle at once, but "team" has to stop
            // before fightBtn to let the morning come.
            the<KillGeneralData>().initMyDeck(Deck::of({{"pos_6", "13_card"}}));
            stage.tap("barrier5").settle().tap("btnFIght").settle();
            if (moment == "team") morningIn(stage);
            stage.tap("fightBtn").settle();
        }
        // The renewal falls into the running fight. Winning barrier 5 would otherwise lead to 6,
        // but the victory belongs to the old course and the new one stays at 1.
        if (moment == "battle") {
            stage.waitUntil([] { return the<FightDirector>().getIsFightState(); });
            morningIn(stage);
            DuelStage::wipeOut(SoldierGroupType::Enemy);
            PassRoad::comeBack(stage);
        }
        expectNewCourse(stage);
    }
}

// He who has just opened the pass, with the army that has opened it.
TEST(KillGeneral, LetsANewcomerBeatItsFirstGeneral) {
    TestStage stage{account().room("6_10").with([](Account& player, const Content& content) {
        FieldArmy::raise(player, content, {"1_card", "2_card", "20_card", "21_card", "10_card"}, player.property.lv);
    })};
    PassRoad::enter(stage);
    // On a fresh course his heroes are all fit; challenge() takes the first five. Neither side is
    // wiped out by hand here.
    PassRoad::challenge(stage, PassRoad::fitHeroes());
    EXPECT_TRUE(FieldArmy::fightOut(stage, Req::DungeonKillGeneralEnd, "barrier 1"));
    PassRoad::comeBack(stage);
    EXPECT_EQ(the<KillGeneralData>().getBarrierId(), 2);
}

TEST(KillGeneral, AVictoryWhoseAnswerWasLostShowsOnceTheNextFightIsRefused) {
    TestStage stage{lord()};
    PassRoad::enter(stage);
    PassRoad::challenge(stage, {"13_card", "1_card"});
    stage.waitUntil([] { return the<FightDirector>().getIsFightState(); });
    // The server counts the victory, but the client never hears of it and still offers barrier 1
    // on the map.
    stage.fail(Req::DungeonKillGeneralEnd, Fault::lostReply(), 3);
    DuelStage::wipeOut(SoldierGroupType::Enemy);
    stage.waitUntil([&] { return stage.shows("netClose"); }).settle().tap("netClose");
    stage.waitUntil([&] { return stage.isOpen<KillGeneralMap>(); }).settle();
    // Fighting barrier 1 again is refused, and the refusal brings the client up to date.
    stage.tap("barrier1").settle().tap("btnFIght").settle().tap("fightBtn").settle().wait(1);
    EXPECT_TRUE(stage.toasted("Another general is next."));
    EXPECT_FALSE(stage.isOpen<KillGeneralChooseLayer>() || stage.isOpen<KillGeneralClear>());
    // Box 1 can be opened only if the victory has become known.
    stage.tap("box1").wait(1.5).settle();
    EXPECT_TRUE(stage.isOpen<KillGeneralBox>());
}

TEST(KillGeneral, WhatElseWentUnansweredShowsOnceItIsRefused) {
    struct Case {
        std::string tapped;
        Request request;
        int beaten, opened, barrier;
        std::string last;  // in sight by then
    };
    // The last barrier in sight lies two past the next one: box 3 leaves barrier 4 next and shows
    // up to 6, the sweep leads from 3 to 10 and shows up to 12, the reset shows 1 to 3.
    for (const Case& one : {Case{"box3", Req::DungeonOpenKillGeneralBox, 3, 2, 4, "barrier6"},
                            {"btnClear", Req::DungeonClearKillGeneral, 2, 2, 10, "barrier12"},
                            {"btnReset", Req::DungeonResetKillGeneral, 5, 5, 1, "barrier3"}}) {
        SCOPED_TRACE(one.tapped);
        TestStage stage{behind(one.beaten, one.opened).vip(9)};
        PassRoad::enter(stage);
        // Some of these buttons ask first, so a question is confirmed where one appears.
        const auto tap = [&] {
            stage.tap(one.tapped).settle();
            if (stage.isOpen<TipNode>()) stage.tap("rightBtnNode");
        };
        // The first round takes effect without an answer; the second is refused and must bring the
        // map up to date, without opening a result for something done earlier.
        loseAnswer(stage, one.request, tap);
        tap();
        stage.settle().wait(0.5);
        EXPECT_EQ(the<KillGeneralData>().getBarrierId(), one.barrier);
        EXPECT_TRUE(stage.shows(one.last));
        // The number follows the seven letters of "barrier": "barrier6" gives 6, so barrier7 must
        // be out of sight.
        EXPECT_FALSE(stage.shows("barrier" + std::to_string(std::stoi(one.last.substr(7)) + 1)));
        EXPECT_FALSE(stage.isOpen<KillGeneralClear>() || stage.isOpen<KillGeneralBox>());
    }
}

TEST(KillGeneral, IsSweptOnlyPastGeneralsWhoWereBeatenBefore) {
    // After 8 the ninth general can be swept. After 9 the next one was never beaten, and after 15
    // nobody is left.
    for (const int beaten : {8, 9, 15}) {  // nine once were
        TestStage stage{behind(beaten, beaten)};
        PassRoad::enter(stage);
        stage.tap("btnClear").settle();
        EXPECT_EQ(stage.isOpen<KillGeneralClear>(), beaten == 8);
        EXPECT_EQ(stage.toasted(getLanText("KillGNoSweep")), beaten != 8);
    }
}
