#pragma once

#include "app/Data/Rules/Unlocks.h"
#include "rules/battles/ArenaTraits.h"

struct ArenaGate : ArenaEntry {
    bool isOpen(Quiet = Quiet::yes) const;
};

inline constexpr ArenaGate warlordsGate{warlordsEntry};  // the nine-position arena
inline constexpr ArenaGate fuzionGate{fuzionEntry};      // the three-team arena
