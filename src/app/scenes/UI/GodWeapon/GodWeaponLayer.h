#pragma once

#include "app/Common/Screens/BaseDlg1.h"

class BtnListNode;
class GodWeaponEquipNode;
class GodWeaponRefineNode;

// The god weapons: the one in hand with the bag on the first tab, refining on the second.
class GodWeaponLayer final : public BaseDlg1 {
private:
    enum Tab { bag = 1, refine };

    void initUI() override;
    void updateUI() override;
    void choose(Tab);

    BtnListNode* tabs_ = nullptr;
    // Each is made when it is first chosen.
    GodWeaponEquipNode* bagTab_ = nullptr;
    GodWeaponRefineNode* refineTab_ = nullptr;
};
