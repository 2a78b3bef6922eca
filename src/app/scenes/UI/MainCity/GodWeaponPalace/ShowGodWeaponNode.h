#pragma once

#include "app/Common/Screens/CLayerBase.h"

// One of the area's best god weapons, up close, with its owner. A tap on it shows what it can do.
class ShowGodWeaponNode final : public CLayerBase {
public:
    explicit ShowGodWeaponNode(int pedestal) : CLayerBase({.bDark = true}), pedestal_(pedestal) {}

private:
    void initUI() override;
    void showDetails();

    const int pedestal_;  // 1 or 2
};
