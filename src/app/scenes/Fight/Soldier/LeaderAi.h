#pragma once

#include "app/scenes/Fight/Soldier/Soldiers.h"

// Whether a leader who isn't steered should release a skill now, by the opponents ahead of him in his row.
namespace LeaderAi {

// Slots 1 to 5: 3 is the anger skill of automatic play, 4 the god weapon's and 5 the temple god's.
bool canSkill(const BaseSoldier& leader, int slot);
bool getCanReleaseSk(const BaseSoldier& leader, int slot);   // the same, but never while a leader is shapeshifted
Soldiers getFrontArr(const BaseSoldier& leader, int cells);  // from his own cell on

}  // namespace LeaderAi
