#pragma once

#include "app/scenes/Fight/Crystals/ComCrystalData.h"

// The player's crystals in every battle but those of the arenas. The session owns it.
class EnergyData final : public ComCrystalData {
public:
    EnergyData() : ComCrystalData(SoldierGroupType::Army) {}

    static void clear();  // `the<EnergyData>()` is a new one: without crystals, commands and target
};
