/*
 * Walks a player through the three arenas by taps, against a test server whose saved account is
 * compared with what the screens say. The parameterised tests run the same road once for each
 * arena: set the defence, challenge, fight, then look at rank, records, shop and cooldown. The
 * others cover the guide, the red tip, purchases, the bans before a warlords fight, and starts or
 * saves whose replies are refused, late or lost. The helpers build on `ArenaSteps`, and a fault
 * has to be set before the tap that sends its request.
 */
#include <gmock/gmock.h>

#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Arena/PvpData.h"
#include "app/Data/Arena/WarlordsData.h"
#include "app/Language/Language.h"
#include "app/Road.h"
#include "app/scenes/Arena/ArenaSteps.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/UI/Arena/ArenaBattleWin.h"
#include "app/scenes/UI/Arena/ArenaChooseLayer.h"
#include "app/scenes/UI/HeroSys/HeroLayerNew.h"
#include "app/scenes/UI/HeroSys/HeroList.h"
#include "rules/Calendar.h"
#include "server/Account.h"
#include "server/families/battles/Arenas.h"

using namespace ArenaSteps;
using Language::getLanText;

namespace {

// Reads what the server has saved, not what the client believes. The answer is a copy, so ask
// again after a step that may change it.
ArenaStandings::Standing standingOf(TestStage& stage, Arena arena) {
    return stage.savedAccount().state<ArenaStandings>().of[ArenaTraits::of(arena).word];
}

// In the open editor. Answers the line-up.
Deck moveSomebody(TestStage& stage) {
    // From a slot of the line-up to its cell, and from there to the point on the screen where a
    // drag starts or ends.
    const auto placeOf = [](int slot) {
        return FightData::getRealPos(FightData::cellOf(slot, SoldierGroupType::Army));
    };
    const ArenaChooseLayer& editor = *stage.all<ArenaChooseLayer>().at(0);
    const Deck before = editor.lineUp();
    // Takes the first hero in slot order and drags him one slot on. The line-up needs at least one
    // hero, and the first of them mustn't stand in the last slot.
    int slot = 1;
    while (before[slot].empty()) ++slot;
    stage.drag(placeOf(slot), placeOf(slot + 1));
    EXPECT_NE(editor.lineUp(), before);
    return editor.lineUp();
}

// Ends with the tap that starts the fight. Warlords asks for four bans first, while the other two
// go straight from the opponent to the line-up. The third opponent is used in every arena.
void challenge(TestStage& stage, Arena arena) {
    tap(stage, {"opponent3/btn"});
    if (arena == Arena::warlords) ban(stage, 4);
    stage.settle().tap(arena == Arena::single ? "fightBtn" : arena == Arena::warlords ? "btnStart" : "btnFIght");
}

void fightToTheEnd(TestStage& stage) {
    const auto over = [&] { return stage.isOpen<ArenaBattleWin>() || stage.isOpen<StrengthenWay>(); };
    // Gives up after 2400 steps of a quarter second, which is ten minutes of play. Either end
    // counts here, the win page or the advice after a defeat.
    for (int step = 0; step < 2400 && !over(); ++step) stage.frame(0.25);
    // A failed ASSERT leaves just this helper, so a caller that needs a certain result has to
    // assert it again.
    ASSERT_TRUE(over());
    stage.wait(1);
}

// The shop's neighbouring pages have goods too.
void buyTheFirstGoods(TestStage& stage) {
    for (Node* node : stage.all<Node>()) {
        const float x = Stage::middleOf(*node).x;
        // A neighbouring page lies beside the visible one, so its goods have their middle outside
        // the width of the design.
        if (node->name != "tap" || !node->shown() || x < 0 || x > designSize.width) continue;
        stage.tap(*node).settle().wait(0.2);
        // Leaves the loop after one purchase, as the list of nodes may be out of date once the
        // page has reacted.
        return tap(stage, {"btnSure"});
    }
}

struct ArenaRoad : testing::TestWithParam<Arena> {};

}  // namespace

