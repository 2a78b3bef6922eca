// The game's main loop as a player walks it: from the city into a battle, and back to a map that has moved on.

#include <gtest/gtest.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Road.h"
#include "app/scenes/Campaign/MapStage.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"
#include "app/scenes/Fight/Result/SettleLayer.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/UI/MainCity/Charge/ChargeLayer.h"
#include "app/scenes/UI/MainCity/City/ChargeFristLayer.h"
#include "server/families/battles/Battles.h"
#include "server/families/heroes/Army.h"

namespace {

constexpr int64_t stamina = 200;  // more than grows back

// Raises every hero the account holds to the same level and puts the leader and two cards in the
// campaign deck, so a battle can start without picking a team. Strength is thus set by one number:
// 40 for the tests that should win, 1 for the one that should lose.
TestAccount withHeroesOfLevel(int level, const std::string& room) {
    // The purse starts empty so that the coin at the end of the road can be compared with an exact
    // sum.
    return account().room(room).stuff("stamina", stamina).coin(0).with([=](Account& player) {
        for (auto& [cid, hero] : player.state<Army>().heroes) hero.lv = level;
        player.state<Campaign>().deck = {{"pos_3", "21_card"}, {"pos_4", "20_card"}, {"pos_6", "leader"}};
    });
}

// Needs the map on the screen, with the room's node named as "room" plus its id, such as
// "room2_1". It stops where beatTheDrums can find its button.
void toTeamSetup(TestStage& stage, const std::string& room) {
    stage.wait(0.6).tap("room" + room).settle().tap("btnFight").settle().wait(0.3);
}

void beatTheDrums(TestStage& stage) {
    stage.tap("fightBtn");
}

// Until the battle has asked the server to end it, or shows a defeat.
void fightItOut(TestStage& stage) {
    // 2000 frames of 0.2 allow a battle 400 in all; one that never ends then fails the test
    // instead of hanging it.
    for (int frames = 0; frames < 2000; ++frames) {
        // A request still on its way is enough to return, so callers must do their own waiting for
        // the reply and for the screen that follows.
        if (stage.waitsForServer() || stage.isOpen<StrengthenWay>() || stage.isOpen<SettleLayer>()) return;
        // Back on the map there is no battle left to wait for.
        if (dynamic_cast<DungeonScene*>(&stage.scene())) return;
        stage.frame(0.2);
    }
    ADD_FAILURE() << "the battle doesn't end";
}

void pauseAndFightOnAuto(TestStage& stage) {
    // The check for an open layer has to come first, since the list is indexed at 0 and would be
    // empty without one.
    stage.waitUntil([&] { return stage.isOpen<FightLayer>() && stage.all<FightLayer>()[0]->getIsFightState(); });
    stage.tap("pauseBtn").wait(1).tap("btnContinue").wait(0.5).tap("autoBtn");
    fightItOut(stage);
}

}  // namespace

