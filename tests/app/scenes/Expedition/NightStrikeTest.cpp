/*
 * Plays the night road from both sides: sending a caravan with a guard, and robbing another's with
 * an accomplice through every round of the battle. Scout makes the requests that fill AcheronData,
 * which the popups and tests then read, so it has to run before a popup is opened directly.
 * goToRoad is the common way in, and prepare and lookAtVictim go one step further to the chest and
 * to the robbery. Other tests cover bad lines, midnight, prepared states, and whether a newcomer
 * can win.
 */
#include <gmock/gmock.h>

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/User.h"
#include "app/Language/Language.h"
#include "app/Network/RequestTarget.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/Expedition.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Campaign/FieldArmy.h"
#include "app/scenes/Fight/DuelStage.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/UI/MainCity/Acheron/AcheronLayer.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightACrowNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightBattleWinNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightCrowOperateNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightFindMessageNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightGrabNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightPlayers.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightSelectAwardNode.h"
#include "rules/Calendar.h"
#include "rules/battles/NightStrikeRules.h"
#include "server/Account.h"
#include "server/families/battles/Campaign.h"
#include "server/families/battles/NightStrike.h"

using namespace testing;

namespace {

TestAccount lord() {
    return account().full().lv(60).gold(1'000'000).coin(5000);
}

// Asks what screens ask before they open others.
class Scout final : public RequestTarget {
public:
    // Settling here lets the reply arrive while this target still exists, so a temporary Scout
    // will do and the next line can read the answer.
    Scout(TestStage& stage, Request request, const Json& data = {}) {
        send(request, data);
        stage.settle();
    }

private:
    // The reply needs no handling here, for callers read it from the shared data.
    void cbRequest(Request, const Json&) override {}
};

// As from the expedition's hub.
void goToRoad(TestStage& stage) {
    Scout(stage, Req::NightStrikeInfo);
    // The info is asked for first, as the road is opened with no data of its own.
    openNightStrike(stage.scene(), {});
    stage.settle();
}

std::vector<NightACrowNode*> others(TestStage& stage) {
    std::vector<NightACrowNode*> found = stage.all<NightACrowNode>();
    // Leaves out the player's own caravan and those that have arrived, neither of which can be
    // robbed.
    std::erase_if(found, [](const NightACrowNode* caravan) { return caravan->isMe() || caravan->hasArrived(); });
    return found;
}

// Takes the first caravan with 4, 5 or more than 6 chests; one with 3 or 6 is passed over. Where
// none fits, it throws, so that the test stops with a reason instead of pressing nothing.
NightACrowNode& victim(TestStage& stage) {
    for (NightACrowNode* caravan : others(stage))
        if (caravan->caravan().chest_cnt > 3 && caravan->caravan().chest_cnt != 6) return *caravan;
    throw Stage::NotThere("nobody can be robbed");
}

void prepare(TestStage& stage) {
    goToRoad(stage);
    stage.tap("btnSend").settle();
}

void lookAtVictim(TestStage& stage) {
    goToRoad(stage);
    // Pressing the caravan opens the robbery popup and fetches its escort info, which tests read
    // right after this.
    victim(stage).press();
    stage.settle();
}

void agree(TestStage& stage) {
    // The question comes only in some cases, such as a team with room for more, so its absence is
    // no failure.
    if (stage.isOpen<TipNode>()) stage.tap("rightBtnNode").settle();
}

TestAccount withRecords() {
    return lord().with([](Account& account) {
        // The events share one day, newest first. The first names no other party; in the next two
        // the player stands second, in the last two first, each time once with 1 and once with 0
        // at the end.
        const auto at = [](int hour) { return Calendar::startOf(20'000) + hour * Calendar::hour; };
        account.state<NightStrike>().events = {
            {.time = at(21), .award = {{"1003_box", 4}}},
            {at(20), {{"1003_box", 1}}, "u1", "Zhuo Yuanzhi", account.uid, "Tester", 1},
            {at(19), {{"1002_box", 1}}, "u1", "Zhuo Yuanzhi", account.uid, "Tester", 0},
            {at(18), {{"1004_box", 2}}, account.uid, "Tester", "u2", "Liang Meilin", 1},
            {at(17), {{"1000_box", 1}}, account.uid, "Tester", "u2", "Liang Meilin", 0},
        };
    });
}

}  // namespace

SCREENS(NightStrike) {
    return {
        {.name = "NightRoad", .reach = goToRoad, .wayOut = "btnBack", .player = lord()},
        {.name = "NightRoadWithOwn",
         .reach =
             [](TestStage& stage) {
                 // A chest is drawn before the escort starts, and the escort starts before the
                 // road opens, so the own caravan is there from the first drawing. The empty guard
                 // sends it alone.
                 Scout(stage, Req::RefreshEscortChest, {{"refresh", ""}});
                 Scout(stage, Req::StartEscort, {{"guard", ""}});
                 goToRoad(stage);
             },
         .wayOut = "btnBack",
         .player = lord()},
        {.name = "NightChoice",
         .reach = [](TestStage& stage) { open<NightCrowOperateNode>(stage.scene(), std::vector<NightACrowNode*>(3)); },
         .wayOut = ScreenRow::outside},
        {.name = "NightChest",
         .reach =
             [](TestStage& stage) {
                 Scout(stage, Req::NightStrikeInfo);
                 Scout(stage, Req::RefreshEscortChest, {{"refresh", ""}});
                 open<NightSelectAwardNode>(stage.scene());
             },
         .player = lord()},
        {.name = "NightGuards",
         .reach =
             [](TestStage& stage) {
                 Scout(stage, Req::GetEscortCandidates);
                 open<NightSelectHelpNode>(stage.scene());
             },
         .player = lord()},
        {.name = "NightRob",
         .reach =
             [](TestStage& stage) {
                 Scout(stage, Req::NightStrikeInfo);
                 const std::vector<Caravan>& caravans = the<AcheronData>().getNightInfo().opponents;
                 // The fifth caravan is used below, so fewer than five must stop the row before
                 // the index is taken.
                 if (caravans.size() < 5) throw Stage::NotThere("the caravans are unknown");
                 // Copied, because caravans refers into stored data that the next request may
                 // replace, and end_stamp is still needed after it.
                 const Caravan target = caravans[4];
                 Scout(stage, Req::EscortInfo, {{"target", target.uid}});
                 open<NightGrabNode>(stage.scene(), target.end_stamp);
             },
         .player = lord()},
        {.name = "NightRecords",
         .reach =
             [](TestStage& stage) {
                 Scout(stage, Req::ViewRecords);
                 open<NightFindMessageNode>(stage.scene());
             },
         .player = withRecords()},
    };
}

TEST(NightStrike, SendsAGuardedCaravanAndHurriesItHome) {
    TestStage stage{lord()};
    prepare(stage);
    stage.tap("btnHelper").settle().tap("candidate1/ground").settle();
    // The uid is kept as text, since the draw that follows renews the info it comes from.
    const std::string guard = the<AcheronData>().getNightRefreshInfo().guard.record["uid"].toText();
    stage.tap("btnRefresh").settle();
    EXPECT_EQ(the<AcheronData>().getNightRefreshInfo().guard.record["uid"], guard) << "another chest keeps the guard";
    stage.tap("goToNode").settle();
    agree(stage);
    // What counts is the guard in the request sent, not only the one shown in the popup.
    EXPECT_EQ(stage.lastSent(Req::StartEscort)["guard"], guard);
    EXPECT_FALSE(stage.isOpen<NightSelectAwardNode>());
    EXPECT_TRUE(stage.shows("btnHurry"));
    EXPECT_FALSE(stage.shows("btnSend"));

    // Taken after the caravan has left, so that the difference is the price of hurrying alone, 200
    // coin.
    const int64_t coin = stage.savedCount("coin");
    stage.tap("btnHurry").settle();
    stage.tap("rightBtnNode").settle();
    EXPECT_EQ(stage.savedCount("coin"), coin - 200);
    EXPECT_TRUE(stage.shows("btnSend"));
    stage.tap("btnRecords").settle();
}

TEST(NightStrike, SaysWhenADrawHasBroughtTheSameChest) {
    TestStage stage{lord()};
    prepare(stage);
    // Both draws get the same answer: whatever chest was there before, the second draw is sure to
    // repeat the first.
    stage.fail(Req::RefreshEscortChest,
               Fault::answer(R"({"rc": 0, "data": {"escort_chest_info": {"chest": "1002_box"}}})"), 2);
    stage.tap("btnRefresh").settle().tap("btnRefresh").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("CorwSameChest")));
}

