#pragma once

#include "engine/base/Callback.h"

class Mortal;

// Where the leader's skills are chosen: the deck of the temple's gods, and the god weapons.
void openHeroTempleCfg(Mortal& opener, Callback<> onClose);
void openGodWeapons(Mortal& opener, Callback<> onClose);