TEST_P(ArenaRoad, APlayerDefendsFightsClimbsReadsAndSpends) {
    const Arena arena = GetParam();
    // The arenas are numbered from 1, hence the subtraction. The same number names the arena's
    // room in the picker below.
    const std::string token = std::array{"pvpToken", "featsToken", "chaosToken"}[size_t(arena) - 1];
    CityStage stage{account().full().stuff(token, 9000), withThreeArenas};
    stage.city().button("arena")->triggerTouch();
    stage.settle().wait(0.3);
    tap(stage, {formatText("room%d", int(arena))});
    // The starting values are read from the screen as numbers, to be compared after the fight.
    const int64_t rank = Json(stage.text("myRankNum")).toInt(), left = Json(stage.text("timesLeft")).toInt();

    tap(stage, {arena == Arena::fuzion ? "team1" : "defence"});
    const Deck defence = moveSomebody(stage);
    tap(stage, {"fightBtn"});
    ASSERT_FALSE(stage.isOpen<ArenaChooseLayer>());
    // In the arena of three teams the first team was edited, and it is the first of the saved
    // defences. Elsewhere the first one is the defence itself.
    EXPECT_EQ(Deck::of(toJson(standingOf(stage, arena).defence.at(0))), defence);

    // Has to be read before the fight, since the opponents on offer can change with the player's
    // rank.
    const std::string rival = stage.text("opponent3/name"), rivalsRank = stage.text("opponent3/place");
    challenge(stage, arena);
    fightToTheEnd(stage);
    ASSERT_TRUE(stage.isOpen<ArenaBattleWin>());
    stage.shot(formatText("ArenaWin%d", int(arena)));
    EXPECT_THAT(stage.text("newRank"), testing::StartsWith(rivalsRank + " "));
    stage.tap("btnSure").settle().wait(0.5);

    // The winner takes over the place of the rival he has beaten.
    EXPECT_EQ(stage.text("myRankNum"), rivalsRank);
    EXPECT_LT(standingOf(stage, arena).rank, rank);
    EXPECT_EQ(stage.text("timesLeft"), std::to_string(left - 1));
    // The button has this text while a cooldown runs, so the fight has started one.
    EXPECT_EQ(stage.text("btnChange"), getLanText("Text_PvpLayer3"));

    tap(stage, {"btnRecord"});
    // A climb from place 20 to place 12, for example, is recorded as 8.
    EXPECT_EQ(stage.text("row1/places"), std::to_string(rank - standingOf(stage, arena).rank));
    tap(stage, {"row1"});
    EXPECT_EQ(stage.text("nameLabel"), rival);
    // Closes the rival's card and then the records, which lie above the arena with its shop
    // button.
    tap(stage, {"closeBtnNode", "closeBtnNode", "btnShop"});

    const int64_t tokens = stage.savedCount(token);
    stage.wait(0.4);
    buyTheFirstGoods(stage);
    EXPECT_LT(stage.savedCount(token), tokens);
    tap(stage, {"closeBtnNode"});
    EXPECT_TRUE(stage.shows("btnShop"));
    EXPECT_FALSE(stage.shows("btnShop/redTip"));
}

TEST_P(ArenaRoad, ALoserKeepsHisRankAndFollowsTheAdviceToHisHeroes) {
    const Arena arena = GetParam();
    CityStage stage{account().full(), withThreeArenas};
    enter(stage, arena);
    const int64_t rank = standingOf(stage, arena).rank;
    challenge(stage, arena);
    for (int step = 0; step < 400 && !stage.isOpen<StrengthenWay>(); ++step) {
        // Makes the battle a defeat without playing it out. The event is sent again at each step,
        // because a battle accepts it just while it is in its fight state, and another one may
        // follow.
        for (FightLayer* battle : stage.all<FightLayer>())
            if (battle->getIsFightState()) battle->doEvent(FightEvent::tofail);
        stage.frame(0.25);
    }
    stage.wait(1).tap("Btn2").settle().wait(1);
    EXPECT_EQ(standingOf(stage, arena).rank, rank);
    EXPECT_EQ(standingOf(stage, arena).fights.at(0).res, 0);
    // The jump to the heroes has been carried out, and isn't left waiting to be made again by the
    // next screen.
    EXPECT_FALSE(the<JumpFunc>().willJump());
    EXPECT_TRUE(stage.isOpen<HeroList>() || stage.isOpen<HeroLayerNew>());
    EXPECT_FALSE(stage.isOpen<FightChooseLayer>());
    EXPECT_EQ(stage.isOpen<ArenaLayer>(), arena == Arena::fuzion) << "the other two give way";
}

