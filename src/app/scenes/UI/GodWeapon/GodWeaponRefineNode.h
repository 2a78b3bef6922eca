#pragma once

#include "app/Common/Screens/Ui.h"

// The second tab of the god weapons: the three attributes of the one in hand, each with the way to its refining.
class GodWeaponRefineNode final : public UiNode {
public:
    GodWeaponRefineNode() : UiNode("CSB/MainCity/GodWeapon/GodWeaponRefineNode.csb") {}

    void updateUI();

private:
    void initUI() override;
};
