#pragma once

#include "app/Common/Screens/Ui.h"

// The first tab of the god weapons: the leader with the one in hand, the materials, and the bag.
class GodWeaponEquipNode final : public UiNode {
public:
    GodWeaponEquipNode() : UiNode("CSB/MainCity/GodWeapon/GodWeaponEquipNode.csb") {}

    void updateUI();

private:
    void initUI() override;
    void fill(const Ui& cell, const std::string& uniqueId);
    void showBag();
    void showWorn();
    void showHoles();
    void showDetail(const std::string& uniqueId);
    void strengthen();
    void openGems();
    void myNewBie();

    std::vector<std::string> bag_;
    GridView* grid_ = nullptr;
};
