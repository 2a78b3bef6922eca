#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The choice of one of the three palaces, each open from a level on. What a room leaves to do in the hall is told to
// `toHall`.
class GodWeaponPlaceAlleyNode final : public CLayerBase {
public:
    explicit GodWeaponPlaceAlleyNode(WeakCallback<> toHall) : CLayerBase({.bDark = true}), toHall_(std::move(toHall)) {}

private:
    void initUI() override;
    void choose(int palace);

    WeakCallback<> toHall_;
};
