// The tutorial from an empty device to free play, and the guides that follow, walked by one who taps what he is shown.

#include <gmock/gmock.h>

#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Dict/ConfigFunc.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/Opening/Opening.h"
#include "app/scenes/UI/MainCity/Pack/PackLayer.h"
#include "app/scenes/UI/SLG/SLGFirstEnter.h"
#include "engine/base/Format.h"
#include "server/Call.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Army.h"
#include "server/families/heroes/StarSigns.h"

using namespace NewbieDialog;

namespace {

// Both halves are needed: an open guide may still be running when the tutorial itself is over, and
// the walks below must follow it to its end.
bool isFree() {
    return !inTutorial() && getOpenStep() == noGuide;
}

// Checks the account as the stage has saved it, not what the client holds in memory.
void expectGraduated(TestStage& stage) {
    const Account saved = stage.savedAccount();
    EXPECT_FALSE(saved.property.newbie);
    EXPECT_EQ(saved.property.newbie_step, Property::pastTheTutorial);
    EXPECT_EQ(saved.property.next_guide_step, 10) << "skills are the next to open";
    EXPECT_EQ(saved.state<Army>().heroes.size(), 2u);
    EXPECT_EQ(saved.state<Army>().heroes.at("21_card").stage, 2);
}

// Calls at the start of each step.
void walkStepByStep(TestStage& stage, const std::function<void()>& atStep) {
    Pupil pupil{stage};
    while (inTutorial()) {
        atStep();
        // The step is copied when the lambda is made, so each round ends at the first change from
        // the step at which `atStep` ran.
        pupil.followUntil([step = getServerStep()] { return getServerStep() != step; });
    }
    // The loop ends with the tutorial, but the open guide that comes after it must also be
    // finished before the account is checked.
    pupil.followUntil(isFree);
    expectGraduated(stage);
}

// Arms the fault for every request in the table at the start of each step. What the last step left
// unused is dropped first, so each step meets exactly `times` faults per request. The opening is
// played before any fault is set.
void walkWithEachRequestSpoiltOnce(const Fault& fault, int times) {
    NewcomerStage stage;
    playOpening(stage);
    walkStepByStep(stage, [&] {
        stage.server().forgetFaults();
        for (size_t request = 0; request < std::size(Requests::table); ++request)
            stage.fail(Request(request), fault, times);
    });
}

}  // namespace

TEST(TutorialRoad, LeadsFromAnEmptyDeviceToFreePlay) {
    NewcomerStage stage;
    playOpening(stage, FirstBattle::watched);
    Pupil pupil{stage};
    std::string pointedAt;
    // The pupil also presses ways back by himself when idle, which could hide a missing hint.
    // Inside the tutorial such a tap counts as right only if the button carries a guiding hand.
    pupil.beforeTap = [&](const std::string& what) {
        if (inTutorial() && (what == "closeBtnNode" || what == "btnBack" || what == "backBtnNode"))
            EXPECT_TRUE(stage.shows(what + "/guideHand")) << "the way back at step " << getServerStep();
        if (what != "pointer") return;
        // Tutorial taps are logged as "1.2 ", step and sub-step; those of open guides as "2_2_2.1
        // ", with the guide's own name first.
        pointedAt += inTutorial() ? formatText("%d.%d ", getServerStep(), getMyStep())
                                  : formatText("%s.%d ", getOpenStep(), getMyOpenStep());
    };
    // The whole road is walked in one call, hence a limit above the default 400 seconds.
    pupil.followUntil(isFree, 900);
    // A sub-step that comes again is a lesson in its battle.
    EXPECT_EQ(pointedAt,
              "1.2 1.3 1.4 1.4 2.2 2.3 2.4 2.5 3.1 3.5 3.6 3.6 3.6 4.2 4.3 4.4 4.5 5.4 5.4 6.4 7.2 7.3 7.4 7.5 8.4 "
              "9.2 9.3 9.4 9.5 10.4 10.5 10.5 11.1 11.2 11.3 11.4 12.1 14.1 14.2 14.3 14.4 14.5 15.4 "
              "16.2 16.3 16.4 16.5 16.6 16.7 16.8 2_2_2.1 2_2_2.2 2_2_2.3 ");
    expectGraduated(stage);

    // The god that he was sent has what the temple's guide asks for.
    pointedAt.clear();
    stage.settle();
    the<Director>().popToRoot();
    stage.wait(1).tap("templeBtn").settle().wait(0.3).tap("1_god/touch");
    // Were no guide open by now, this would return at once and the empty log would fail the next
    // check.
    pupil.followUntil(isFree);
    EXPECT_EQ(pointedAt, "4_2_2.1 4_2_2.2 4_2_2.3 4_2_2.4 4_2_2.5 ");
    EXPECT_EQ(stage.settle().wait(3).text("newNode/templeHeadLv"), "2");
    EXPECT_TRUE(stage.shows("newNode/templeHeadStar2"));
}