TEST(NightStrike, RobsWithAnAccompliceThroughAllRounds) {
    TestStage stage{lord()};
    lookAtVictim(stage);
    const std::string chest = the<AcheronData>().getEscortInfo().chest;
    // Chest and count are noted before the battle, so the end can ask for exactly one more of that
    // very kind.
    const int64_t chests = stage.savedCount(chest);
    stage.tap("btnHelper").settle().tap("candidate1/ground").settle();
    stage.tap("goToNode").settle().wait(0.5).tap("fightBtn").settle();
    agree(stage);
    EXPECT_NE(stage.lastSent(Req::StrikeStart)["accomplice"], "");
    // The deck saved on the server must be the one the game holds, or the two would disagree about
    // who fought.
    EXPECT_EQ(stage.savedAccount().state<Campaign>().deck, the<DungeonData>().getNowDeck().toJson());

    while (!stage.isOpen<NightBattleWinNode>()) {
        // Waits for the next round or for the win, whichever comes first. Wiping out the enemies
        // ends a round, so the loop goes through all of them without knowing their number.
        stage.waitUntil([&] { return stage.isOpen<NightBattleWinNode>() || the<FightDirector>().getIsFightState(); });
        if (the<FightDirector>().getIsFightState()) DuelStage::wipeOut(SoldierGroupType::Enemy);
    }
    stage.wait(1.1).tap("btnSure").settle();
    EXPECT_EQ(stage.savedCount(chest), chests + 1);
    EXPECT_FALSE(stage.isOpen<NightGrabNode>());
    // One of four robberies is used up; text2 counts these, and text1 the escorts.
    EXPECT_EQ(stage.text("text2"), "3/4");
    stage.tap("btnRecords").settle();
    EXPECT_TRUE(stage.isOpen<NightFindMessageNode>());
}

