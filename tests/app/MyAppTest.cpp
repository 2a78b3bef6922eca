/*
 * Checks the app object itself: where it takes its edition and device id from, which folders it
 * reads files from, when errors reach the screen, and what a restart keeps or resets. Most tests
 * build a stage and call the app directly, playing a frame wherever a scene change has to take
 * effect. Tests with a table of cases that differ in their start settings build a new stage for
 * each case.
 */
#include <gmock/gmock.h>

#include "CommDef.h"
#include "app/TestStage.h"
#include "app/scenes/UI/Login/LogonScene.h"
#include "engine/base/Settings.h"

using testing::HasSubstr;

namespace {

bool atStartScene(Stage& stage) {
    // A restart must replace the whole stack of scenes, so a logon scene on top of others does not
    // count.
    return dynamic_cast<LogonScene*>(&stage.scene()) && the<Director>().sceneCount() == 1;
}

}  // namespace

TEST(MyApp, TheEditionComesFromAndroidsHostElseTheDeviceElseTheSettings) {
    struct Case {
        TargetSystem system;
        std::string stored;
        Json hostsAnswer;
        std::string edition;
    };
    // The host's answer counts on Android alone. Without it Android falls back to the default and
    // passes over the stored `ios_en`, which the iPhone does use.
    const Case cases[]{
        {TargetSystem::desktop, "", {}, "plain"},
        {TargetSystem::iPhone, "ios_en", "ignored", "ios_en"},
        {TargetSystem::android, "ios_en", "android_hk", "android_hk"},
        {TargetSystem::android, "ios_en", {}, "plain"},
    };
    for (const Case& c : cases) {
        // Runs before the app is made, because the app settles its edition while it starts.
        const auto prepareDevice = [&] {
            auto& host = static_cast<RecordingHost&>(the<HostBridge>());
            host.target = c.system;
            host.answers["GetMYPlatform"] = c.hostsAnswer;
            the<Settings>().set("MYPlatform", c.stored);
        };
        TestStage stage({.settings = {.defaultEdition = "plain"}, .beforeApp = prepareDevice});
        EXPECT_EQ(the<MyApp>().MYPlatform, c.edition);
        EXPECT_EQ(the<MyApp>().pTag, c.system);
        EXPECT_EQ(the<MyApp>().ClientType, "ovix");
    }
}

TEST(MyApp, UpdatesHideShippedFilesAndSplitPackagesOnlyAddToThem) {
    TempFolder device;
    device.write("dunMar/res/IMGUI/Common/anniu1.png", "update");
    device.write("dunMarBC/res/IMGUI/Common/anniu2.png", "split");
    device.write("dunMarBC/res/extra.png", "split");
    TestStage stage({.stage = {.writable = device.path()}});
    EXPECT_EQ(the<Files>().read("IMGUI/Common/anniu1.png"), "update");
    // The split package brings a file of a shipped name, and the shipped one must win; `extra.png`
    // has no rival and is found.
    EXPECT_NE(the<Files>().read("IMGUI/Common/anniu2.png"), "split");
    EXPECT_EQ(the<Files>().read("extra.png"), "split");
}

TEST(MyApp, AnErrorIsLoggedAndShownOnlyOnTheTestServerOrWhenTracing) {
    const std::pair<AppSettings, bool> cases[]{
        {{}, false},
        {{.infoUrl = "http://live/", .testInfoUrl = "http://test/"}, false},
        {{.infoUrl = "http://test/", .testInfoUrl = "http://test/"}, true},
        {{.BTrace = true}, true},
    };
    for (const auto& [settings, shown] : cases) {
        TestStage stage({.settings = settings});
        // Thrown from a timer, so that the error passes through the frame as one from game code
        // would.
        stage.scene().after(0, [] { throw std::runtime_error("out of rice"); });
        stage.frame();
        EXPECT_EQ(stage.takeErrors().size(), 1u);
        EXPECT_THAT(stage.log(), HasSubstr("out of rice"));
        EXPECT_EQ(stage.shows("rulesBox"), shown);
    }
}