// A challenge is spent by its start and not by its result. The battle is left unfinished here, yet
// the client has one challenge less and knows the server's time for the next fight.
TEST_P(ArenaRoad, CountsAChallengeWhoseEndIsNeverAnswered) {
    CityStage stage{account().full(), withThreeArenas};
    enter(stage, GetParam());
    const ArenaData& store = ArenaData::of(GetParam());
    const int64_t left = store.challengesLeft();
    challenge(stage, GetParam());
    stage.settle();
    EXPECT_EQ(store.challengesLeft(), left - 1);
    EXPECT_EQ(store.getBaseInfo().next_fight_time, standingOf(stage, GetParam()).next_fight_time);
}

// The arena's word becomes the end of the test's name, so it must consist of characters that
// GoogleTest allows there. The instantiation also covers the tests of this suite that are defined
// further down.
INSTANTIATE_TEST_SUITE_P(All, ArenaRoad, testing::Values(Arena::single, Arena::warlords, Arena::fuzion),
                         [](const auto& one) { return ArenaTraits::of(one.param).word; });

TEST_P(ArenaRoad, HasTheNewDaysChallengesWhenMidnightFindsItOpen) {
    const std::string fights = ArenaTraits::of(GetParam()).word + "_fights";
    // Two challenges are already spent today. In an arena with five a day the page shows 3 before
    // midnight and 5 after it.
    TestStage stage{account().full().with([&](Account& player) { player.today[fights] = 2; }), withThreeArenas};
    enter(stage, GetParam());
    const int64_t left = Json(stage.text("timesLeft")).toInt();
    // Exactly one midnight lies within the next 24 hours, whatever the time is now.
    stage.clock().played += double(Calendar::day);
    RequestTarget touch;  // the first one of the new day asks
    touch.send(Req::NewDayInfo);
    stage.settle().wait(0.1).settle().wait(0.2);
    EXPECT_EQ(stage.text("timesLeft"), std::to_string(left + 2));
}

TEST(Arena, CannotBeLeftWhileItsStartIsUnderWayAndStartsAgainAfterARefusal) {
    TestStage stage{account().full()};
    for (const auto& [arena, button] : {std::pair(Arena::warlords, "btnStart"), {Arena::fuzion, "btnFIght"}}) {
        const Request start = ArenaTraits::of(arena).start;
        enter(stage, arena);
        // The refusal meets the first start. The wait lets its message pass before the next
        // attempt.
        stage.fail(start, Fault::refuse(5));
        challenge(stage, arena);
        stage.settle().wait(3);
        // The bans are still in place, so warlords can start again at once. In the arena of three
        // teams the line-up is opened anew from the opponent.
        if (arena == Arena::fuzion) tap(stage, {"opponent3/btn"});

        stage.fail(start, Fault::late(2));
        stage.tap(button).frames(3);
        // The start has been sent and its reply is still under way. The tap on the closing button
        // must leave the number of screens as it is.
        const size_t screens = stage.all<CLayerBase>().size();
        stage.tap(Stage::middleOf(stage.get("closeBtnNode")));
        EXPECT_EQ(stage.all<CLayerBase>().size(), screens);
        // The battle arrives as a second scene above the arena. The test takes it off again, so
        // that closing can be tried once more and the next arena begins from the first scene.
        stage.waitUntil([] { return the<Director>().sceneCount() == 2; });
        the<Director>().pop(stage.scene());
        stage.settle().wait(0.3);
        tap(stage, {"closeBtnNode"});
        EXPECT_FALSE(stage.isOpen<CLayerBase>());
    }
}

