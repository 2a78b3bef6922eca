#pragma once

#include "app/scenes/UI/HeroSys/Gear/GearPopup.h"

// A treasure's page, and the door to strengthening, refining and changing it. The growth tab and the smithy open it.
class WeaponBabyInfoLayer final : public GearPopup {
public:
    explicit WeaponBabyInfoLayer(GearShown shown) : GearPopup(std::move(shown)) {}

private:
    void initUI() override;
    void updateUI() override;
};
