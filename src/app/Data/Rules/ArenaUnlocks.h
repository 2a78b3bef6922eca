#pragma once

#include "app/Data/Rules/Unlocks.h"

// What the two later arenas ask of a player for whom the first is open.
struct ArenaGate {
    int needLv = 0, needHeroNum = 0;

    bool isOpen(Quiet = Quiet::yes) const;
};

inline constexpr ArenaGate warlordsGate{45, 5};  // the nine-position arena
inline constexpr ArenaGate fuzionGate{60, 15};   // the three-team arena