// He has won the next room before the lesson, and so is told to go to the temple while he looks at his heroes.
TEST(TutorialRoad, ShowsTheWayBackFromALessonToAnyLaterStep) {
    CityStage stage{account().inTutorial(15)};
    stage.tap("heroBtn");
    stage.settle();
    // The step moves on from 15 to 16 by data alone, while the list of heroes is still open and
    // without any tap by the player.
    stage.merge(R"({"property": {"newbie": true, "newbie_step": 16}})");
    removeNewbieTouch();
    stage.wait(2);
    EXPECT_TRUE(stage.shows("guideHand"));
    stage.tap("closeBtnNode").wait(3);
    EXPECT_TRUE(stage.shows("guidePointer"));
}

// He looks for what a hero needs, is led to 1-6, and wins. Behind the map his heroes are still open, whether or not the
// list has said how to close them.
TEST(TutorialRoad, ClosesWhatAJumpHasLeftOpenInTheCity) {
    for (const bool isToldHow : {true, false}) {
        CityStage stage{account().room("1_6").inTutorial(10).with([](Account& player) {
            for (auto& [cid, hero] : player.state<Army>().heroes) hero.lv = 60;
        })};
        // Opens the screens one on top of the other, down to the cost that the hero lacks, so that
        // the jump leaves them all behind it.
        for (const char* name : {"heroBtn", "21_card", "btnStage", "costNode/cost4"})
            stage.tap(name).settle().wait(0.5);
        // The second round empties the function that clears the city, so the jump has to cope
        // without one.
        if (!isToldHow) ComFunc::setClearCityFunc({});
        the<JumpFunc>().jumpToDungeon("1_6");
        int pointedAtHeroes = 0;
        Pupil pupil{stage};
        // Counts taps of any kind made at 14.2, not just those on a pointer. Exactly one is
        // expected: a second would mean that he was stuck there.
        pupil.beforeTap = [&](const std::string&) { pointedAtHeroes += getServerStep() == 14 && getMyStep() == 2; };
        pupil.followUntil([] { return getServerStep() == 15; });
        EXPECT_EQ(pointedAtHeroes, 1);
    }
}

// The server refuses the lesson again and again. In the end he is only shown its door, and may take any other.
TEST(TutorialRoad, LetsHimGoFromAStepThatHasBegunAnewInVain) {
    CityStage stage{account().given("21_card").room("1_5").inTutorial(7)};
    // A hundred refusals are meant to outlast the attempts made here, so the lesson cannot succeed
    // until the faults are forgotten below.
    stage.fail(Req::CardEatItem, Fault::refuse(ReturnCode::toast), 100);
    // Both conditions must hold together: he is free to go elsewhere, and the hand still shows
    // where the lesson waits.
    Pupil{stage}.followUntil([&] { return letsHimGo() && stage.shows("heroBtn/guideHand"); });
    stage.tap("packBtn").settle().wait(1);
    EXPECT_TRUE(stage.isOpen<PackLayer>());

    stage.server().forgetFaults();
    stage.tap("btnClose").settle().wait(1).tap("heroBtn");
    // With the server willing again, the same lesson must still be there to finish; only then does
    // step 8 come and the hand go.
    Pupil{stage}.followUntil([] { return getServerStep() == 8; });
    EXPECT_FALSE(stage.settle().wait(3).shows("heroBtn/guideHand"));
}

// Each round builds a new stage over the same folder, walks one step and tears the stage down, so
// only what was written to the device or kept in the saved state carries over.
TEST(TutorialRoad, GoesOnAfterARestartAtEveryStep) {
    TempFolder device;
    double now = HandClock().now();
    for (bool done = false; !done;) {
        NewcomerStage stage{{.stage = {.writable = device.path()}}};
        // The clock starts where the last round stopped, so game time never runs backwards between
        // restarts.
        stage.clock().start = now;
        playOpening(stage);
        Pupil{stage}.followUntil([step = getServerStep()] { return getServerStep() != step; });
        now = stage.clock().now();
        if ((done = !inTutorial())) expectGraduated(stage);
    }
}

TEST(TutorialRoad, GoesOnWhenEachRequestIsRefusedOnce) {
    walkWithEachRequestSpoiltOnce(Fault::refuse(11), 1);
}

