/*
 * Checks the camera draw, where markers reported by the host device turn into prize draws.
 * openPage brings up the event's page, btnStart hands over to the host, and the test then plays
 * the host's part by calling the registered callbacks with the arrays seen builds. Draws are
 * counted in the requests, the prize list and the number left on the page.
 */
#include <gmock/gmock.h>

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Language/Language.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Events/During.h"
#include "app/scenes/UI/MainCity/Activity/ActivityLayer.h"
#include "app/scenes/UI/MainCity/Activity/Camera/ARArmature.h"
#include "app/scenes/UI/MainCity/Activity/Camera/ARIScene.h"
#include "server/GameServer.h"

using Language::getLanText;

namespace {

void openPage(TestStage& stage) {
    askDuring(stage, "ar_gacha", Req::ActiveGetActiveInfo);
    stage.open<ActivityLayer>("ar_gacha");
    stage.wait(0.3);
}

// Only the last element, the marker, varies between reports; an empty string there means that no
// marker is in view.
Json seen(const char* marker) {
    return Json::array({90, -1, 1, 100, 50, 0.5, marker});
}

}  // namespace

SCREENS(CameraDraw) {
    const auto look = [](TestStage& stage) {
        askDuring(stage, "ar_gacha", Req::ARGachaInfo);
        the<Director>().push<ARIScene>();
        stage.wait(0.7);
    };
    return {{.name = "CameraDraw", .reach = openPage, .wayOut = "closeNode"},
            {.name = "CameraHint", .reach = look, .wayOut = "btnBack"},
            {.name = "Camera",
             .reach =
                 [look](TestStage& stage) {
                     look(stage), stage.tap(Point{600, 300}).wait(2.5);
                 },
             .wayOut = "btnBack"}};
}

TEST(CameraDraw, EachMarkerFoundIsADrawAndAllPrizesShowOnTheWayBack) {
    TestStage stage{account().lv(60)};
    openPage(stage);
    EXPECT_EQ(stage.text("left"), getLanText("ActivityTip4", 3));
    // Has to be set before btnStart, whose tap is expected to reach the host through AriBridge.
    stage.host().target = TargetSystem::android;
    stage.tap("btnStart").settle();
    EXPECT_THAT(stage.host().argumentsOf("AriBridge.setID"), testing::SizeIs(1));
    stage.takeSent();

    const auto report = [&](const Json& marker) {
        stage.host().callBack("ARScene.setARResultCallFunc", "callback", marker);
        stage.wait(0.2).settle();
    };
    report(seen("77"));  // none of theirs
    EXPECT_TRUE(stage.all<ARArmature>().empty());
    report(seen("2"));
    report(seen("5"));  // moves the same box
    EXPECT_EQ(stage.all<ARArmature>().size(), 1u);
    report(seen(""));
    EXPECT_TRUE(stage.all<ARArmature>().empty());
    // After the empty report took the box away, the same marker counts as a new find. Of the five
    // reports only "2" and this one draw, hence two requests and two prizes.
    report(seen("5"));
    EXPECT_TRUE(stage.lastSent(Req::ARGacha)["choice"].isNumber());
    EXPECT_EQ(stage.takeSent().size(), 2u);
    EXPECT_EQ(the<ActivityData>().gachaDataArr.size(), 2u);

    stage.tap(Point{600, 300}).wait(0.2).tap("btnBack").settle();
    stage.host().callBack("ARScene.setEndCallFunc", "callback");
    stage.wait(0.5);
    // Two of the three draws are used up, 3 - 2 = 1.
    EXPECT_EQ(stage.text("left"), getLanText("ActivityTip4", 1));
    EXPECT_TRUE(AwardShowInstance::LISTNOTDO());
}
