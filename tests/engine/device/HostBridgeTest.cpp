/*
 * Checks the way back from the host system into the game. Callbacks wait for the next frame, keep
 * their order, and are dropped if their owner has left the scene by then. Most of this runs
 * against the stage's own host, which the tests make answer and call back; the last test tries
 * DesktopHost itself.
 */
#include <SDL.h>
#include <gmock/gmock.h>

#include <thread>

#include "engine/device/DesktopHost.h"
#include "stage/Stage.h"

TEST(HostBridge, CallbacksArriveOnTheLoopWhileTheirOwnerLives) {
    Stage stage;
    stage.host().target = TargetSystem::android;
    stage.host().answers["Logon"] = "started";
    Node& screen = stage.add<Node>();
    std::string heard;
    const auto answer = the<HostBridge>().call("Logon", Json::array({1}), screen,
                                               {{"login", [&](const Json& user) { heard += user.toText(); }},
                                                {"logout", [&](const Json&) { heard += " out"; }}});
    EXPECT_EQ(answer->toText(), "started");

    // Joined at once, so this callback from another thread is queued before the next one and the
    // order of the text is certain.
    std::jthread([&host = stage.host()] { host.callBack("Logon", "login", "liubei"); }).join();
    stage.host().callBack("Logon", "logout");
    EXPECT_EQ(heard, "");
    stage.frame();
    EXPECT_EQ(heard, "liubei out");

    // Queued while the screen still lives, so whether the owner is gone has to be judged on
    // delivery.
    stage.host().callBack("Logon", "login", "late");
    screen.remove();
    stage.frame();
    EXPECT_EQ(heard, "liubei out");
}

TEST(HostBridge, AnAlertTellsWhichButtonWasPressed) {
    Stage stage;
    int pressed = -1;
    the<HostBridge>().alert({"Update", "There is a new version", {"Later", "Now"}}, stage.scene(),
                            [&](int button) { pressed = button; });
    stage.host().pressAlertButton(1);
    stage.frame();
    EXPECT_EQ(pressed, 1);
}

TEST(HostBridge, TheDesktopLacksPhoneOperationsOpensNoFilesAndCanExit) {
    Stage stage;
    DesktopHost host;
    EXPECT_FALSE(host.call("playMovie").has_value());
    host.openUrl("file://localhost/bin/true");
    EXPECT_THAT(stage.log(), testing::HasSubstr("not a web address"));

    SDL_InitSubSystem(SDL_INIT_EVENTS);
    host.exit();
    EXPECT_TRUE(SDL_HasEvent(SDL_QUIT));
    // Left in the queue, the event would reach whatever polls next.
    SDL_FlushEvent(SDL_QUIT);
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}
