#pragma once

#include "app/Common/Screens/CLayerBase.h"

class FloatingWeapon;
class GodWeaponPlaceAlleyNode;
class Walkers;

// The hall of the god palace: the area's two best god weapons on their pedestals, players who walk about, and the way
// to the palaces, the god weapons and the gems.
class GodWeaponPalaceLayer final : public Node, public RequestTarget {
private:
    void init() override;
    void onEnter() override;
    void cbRequest(Request, const Json&) override { updateUI(); }
    void updateUI();
    void updateMoney();
    void updateCreatGodWeapon();
    void comeBack();  // heeds what a battle or a room has left to do
    void toTheFloors();
    void markGems();
    void myNewBie();

    Ui ui_;
    Walkers* walkers_ = nullptr;
    Weak<GodWeaponPlaceAlleyNode> godAlleyNode_;
};
