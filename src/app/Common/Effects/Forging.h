#pragma once

#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Geometry.h"

class CLayerBase;
class ComUIArmature;

// The anvil's blows over a screen, with their sparks and their ring. `done` comes once: at their end, or with true at
// the first touch. The screen keeps `player`, which is made by the first call.
void playForging(CLayerBase& screen, ComUIArmature*& player, Point, std::string animation, Callback<bool> done,
                 double speed = 1);