TEST(MyApp, EachRestartRoadSetsItsLogonModeAndOnlyReLoginKeepsTheOpenId) {
    // `reLogin` differs from `reLogon(LogonMode::atOnce)` only in the stored `openId`: both log on
    // at once, but the latter clears it.
    const std::tuple<std::function<void(MyApp&)>, LogonMode, std::string> roads[]{
        {[](MyApp& app) { app.reLogon(); }, LogonMode::waitForButton, ""},
        {[](MyApp& app) { app.reLogin(); }, LogonMode::atOnce, "guest7"},
        {[](MyApp& app) { app.reLogon(LogonMode::atOnce); }, LogonMode::atOnce, ""},
        {[](MyApp& app) {
             EXPECT_TRUE(app.updateRes({{"package_verison", 2}}));
         },
         LogonMode::atOnce, ""},
    };
    TestStage stage;
    MyApp& app = the<MyApp>();
    app.IDFA = "device";
    app.LOGICURL = "http://area/";
    for (const auto& [road, mode, openId] : roads) {
        // Each road starts from the same state, so that none profits from what the road before it
        // has set.
        app.Game_FirstLogon = LogonMode::launch;
        the<Settings>().set("openId", "guest7");
        the<Settings>().set(SERVERUPDATAINFO, R"({"package_url": "http://stale/"})");
        road(app);
        EXPECT_TRUE(atStartScene(stage.frame()));
        EXPECT_EQ(app.Game_FirstLogon, mode);
        EXPECT_EQ(the<Settings>().getText("openId"), openId);
    }
    // Checked after the last road, so these two fields have come through all four restarts.
    EXPECT_EQ(app.IDFA + app.LOGICURL, "devicehttp://area/");
}

TEST(MyApp, ADesktopHasALastingIdUnlessItHasPlayedWithoutOne) {
    TestStage stage;
    MyApp& app = the<MyApp>();
    // Empties the field and runs the app again on the same settings, so an id can come back only
    // from what was stored.
    const auto idAtNextStart = [&] {
        app.IDFA.clear();
        app.run();
        stage.frame();
        return app.IDFA;
    };
    const std::string id = idAtNextStart();
    EXPECT_EQ(id.size(), 32u);
    the<Settings>().set(SAVED_OPEN_ID, "somebody");
    EXPECT_EQ(idAtNextStart(), id);
    // With `SAVED_OPEN_ID` still set and no `deviceId`, the app must not make up a new id.
    the<Settings>().remove("deviceId");
    EXPECT_EQ(idAtNextStart(), "") << "its character is known to the server by no id";
}

TEST(MyApp, AnUpdateBlockWithoutAVersionIsOnlyStored) {
    TestStage stage;
    const Weak<Scene> before = stage.scene();
    // The key that counts is spelled `package_verison`, as in the test of the restart roads. This
    // spelling is stored like any other field but starts no update.
    EXPECT_FALSE(the<MyApp>().updateRes({{"package_version", 2}}));
    EXPECT_EQ(the<Settings>().getText(SERVERUPDATAINFO), R"({"package_version":2})");
    EXPECT_FALSE(the<MyApp>().updateRes());
    EXPECT_EQ(the<Settings>().getText(SERVERUPDATAINFO), "{}");
    stage.frame();
    // The weak pointer still holds, so the frame has brought no new scene.
    EXPECT_TRUE(before);
}

TEST(MyApp, TheContentLiesInTheMiddleOfAWindowOfAnyShape) {
    // The numbers fit a design of 667 by 375 scaled to the window's width: 1024 by 768 is then
    // 500.25 units high, 125.25 more than 375, and 1200 by 600 is 333.5 high, 41.5 less.
    for (const auto& [window, offset] : {std::pair{designSize, 0.f}, {{1024, 768}, 125.25f}, {{1200, 600}, -41.5f}}) {
        TestStage stage({.stage = {.window = window}});
        EXPECT_FLOAT_EQ(SCALEOFFSET(), offset);
    }
}
