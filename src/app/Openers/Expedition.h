#pragma once

#include "engine/base/Callback.h"

class Mortal;

// The road of the night strike, over the expedition's hub, once `NightStrikeInfo` has been answered.
void openNightStrike(Mortal& hub, Callback<> onClose);
// What a won robbery has yielded. It leaves the battle.
void openNightStrikeWin(Mortal& battle);