// Differs from the refusal above in that three replies in a row are lost for each request. The
// pupil looks for "netConfirm" and "netClose" before anything else, so a network question is
// answered ahead of the lesson.
TEST(TutorialRoad, GoesOnWhenEachReplyIsLostUntilThePlayerAsksAgain) {
    walkWithEachRequestSpoiltOnce(Fault::lostReply(), 3);
}

TEST(TutorialRoad, GoesOnWhenEachBattleIsLostOnce) {
    NewcomerStage stage;
    playOpening(stage);
    const Json monsters = the<ConfigFunc>().getConfig("dungeonmonsterconfig");
    std::vector<Json::Member> giants = monsters.members();
    // Every monster keeps its other values and gets health and attack meant to be too much for a
    // newcomer; the original table stays untouched for restoring.
    for (Json::Member& giant : giants) giant.value = giant.value.with({{"hp", 1e6}, {"attack", 1e3}, {"power", 1e3}});
    walkStepByStep(stage, [&] {
        // Only at these steps is a defeat staged; at the others the walk goes on as usual.
        if (std::ranges::count(std::array{1, 3, 5, 6, 8, 10, 15}, getServerStep()) == 0) return;
        stage.setTable("dungeonmonsterconfig", Json::object(giants).dump());
        Pupil{stage}.followUntil([&] { return stage.isOpen<StrengthenWay>(); });
        // The normal monsters must be back before the outer pupil goes on, or he would meet the
        // giants again and the step could not end.
        stage.setTable("dungeonmonsterconfig", monsters.dump());
    });
}

TEST(OpenGuides, EachLeadsFromItsFirstWinToItsLastStep) {
    // Each pair is a room and the number of pointers its guide must show.
    const std::pair<std::string, int> guides[]{{"2_5", 5}, {"2_6", 3}, {"2_9", 4}, {"2_10", 4}, {"3_1", 1},
                                               {"3_7", 4}, {"3_8", 4}, {"3_9", 4}, {"4_2", 4},  {"4_4", 5},
                                               {"4_9", 4}, {"5_4", 6}, {"6_9", 4}, {"8_2", 2},  {"10_1", 3}};
    for (const auto& [room, pointers] : guides) {
        SCOPED_TRACE(room);
        // The last three rooms need a stronger account: level 50 instead of 39, heroes at 100
        // instead of 60, and a higher feature level.
        const bool isLate = room == "6_9" || room == "8_2" || room == "10_1";
        const auto army = [isLate](Account& player) {
            player.deed("campaign_win", 10);
            for (auto& [cid, hero] : player.state<Army>().heroes) {
                hero.lv = isLate ? 100 : 60;
                if (isLate) hero.stage = hero.star = 10;
            }
            player.state<Campaign>().deck = {{"pos_6", "21_card"}, {"pos_5", "20_card"}, {"pos_4", "leader"}};
        };
        CityStage stage{account().room(room).lv(isLate ? 50 : 39).with(army),
                        {.settings = {.featureLevel = isLate ? 2 : 1}}};
        Pupil pupil{stage};
        // The listener is set only after this, so pointers are counted from the moment the guide
        // has opened.
        pupil.followUntil([] { return getOpenStep() != noGuide; });
        int pointed = 0;
        pupil.beforeTap = [&](const std::string& what) {
            // Checks order as well as number: the first pointer must be sub-step 1, the next 2,
            // and a repeated or skipped one fails.
            if (what == "pointer") EXPECT_EQ(getMyOpenStep(), ++pointed);
        };
        pupil.followUntil(isFree);
        EXPECT_EQ(pointed, pointers);
        if (room == "8_2") stage.waitUntil([&] { return stage.isOpen<SLGFirstEnter>(); });
        if (room == "4_4") EXPECT_EQ(stage.savedAccount().state<StarSigns>().faces["1_sroom"].size(), 1u);
    }
}

TEST(OpenGuides, OfficesAreShownOnceAtTheListOfHeroes) {
    CityStage stage{account().room("8_3").lv(50)};
    Pupil pupil{stage};
    int pointed = 0;
    pupil.beforeTap = [&](const std::string& what) { pointed += what == "pointer"; };
    // This guide is opened by entering the list, not by a win, so the second visit below is the
    // one that could wrongly start it again.
    stage.tap("heroBtn").settle();
    EXPECT_EQ(getOpenStep(), "8_2_2");
    pupil.followUntil(isFree);
    EXPECT_EQ(pointed, 3);
    the<Director>().popToRoot();
    stage.settle().tap("closeBtnNode").settle().tap("heroBtn").settle();
    EXPECT_EQ(getOpenStep(), noGuide);
}
