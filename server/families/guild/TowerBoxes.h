#pragma once

#include "server/families/guild/MonsTower.h"

Json boxesOf(const TowerChallenges&);  // as the reply tells them
// The box for a fight that has taken that share of a room, if the sender has a place for it.
void earnBox(Call&, int floor, double share);
