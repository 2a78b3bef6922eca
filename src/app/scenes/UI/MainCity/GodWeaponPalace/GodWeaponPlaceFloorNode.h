#pragma once

#include "app/Common/Screens/CLayerBase.h"

struct PalaceRoom;

// The three difficulties of a palace, with what they cost and hold. One that has been passed is swept, any other is
// entered. The device remembers the one that was chosen last.
class GodWeaponPlaceFloorNode final : public CLayerBase {
public:
    GodWeaponPlaceFloorNode(int floor, WeakCallback<> toHall)
        : CLayerBase({.bDark = true}), floor_(floor), toHall_(std::move(toHall)) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override { updateUI(); }
    void select(int difficulty);
    void fight();
    void sweep(const PalaceRoom&);
    void enterRoomTip(const PalaceRoom&);  // a warning that never forbids it: the guards take the price
    void enter();

    std::string settingsKey() const;
    std::string keyOf(int difficulty) const { return std::to_string(floor_) + "_" + std::to_string(difficulty); }
    const PalaceRoom* selected() const;

    const int floor_;
    WeakCallback<> toHall_;
    int selectId_ = 1;
};
