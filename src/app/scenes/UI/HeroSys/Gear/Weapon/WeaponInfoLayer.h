#pragma once

#include "app/scenes/UI/HeroSys/Gear/GearPopup.h"

// A weapon's page, and the door to strengthening, refining and changing it. The growth tab and the smithy open it.
class WeaponInfoLayer final : public GearPopup {
public:
    explicit WeaponInfoLayer(GearShown shown) : GearPopup(std::move(shown)) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbEnterAnim() override;
};
