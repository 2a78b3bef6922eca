#pragma once

#include <array>
#include <optional>

#include "app/scenes/Fight/FightCommon/FightEnums.h"

// When one side of an arena battle gets its crystals. They come in batches: each begins at a threshold, and its
// crystals follow each other at a fixed gap. Times are asked in ticks of fight time.
struct CrystalTimetable {
    static constexpr int ticksInASecond = 20;
    static const CrystalTimetable early, late;  // of the side with more luck, and of the other

    std::array<int, 9> thresholds;  // in seconds; the last one ends it
    int gap;

    // The first batch is one crystal, of the colour that was drawn for this battle.
    std::optional<enumCrystalType> crystalAt(int tick, enumCrystalType drawn) const;
    std::optional<double> progressAt(int tick) const;  // towards the next threshold; none after the last
};