TEST(CampaignRoad, FromTheCityThroughAWinToAChestAndASweep) {
    const auto toTheMap = [](TestStage& stage) {
        enterCity(stage);
        stage.tap("btnFight");
        readOn(stage);
        toTeamSetup(stage, "2_1");
    };
    // Because the battle was left, a repeat can't go on from where it stopped: it starts at the
    // map and goes through team setup again.
    const auto fightAgain = [](TestStage& stage) {  // a battle whose end is refused is left
        toTeamSetup(stage, "2_1");
        beatTheDrums(stage);
        pauseAndFightOnAuto(stage);
    };
    const auto toTheChest = [](TestStage& stage) {
        // Stops tapping as soon as the settle layer is up, so that no further tap lands on it; ten
        // tries at most.
        for (int taps = 0; taps < 10 && !stage.isOpen<SettleLayer>(); ++taps) stage.tap(Point{667, 20}).wait(1);
        stage.wait(1).tap("dataBtn").settle();
        EXPECT_TRUE(stage.isOpen<DataRecordShow>());
        stage.tap(Point{667, 20}).settle().tap("btnConfirm").wait(1);
        EXPECT_TRUE(stage.shows("room2_1/star3") && stage.shows("room2_2/fightNewFlag"));
        stage.tap("btnLeft").wait(0.5).tap(Point{1150, 394}).settle();
    };
    const auto toTheFirstRoom = [](TestStage& stage) { stage.tap("closeBtnNode").settle().tap("room1_1").settle(); };
    const auto arrived = [](TestStage& stage) {
        const Account saved = stage.savedAccount();
        EXPECT_TRUE(stage.shows("getText"));
        const int64_t wins = amountIn(saved.deeds.total, "campaign_win");  // the sweep is one of them
        EXPECT_GE(wins, 2) << "one whose reply was lost counts as well";
        // The sweep is a win without a battle of its own, hence the 1 added to the id. With id 1
        // and two wins no battle was left, and stamina is 200 - 12 = 188. If one battle was left
        // and fought again, the id is 2, one is left over, and stamina is 187.
        const int64_t battlesLeft = saved.state<RunningBattle>().id + 1 - wins;
        EXPECT_EQ(saved.countOf("stamina"), stamina - 6 * wins - battlesLeft);
        // The sum stays 30 however many wins were counted, so a repeated step must not pay coin
        // twice.
        EXPECT_EQ(saved.countOf("coin"), 30);
        EXPECT_EQ(the<DungeonData>().getMaxRoomId(), "2_1");
    };
    walkOnABadLine({.player = withHeroesOfLevel(40, "2_1").lv(40),
                    .steps = {{toTheMap},
                              {beatTheDrums},
                              {.take = pauseAndFightOnAuto, .again = fightAgain},
                              {toTheChest},
                              {[](TestStage& stage) { stage.tap("btnRecieve"); }},
                              {toTheFirstRoom},
                              {[](TestStage& stage) { stage.tap("btnSaoDang"); }}},
                    .arrived = arrived});
}

TEST(CampaignRoad, AVictoryWithTheLentHeroShowsHowToKeepHerAndLeadsOn) {
    TestStage stage{withHeroesOfLevel(40, "3_2").lv(20)};
    openMap(stage);
    toTeamSetup(stage, "3_2");
    beatTheDrums(stage);
    stage.settle();
    // The dialog may or may not come up here, and its right button leads on into the battle.
    if (stage.isOpen<TipNode>()) stage.tap("rightBtnNode").settle();
    fightItOut(stage);
    stage.waitUntil([&] { return stage.isOpen<ChargeFristLayer>(); }).wait(1);
    // The team that fought must not have replaced the deck that the client keeps for the campaign.
    EXPECT_EQ(the<DungeonData>().getNowDeck().toJson(), stage.savedAccount().state<Campaign>().deck) << "his own team";
    stage.tap("cBtn").settle();
    ASSERT_TRUE(stage.isOpen<ChargeLayer>());
    // Closed directly rather than by a tap, to uncover the button that leads on.
    stage.all<ChargeLayer>()[0]->deleteMe();
    stage.settle().wait(1).tap("btnNext").settle();
    EXPECT_EQ(stage.lastSent(Req::DungeonStart)["room_id"], Json("3_3"));
}

TEST(CampaignRoad, ADefeatCostsLittleStaminaAndOpensNothing) {
    TestStage stage{withHeroesOfLevel(1, "2_7").lv(12)};
    openMap(stage);
    toTeamSetup(stage, "2_7");
    beatTheDrums(stage);
    stage.settle();
    fightItOut(stage);
    stage.wait(2).tap("Btn5").settle().wait(1);
    ASSERT_TRUE(dynamic_cast<DungeonScene*>(&stage.scene()));
    EXPECT_EQ(stage.lastSent(Req::DungeonEnd)["star"], Json(0));
    // A lost battle takes 1 where a won one takes 6, so 200 becomes 199.
    EXPECT_EQ(stage.savedCount("stamina"), stamina - 1);
    EXPECT_TRUE(stage.shows("room2_7/stars") && stage.shows("room2_8/cover"));
}
