#pragma once

#include "app/scenes/Login/LoginStage.h"

// A new player's way from an empty device to his leader's arrival in the game:
//     NewcomerStage stage;
//     playOpening(stage);  // he stands at step 1 of the tutorial, and the start scene is gone
class NewcomerStage : public LoginStage {
public:
    explicit NewcomerStage(const Options& options = {}) : LoginStage(options, Tutorial::played) {}
};

enum class FirstBattle { watched, skipped };

// One look at the screen: taps what the opening offers now, if anything, and lets a quarter of a second pass.
void tapWhatTheOpeningShows(LoginStage&, FirstBattle);

// These launch the game unless it runs, and throw `NotThere` when the way doesn't go on.
void playOpeningUntil(LoginStage&, const std::function<bool()>& done, FirstBattle = FirstBattle::skipped);
void playOpening(LoginStage&, FirstBattle = FirstBattle::skipped);
