#pragma once

#include "engine/draw/Sprite.h"

// The guides' ring and hand.
namespace Hand {

Sprite& addRing(Node& holder);  // it pulses
Sprite& addHand(Node& holder);  // its fingertip is near its top left corner
Action tapping();               // for ever

}  // namespace Hand
