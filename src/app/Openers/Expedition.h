#pragma once

#include "engine/base/Callback.h"

class Mortal;

// The road of the night strike, over the expedition's hub, after a reply to `Req::NightStrikeInfo`.
void openNightStrike(Mortal& hub, Callback<> onClose);