TEST(Arena, ItsGuideLeadsFromTheCityToTheFirstChallenge) {
    TestStage stage{account().room("3_1")};
    NewbieDialog::setOpenStep("2_10");
    NewbieDialog::setMyOpenStep(1);
    enterCity(stage);
    // The pupil does what the guide points at until the line-up for the first challenge opens. By
    // then the guide must have ended, with the arena still open beneath.
    Pupil(stage).followUntil([&] { return stage.isOpen<FightChooseLayer>(); }, 30);
    EXPECT_TRUE(stage.isOpen<PvpLayer>());
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
}

TEST(Arena, TellsOfAnAttackUntilItsRecordIsRead) {
    CityStage stage{
        account().full().with([](Account& account) { account.state<ArenaStandings>().of["pvp"].wasAttacked = true; })};
    // The tip is there before the arena has been opened, because the city needs it too.
    EXPECT_TRUE(the<PvpData>().getRedTip());
    enter(stage, Arena::single);
    EXPECT_TRUE(stage.shows("btnRecord/redTip"));
    tap(stage, {"btnRecord", "closeBtnNode"});
    EXPECT_FALSE(stage.shows("btnRecord/redTip"));
}

TEST(ArenaOnABadLine, ADefenceCountsOnlyOnceItIsSaved) {
    Deck wanted;
    const auto edit = [&](TestStage& stage) {
        tap(stage, {"defence"});
        // Kept outside the step, since the later checks compare the client's stored defence with
        // it: after a refusal the two must differ, and on arrival they must be equal.
        wanted = moveSomebody(stage);
    };
    walkOnABadLine(
        {.player = account().room("3_1"),
         .steps = {{.take = [](TestStage& stage) { open<PvpLayer>(stage.scene()); },
                    .again = [](TestStage& stage) { stage.tap("btnChange"); }},
                   {.take = edit},
                   {.take = [](TestStage& stage) { stage.tap("fightBtn").settle().wait(0.2).tap("rightBtnNode"); },
                    .refused = [&](TestStage&) { EXPECT_NE(the<PvpData>().getMyDefendDeck(), wanted); }}},
         .arrived = [&](TestStage& stage) {
             EXPECT_EQ(the<PvpData>().getMyDefendDeck(), wanted);
             EXPECT_FALSE(stage.isOpen<ArenaChooseLayer>());
         }});
}

TEST(ArenaOnABadLine, WhoGivesUpAStartAndTriesAgainSpendsOneChallenge) {
    for (const Arena arena : {Arena::single, Arena::fuzion}) {
        const ArenaTraits& traits = ArenaTraits::of(arena);
        TestStage stage{account().full(), withThreeArenas};
        enter(stage, arena);
        // The server may have counted a start whose reply got lost. The new attempt must then not
        // be counted as a second challenge.
        stage.fail(traits.start, Fault::lostReply(), 3);
        challenge(stage, arena);
        stage.settle().tap("netClose").settle().wait(0.5);
        // The line-up of the single arena is still open after the network message is closed, so
        // its button is enough. With three teams the way begins at the opponent again.
        arena == Arena::single ? void(stage.tap("fightBtn")) : challenge(stage, arena);
        stage.settle().wait(1);
        EXPECT_EQ(amountIn(stage.savedAccount().today, std::string(traits.word) + "_fights"), 1);
        EXPECT_TRUE(stage.isOpen<FightLayer>());
    }
}

