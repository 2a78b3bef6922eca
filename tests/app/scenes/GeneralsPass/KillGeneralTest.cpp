#include <gmock/gmock.h>

#include "app/Data/Campaign/KillGeneralData.h"
#include "app/Language/Language.h"
#include "app/Network/RequestTarget.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Fight/DuelStage.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"
#include "app/scenes/UI/Arena/PlayerCards.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralBoxes.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralChooseLayer.h"
#include "server/families/battles/GeneralsPass.h"

using namespace testing;
using Language::getLanText;

namespace {

TestAccount lord() {
    return account().full().lv(60).coin(5000);
}

// On the pass, with so many barriers behind him.
TestAccount behind(int beaten, int opened) {
    return lord().with([=](Account& account) {
        PassCourse& course = account.state<PassCourse>();
        course.beaten = beaten;
        course.opened = opened;
    });
}

class Scout final : public RequestTarget {
public:
    Scout(TestStage& stage, Request request, const Json& data = {}) {
        send(request, data);
        stage.settle();
    }

private:
    void cbRequest(Request, const Json&) override {}
};

void goToPass(TestStage& stage) {
    Scout(stage, Req::DungeonKillGeneralInfo);
    the<Director>().push(FromCity::killGeneral());
    stage.settle();
}

}  // namespace

SCREENS(KillGeneral) {
    return {
        {.name = "PassStart", .reach = goToPass, .wayOut = "btnBack", .player = behind(0, 0)},
        {.name = "PassMiddle", .reach = goToPass, .wayOut = "btnBack", .player = behind(8, 7)},
        {.name = "PassEnd", .reach = goToPass, .wayOut = "btnBack", .player = behind(15, 15)},
        {.name = "PassGeneral",
         .reach =
             [](TestStage& stage) {
                 Scout(stage, Req::DungeonKillGeneralInfo);
                 open<KillGeneralInfo>(stage.scene(), the<KillGeneralData>().getEnemyInfo(), Callback<>([] {}),
                                       KillGeneralInfo::Form::genernal);
             },
         .player = lord().with([](Account& account) {
             account.state<PassCourse>().theirs = {{"1_leader", 0}, {"2_leader", 0}};
         })},
        {.name = "PassTeam",
         .reach =
             [](TestStage& stage) {
                 Scout(stage, Req::DungeonKillGeneralInfo);
                 open<KillGeneralChooseLayer>(stage.scene(), 1);
             },
         .wayOut = "backBtn",
         .player = lord().with([](Account& account) {
             account.state<PassCourse>().own = {{"13_card", 0.35}, {"2_card", 0}};
         })},
        {.name = "PassBox",
         .reach =
             [](TestStage& stage) {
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
                 Scout(stage, Req::DungeonClearKillGeneral);
                 open<KillGeneralClear>(stage.scene(), the<KillGeneralData>().getAwardShow()[0]);
             },
         .player = lord()},
    };
}

namespace {

// Chooses the first heroes of the list, and fights until one side is gone.
void fight(TestStage& stage, SoldierGroupType loser) {
    stage.tap("btnFIght").settle().tap("list_13_card").tap("list_1_card").settle().tap("fightBtn").settle();
    stage.waitUntil([] { return theIfAny<FightDirector>() && the<FightDirector>().getIsFightState(); });
    DuelStage::wipeOut(loser);
}

}  // namespace

TEST(KillGeneral, IsFoughtFromBarrierToBox) {
    TestStage stage{lord()};
    goToPass(stage);
    stage.tap("barrier2").settle();
    EXPECT_TRUE(stage.toasted(getLanText("KillGTip6")));
    stage.tap("barrier1").settle();
    fight(stage, SoldierGroupType::Enemy);
    stage.waitUntil([&] { return stage.isOpen<DataRecordShow>(); });
    EXPECT_EQ(stage.lastSent(Req::DungeonKillGeneralEnd)["enemy_deck"], Json::object());
    stage.tap(Point{20, 20}).settle();
    EXPECT_FALSE(stage.isOpen<KillGeneralChooseLayer>());

    stage.tap("barrier2").settle();
    EXPECT_TRUE(stage.toasted(getLanText("KillGTip7")));
    const int64_t tokens = stage.savedCount("generalToken"), coin = stage.savedCount("coin");
    stage.tap("box1").wait(1.5).settle();
    EXPECT_TRUE(stage.isOpen<KillGeneralBox>());
    EXPECT_GT(stage.savedCount("generalToken"), tokens);
    stage.tap("btnGet").settle().tap("btnOpen").wait(1).settle();
    EXPECT_EQ(stage.savedCount("coin"), coin - 10);
    EXPECT_FALSE(stage.shows("btnOpen")) << "it opens once";
    stage.tap("btnLeave").settle().tap("barrier2").settle();
    EXPECT_TRUE(stage.isOpen<KillGeneralInfo>());
}