TEST(NightStrike, SendsACaravanOnABadLine) {
    walkOnABadLine({.player = account().lv(60),
                    .steps = {{[](TestStage& stage) {
                                  // The step may run again with the layer still open from an
                                  // earlier try, and a second one must not be stacked on it.
                                  if (!stage.isOpen<AcheronLayer>()) stage.open<AcheronLayer>();
                                  stage.tap("AcherCell3/door");
                              }},
                              {[](TestStage& stage) { stage.tap("btnSend"); }},
                              {[](TestStage& stage) { stage.tap("btnHelper"); }},
                              {[](TestStage& stage) {
                                  // A guard is chosen only if the candidates have come up; the
                                  // caravan is sent either way.
                                  if (stage.shows("candidate1")) stage.tap("candidate1/ground").settle();
                                  stage.tap("goToNode").settle();
                                  agree(stage);
                              }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_TRUE(stage.shows("btnHurry"));
                        EXPECT_EQ(stage.text("text1"), "3/4");
                    }});
}

TEST(NightStrike, ShowsOnABadLineWhatHasComeHome) {
    walkOnABadLine({.player = lord().with([](Account& player) {
                        player.state<NightStrike>().arrived = {{"1003_box", 4}};
                    }),
                    .steps = {{[](TestStage& stage) {
                                  if (!stage.isOpen<AcheronLayer>()) stage.open<AcheronLayer>();
                                  stage.tap("AcherCell3/door");
                              }},
                              {[](TestStage& stage) { stage.tap("btnRecords"); }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_TRUE(AwardShowInstance::LISTNOTDO());
                        EXPECT_TRUE(stage.isOpen<NightFindMessageNode>());
                    }});
}

TEST(NightStrike, OnlyOneOfTwoRedrawsShowsTheCaravans) {
    TestStage stage{lord()};
    goToRoad(stage);
    // Counted before the own caravan leaves, so the road must afterwards show exactly one more: 6
    // become 7. Were the caravans drawn by both redraws, there would be far more.
    const size_t shown = stage.all<NightACrowNode>().size();
    EXPECT_GE(shown, 6u);
    stage.tap("btnSend").settle().tap("goToNode").settle();
    agree(stage);
    EXPECT_EQ(stage.all<NightACrowNode>().size(), shown + 1);
}

TEST(NightStrike, HasItsTriesBackAtMidnightOnTheOpenRoad) {
    // Four escorts already made today use up all the tries, hence 0/4 at first.
    TestStage stage{lord().with([](Account& player) { player.today["night_escorts"] = 4; })};
    goToRoad(stage);
    EXPECT_EQ(stage.text("text1"), "0/4");
    // The road stays open through all this, and the new count has to appear on it without going
    // back to the hub.
    stage.clock().played += double(Calendar::day);
    Scout(stage, Req::NewDayInfo);  // as the day's first touch does
    stage.wait(0.1).settle();
    EXPECT_EQ(stage.text("text1"), "4/4");
    stage.tap("btnSend").settle();
    EXPECT_TRUE(stage.isOpen<NightSelectAwardNode>());
}

// The day's first touch is the one that begins the battle.
TEST(NightStrike, ARobberyThatBeginsAtMidnightIsFoughtToItsEnd) {
    TestStage stage{lord()};
    // Counts the seconds to the start of the next day: 120 at two minutes to midnight.
    const auto untilMidnight = [&] {
        const int64_t now = the<ServerClock>().getTimeStamp();
        return double(Calendar::startOf(Calendar::dayOf(now) + 1) - now);
    };
    // Two minutes are left for reaching the question about the team, so the robbery is prepared on
    // the old day.
    stage.clock().played += untilMidnight() - 120;
    lookAtVictim(stage);
    stage.tap("goToNode").settle().wait(0.5).tap("fightBtn").settle();
    ASSERT_TRUE(stage.isOpen<TipNode>()) << "the team has room for more";
    // Worked out anew, since the steps above have taken time; the extra second puts the clock
    // beyond midnight.
    stage.clock().played += untilMidnight() + 1;
    // Unlike Scout it does not settle, so the new day's request is still under way when the battle
    // is begun. It lives until the test ends, long enough for its reply.
    struct Touch final : RequestTarget {
    } touch;
    touch.send(Req::NewDayInfo);
    stage.tap("rightBtnNode").settle();
    // At most 200 looks of half a second, so a battle that never ends fails the check below
    // instead of hanging.
    for (int looks = 0; looks < 200 && !stage.isOpen<NightBattleWinNode>(); ++looks) {
        // The director may not exist yet at this point, so it is asked for with theIfAny first.
        if (theIfAny<FightDirector>() && the<FightDirector>().getIsFightState())
            DuelStage::wipeOut(SoldierGroupType::Enemy);
        stage.wait(0.5);
    }
    ASSERT_TRUE(stage.isOpen<NightBattleWinNode>());
    stage.wait(1.1).tap("btnSure").settle();
    EXPECT_EQ(stage.text("text2"), "3/4") << "the new day's";
}

TEST(NightStrike, WhoseCaravanArrivedDuringABattleMaySendTheNext) {
    TestStage stage{lord()};
    // An end_stamp of 1 is long past, though the caravan is still listed under the player's own
    // uid.
    const Json own{{"name", "Tester"}, {"leader_id", "1_leader"}, {"end_stamp", 1}, {"chest_cnt", 5}};
    const Json road{{"opponents", {{user().uid_, own}}}, {"period", 40}, {"left_escort_cnt", 3}};
    stage.merge(Json{{"night_strike_info", road}}.dump(), Req::NightStrikeInfo);
    // Opened directly and not through goToRoad, whose request would replace the info merged above.
    openNightStrike(stage.scene(), {});
    stage.settle();
    EXPECT_FALSE(stage.shows("btnHurry"));
    EXPECT_TRUE(stage.shows("btnSend"));
}

// He has four tries a day, wears next to nothing, and takes the strongest accomplice that he is offered.
TEST(NightStrike, WhoHasJustReachedItsLevelCanRobAtLeastThree) {
    const auto army = [](Account& player, const Content& content) {
        FieldArmy::raise(player, content, {"13_card", "2_card", "20_card", "21_card"}, 50);
    };
    TestStage stage{account().room("10_2").lv(50).with(army)};
    goToRoad(stage);
    std::vector<std::pair<int64_t, std::string>> byPower;
    for (const NightACrowNode* caravan : others(stage)) {
        // Caravans that the rules protect would only waste one of the four tries.
        if (NightStrikeRules::isSafe(caravan->caravan().chest_cnt)) continue;
        Scout(stage, Req::EscortInfo, {{"target", caravan->caravan().uid}});
        const EscortDetails& target = the<AcheronData>().getEscortInfo();
        // Strength of owner and guard together comes first in the pair, so sorting puts the
        // weakest first: 3000 + 500 goes after 3200 + 0. The uid finds the caravan again later.
        byPower.push_back(
            {target.target_info.record["total_strength"].toInt() + target.guard_info.record["total_strength"].toInt(),
             caravan->caravan().uid});
    }
    std::ranges::sort(byPower);
    int won = 0;
    // No more than four, the tries of one day.
    for (size_t i = 0; i < std::min<size_t>(byPower.size(), 4); ++i) {
        // Fetched anew in each round, because a battle lies between and the old nodes may be gone;
        // the uid still identifies the caravan.
        const auto caravans = others(stage);
        (*std::ranges::find(caravans, byPower[i].second, [](auto* one) { return one->caravan().uid; }))->press();
        stage.settle();
        Scout(stage, Req::GetEscortCandidates);
        // The strongest candidate is put straight into the shared data instead of being tapped, so
        // the candidates must have been asked for just before.
        the<AcheronData>().setEscortGrab(
            std::ranges::max(the<AcheronData>().getEscortCandidatesInfo(), {},
                             [](const StrikePlayer& helper) { return helper.record["total_strength"].toInt(); }));
        stage.tap("goToNode").settle().wait(0.5);
        // The heroes are tapped into the team only for the first battle; later ones go with the
        // team as it then stands.
        for (const char* hero : {"list_13_card", "list_2_card", "list_20_card", "list_21_card"})
            if (i == 0) stage.tap(hero).wait(0.3);
        stage.tap("fightBtn").settle();
        agree(stage);
        stage.waitUntil([&] { return stage.isOpen<FightLayer>() && the<FightDirector>().getIsFightState(); });
        // The button is tapped only while the light is off, as the setting may still be on from
        // the battle before.
        if (!stage.shows("autoLight")) stage.tap("autoBtn");
        const auto isOver = [&] { return stage.isOpen<NightBattleWinNode>() || stage.isOpen<StrengthenWay>(); };
        // Four quarter frames make one second, and 600 such seconds are the most a battle may
        // take. Nobody is wiped out here: the army has to win by itself.
        for (int seconds = 0; seconds < 600 && !isOver(); ++seconds)
            stage.frame(0.25).frame(0.25).frame(0.25).frame(0.25);
        // Adds 1 for a win and 0 otherwise. A defeat shows another screen, which is closed by
        // another button.
        won += stage.isOpen<NightBattleWinNode>();
        stage.wait(1.1).tap(stage.isOpen<NightBattleWinNode>() ? "btnSure" : "closeBtn").settle();
    }
    EXPECT_GE(won, 3);
}
