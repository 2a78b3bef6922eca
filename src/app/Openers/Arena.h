#pragma once

#include "rules/battles/ArenaTraits.h"

class Json;
class Mortal;

// The win screen of an arena, over the battle, which it leaves. `result` is that of the end request; `decidingRound`
// is 2 or 3, and counts in the three-team arena only.
void openArenaBattleWin(Mortal& battle, Arena, const Json& result, int decidingRound = 2);