TEST(Arena, SellsTheEndOfACooldownAndAnotherChallenge) {
    const auto spent = [](Account& account) {
        // With five fights spent no challenge is left, and the cooldown lies so far ahead that it
        // can't run out during the test.
        account.today["war_fights"] = 5;
        account.state<ArenaStandings>().of["war"].next_fight_time = INT32_MAX;
    };
    TestStage stage{account().full().coin(1000).with(spent)};
    enter(stage, Arena::warlords);
    EXPECT_EQ(stage.text("timesLeft"), "0");

    tap(stage, {"btnChange"});
    EXPECT_TRUE(stage.toasted(getLanText("AcheronTip2"))) << "the end of the wait alone would be of no use";
    // With no challenge left, the opponent's button offers another one. Buying it leaves the
    // cooldown running, as the time still shown proves.
    tap(stage, {"opponent1/btn", "rightBtnNode"});
    EXPECT_EQ(stage.text("timesLeft"), "1");
    EXPECT_NE(stage.text("time"), "");
    EXPECT_TRUE(stage.shows("btnBuy"));
    const int64_t bought = stage.savedCount("coin");
    EXPECT_LT(bought, 1000);

    stage.fail(Req::WarlordsResetWarCd, Fault::refuse(5));
    // Now that there is a challenge, the same button offers the end of the cooldown. The server
    // refuses it, so no success may be announced.
    tap(stage, {"opponent1/btn", "rightBtnNode"});
    EXPECT_FALSE(stage.toasted(getLanText("Text_PvpLayer6")));
    stage.wait(3);
    tap(stage, {"btnChange", "rightBtnNode"});
    EXPECT_EQ(stage.text("time"), "");
    EXPECT_LT(stage.savedCount("coin"), bought);
}

TEST(ArenaBans, ResumeAFightThatWasPaidForAndNeverBegan) {
    TestStage stage{account().full()};
    enter(stage, Arena::warlords);
    const std::string left = stage.text("timesLeft"), rival = stage.text("opponent2/name");
    tap(stage, {"opponent2/btn"});
    // The first ban already pays for the challenge. Two bans are too few to start, so the fight
    // stays open when the player leaves.
    ban(stage, 2);
    stage.settle();
    tap(stage, {"closeBtnNode", "closeBtnNode"});
    ASSERT_FALSE(stage.isOpen<CLayerBase>());

    enter(stage, Arena::warlords);
    EXPECT_EQ(stage.text("opponent2/name"), rival);
    EXPECT_EQ(stage.text("opponent2/btn"), getLanText("ArenaResume"));
    EXPECT_NE(stage.text("time"), "");
    tap(stage, {"opponent2/btn"});
    ban(stage, 4);
    stage.settle();
    tap(stage, {"btnStart"});
    EXPECT_EQ(the<Director>().sceneCount(), 2u);
    EXPECT_EQ(standingOf(stage, Arena::warlords).challenge.id, 1);
    // Both visits together have cost one challenge.
    EXPECT_EQ(the<WarlordsData>().challengesLeft(), Json(left).toInt() - 1);
}

TEST(ArenaBans, AreTakenBackWhenTheFirstIsRefusedAndStartNothingWithoutIt) {
    TestStage stage{account().full()};
    enter(stage, Arena::warlords);
    tap(stage, {"opponent1/btn"});
    const std::string power = stage.text("own/power");
    stage.fail(Req::WarlordsMinusWarTimes, Fault::refuse(5));
    ban(stage, 1);
    stage.settle().wait(3);
    // The first ban had lowered the opposing strength or the player's own before the server was
    // asked. The refusal must restore the number shown.
    EXPECT_EQ(stage.text("own/power"), power);

    // Empties the list of sent requests, so that the count below covers just what follows.
    stage.takeSent();
    stage.fail(Req::WarlordsMinusWarTimes, Fault::late(2));
    ban(stage, 5);
    stage.tap("btnStart").settle();
    // The one request is the payment made by the first ban. The tap on the start button came
    // before its reply and has sent nothing.
    EXPECT_EQ(stage.takeSent().size(), 1u);
    EXPECT_EQ(stage.wait(0.2).text("timesLeft"), "4");

    stage.tap("btnStart").settle();
    const Json start = stage.lastSent(Req::WarlordsStartFight);
    // Five heroes were tapped, but the deck that is sent has four empty places: the fifth ban
    // wasn't accepted.
    EXPECT_EQ(std::ranges::count(Deck::of(start["me_choice_deck"]), ""), 4);
    EXPECT_EQ(the<Director>().sceneCount(), 2u);
}
