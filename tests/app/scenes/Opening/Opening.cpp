/*
 * Moves the opening along by looking and tapping: a look taps at most one thing and lets a quarter
 * of a second pass, and looks repeat until the caller's condition holds.
 */
#include "app/scenes/Opening/Opening.h"

#include "app/Common/Screens/BaseScene.h"
#include "app/scenes/UI/Login/LogonScene.h"

void tapWhatTheOpeningShows(LoginStage& stage, FirstBattle battle) {
    // True after a tap, so the chain below ends at the first thing shown.
    const auto tapIfShown = [&](std::string_view name) { return stage.shows(name) && (stage.tap(name), true); };
    if (stage.mayPress("enterBtn"))
        stage.tap("enterBtn");
    else if (!tapIfShown("netConfirm") && !tapIfShown("tapLine") && !tapIfShown("storyPanel"))
        tapIfShown(battle == FirstBattle::skipped && stage.shows("skipBtn") ? "skipBtn" : "sureBtnNode");
    stage.frame(0.25);
}

void playOpeningUntil(LoginStage& stage, const std::function<bool()>& done, FirstBattle battle) {
    // 1000 looks of 0.25 seconds allow 250 seconds.
    constexpr int mostLooks = 1000;
    if (!BaseScene::current()) stage.launch();
    for (int looks = 0; !done(); ++looks) {
        if (looks == mostLooks) throw Stage::NotThere("the opening doesn't go on");
        tapWhatTheOpeningShows(stage, battle);
    }
}

void playOpening(LoginStage& stage, FirstBattle battle) {
    playOpeningUntil(
        stage, [&] { return the<Session>().HASLOGIN && !dynamic_cast<LogonScene*>(&stage.scene()); }, battle);
}
