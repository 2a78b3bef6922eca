/*
 * Checks how the road from launch to the main scene differs between editions and target systems.
 * Each test names an edition, launches the game on a recording host, and plays the native side by
 * hand through prepared answers and callbacks. What the game asked of host and server is then
 * compared with what that edition should send. Several tests launch more than once on one stage,
 * so that state kept between launches shows.
 */
#include <gmock/gmock.h>

#include "app/Host/Host.h"
#include "app/scenes/Login/LoginStage.h"
#include "engine/base/Settings.h"
#include "engine/device/Window.h"
#include "engine/draw/Sprite.h"

using namespace testing;

namespace {

LoginStage::Options edition(std::string id, TargetSystem system = TargetSystem::desktop) {
    // The target is set before the app exists, as the launch already depends on it. The lambda
    // holds its own copy, since it runs after this function has returned.
    return {.settings = {.defaultEdition = std::move(id)},
            .beforeApp = [system] { static_cast<RecordingHost&>(the<HostBridge>()).target = system; }};
}

}  // namespace

TEST(LogonEditions, OnAndroidTheTitleWaitsForTheFilmAndTheDeviceIdIsAskedOnce) {
    LoginStage stage(edition("standalone", TargetSystem::android));
    stage.host().answers["SetAndroidID"] = "droid-1";
    EXPECT_THAT(stage.launch().requests(), IsEmpty());
    EXPECT_FALSE(stage.shows("logonLayer"));
    stage.host().callBack("playMovie", "callback");
    stage.settle();
    EXPECT_TRUE(stage.mayPress("enterBtn"));
    EXPECT_EQ(stage.server().takeReceived().at(0).fields["udid"].toText(), "droid-1");

    // From here the host gives no answer to the film, and the second launch must reach the button
    // without a callback. The list below covers both launches and still holds a single question
    // for the id.
    stage.host().answers["playMovie"] = std::nullopt;
    EXPECT_TRUE(stage.launch().mayPress("enterBtn")) << "a host without a film holds nobody up";
    EXPECT_THAT(stage.host().argumentsOf("SetAndroidID"), ElementsAre(Json::array({1})));
}

TEST(LogonEditions, OnIosTheDeviceIdComesLaterAndOneChannelHasItsOwnClientType) {
    LoginStage stage(edition("ios_crane", TargetSystem::iPhone));
    // The order matters: the advertising id and the end of the film come before the logon, so the
    // login request can already carry "ad-7".
    stage.launch().host().callBack("ZQViewController.getIDFA", "callback", {{"IDFA", "ad-7"}});
    stage.host().callBack("ZQViewController.playMovie", "callback");
    stage.settle().host().callBack("SDKHelp.sdkLogon", "func1", {{"token", "t"}});
    stage.settle();
    const Json sent = stage.server().takeReceived().at(0).fields;
    EXPECT_EQ(sent["udid"].toText() + " " + sent["client_type"].toText(), "ad-7 pelu_other");
    EXPECT_EQ(Host::ClientHelp(), "a1.300");
    the<Settings>().set("DE_VERSION", "a1.500");
    EXPECT_EQ(Host::ClientHelp(), "a1.500");
}

TEST(LogonEditions, EachShowsItsLogo) {
    const std::pair<std::string, std::string> logos[]{{"standalone", "IMGUI/LogonRes/logo1.png"},
                                                      {"ios_peluhd", "IMGUI/LogonRes/HDlogo1.png"},
                                                      {"android_willow", ""}};
    // One stage serves all three editions, as the platform is read anew at each launch. An empty
    // file name stands for a title without a logo.
    LoginStage stage;
    for (const auto& [id, file] : logos) {
        the<MyApp>().MYPlatform = id;
        EXPECT_EQ(stage.launch().shows("logo") ? stage.get<Sprite>("logo").file() : "", file);
    }
}

TEST(LogonEditions, TwoLoginTypeButtonsStandInForTheEnterButtonUntilTheOpenIdIsKnown) {
    LoginStage stage(edition("android_twin", TargetSystem::android));
    stage.host().answers["playMovie"] = std::nullopt;
    the<MyApp>().Game_FirstLogon = LogonMode::waitForButton;
    stage.launch().shot("start-twoButtons");
    EXPECT_FALSE(stage.shows("enterBtn"));
    EXPECT_FALSE(stage.click("phone").mayPress("mail"));
    // An empty answer means that the logon came to nothing. The buttons can be used again after
    // it, so the tap on "mail" reaches the host as a second call.
    stage.host().callBack("LogonTwin", "login", "");
    stage.frame();
    stage.click("mail").host().callBack("LogonTwin", "login", "7,ticket,post");
    stage.wait(2).settle();
    EXPECT_THAT(stage.host().argumentsOf("LogonTwin"),
                ElementsAre(Json::array({"phone", 3}), Json::array({"mail", 2})));
    EXPECT_FALSE(stage.shows("phone") || stage.shows("mail"));
    EXPECT_TRUE(stage.click("enterBtn").inMainScene());
}

TEST(LogonEditions, HoursInTheBackgroundLogOutOnceTheStartSceneIsLeftButNeverInOneChannel) {
    for (const auto& [id, logsOut] : {std::pair{"standalone", true}, {"android_lotus", false}}) {
        LoginStage stage(edition(id));
        const auto survivesAbsence = [&] {
            // A weak reference tells a replaced scene from a kept one without keeping the old
            // scene alive itself.
            const Weak<Scene> before = stage.scene();
            the<Window>().setInBackground(true);
            // 7300 seconds is a little over two hours; the clock is moved forward, so the test
            // needn't wait.
            stage.clock().played += 7300;
            the<Window>().setInBackground(false);
            return &stage.settle().scene() == before.get();
        };
        stage.launch();
        // Another scene covers the start scene and goes again. A second KREQOpenId in the list
        // would show that the return had begun the login anew.
        Scene& battle = the<Director>().push<Scene>();
        stage.frame().settle();
        the<Director>().pop(battle);
        stage.settle();
        EXPECT_THAT(stage.requests(), ElementsAre(Req::KREQOpenId)) << "coming back starts nothing anew";
        EXPECT_TRUE(survivesAbsence());
        stage.click("enterBtn");
        // Surviving and logging out are opposites, so the two values must differ in both rows.
        EXPECT_NE(survivesAbsence(), logsOut) << id;
    }
}
