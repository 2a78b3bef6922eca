// The tutorial from an empty device to free play, and the guides that follow, walked by one who taps what he is shown.

#include <gmock/gmock.h>

#include "app/Data/Dict/ConfigFunc.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/Opening/Opening.h"
#include "engine/base/Format.h"
#include "server/Call.h"
#include "server/families/Army.h"
#include "server/families/Campaign.h"

using namespace NewbieDialog;

namespace {

bool isFree() {
    return !inTutorial() && getOpenStep() == noGuide;
}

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
        pupil.followUntil([step = getServerStep()] { return getServerStep() != step; });
    }
    pupil.followUntil(isFree);
    expectGraduated(stage);
}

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
    playOpening(stage);
    Pupil pupil{stage};
    std::string pointedAt;
    int taps = 0;
    pupil.beforeTap = [&](const std::string& what) {
        const std::string place = inTutorial() ? formatText("%d.%d", getServerStep(), getMyStep())
                                               : formatText("%s.%d", getOpenStep(), getMyOpenStep());
        printf("%s-%s@%.0f ", place.c_str(), what.c_str(), double(stage.clock().played));
        if (getenv("SHOTS_DIR") && what != "story") stage.shot(formatText("tutorial-%03d-%s-%s", ++taps, place, what));
        if (what != "pointer") return;
        pointedAt += place + " ";
    };
    pupil.followUntil(isFree, 900);
    EXPECT_EQ(pointedAt, "");
    expectGraduated(stage);
}

TEST(TutorialRoad, GoesOnAfterARestartAtEveryStep) {
    TempFolder device;
    double now = HandClock().now();
    for (bool done = false; !done;) {
        NewcomerStage stage{{.stage = {.writable = device.path()}}};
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

TEST(TutorialRoad, GoesOnWhenEachReplyIsLostUntilThePlayerAsksAgain) {
    walkWithEachRequestSpoiltOnce(Fault::lostReply(), 3);
}

TEST(TutorialRoad, GoesOnWhenEachBattleIsLostOnce) {
    NewcomerStage stage;
    playOpening(stage);
    const Json monsters = the<ConfigFunc>().getConfig("dungeonmonsterconfig");
    std::vector<Json::Member> giants = monsters.members();
    for (Json::Member& giant : giants) giant.value = giant.value.with({{"hp", 1e6}, {"attack", 1e3}, {"power", 1e3}});
    walkStepByStep(stage, [&] {
        if (std::ranges::count(std::array{1, 3, 5, 6, 8, 10, 15}, getServerStep()) == 0) return;
        stage.setTable("dungeonmonsterconfig", Json::object(giants).dump());
        Pupil{stage}.followUntil([&] { return stage.isOpen<StrengthenWay>(); });
        stage.setTable("dungeonmonsterconfig", monsters.dump());
    });
}

TEST(OpenGuides, EachLeadsFromItsFirstWinToItsLastStep) {
    const std::pair<std::string, int> guides[]{{"2_5", 5}, {"2_6", 3}, {"2_9", 4}, {"2_10", 4},
                                               {"3_1", 1}, {"3_7", 6}, {"5_4", 6}};
    for (const auto& [room, pointers] : guides) {
        SCOPED_TRACE(room);
        CityStage stage{account().room(room).with([](Account& player) {
            for (auto& [cid, hero] : player.state<Army>().heroes) hero.lv = 60;
            player.state<Campaign>().deck = {{"pos_3", "21_card"}, {"pos_4", "20_card"}, {"pos_6", "leader"}};
        })};
        Pupil pupil{stage};
        pupil.followUntil([] { return getOpenStep() != noGuide; });
        int pointed = 0;
        pupil.beforeTap = [&](const std::string& what) {
            if (what == "pointer") EXPECT_EQ(getMyOpenStep(), ++pointed);
            if (getenv("SHOTS_DIR")) stage.shot(formatText("guide-%s-%d-%s", getOpenStep(), getMyOpenStep(), what));
        };
        pupil.followUntil(isFree);
        EXPECT_EQ(pointed, pointers);
    }
}
