#pragma once

#include "app/Common/Dialogs/DetailCard.h"
#include "app/Data/Leader/LGWeaponModule.h"

// The card of a god weapon, anybody's: its attributes, gems and skill as its owner's form shows them.
class GodWeaponDetailNode final : public DetailCard {
public:
    GodWeaponDetailNode(LGWeaponModule weapon, std::string form)
        : DetailCard("CSB/MainCity/GodWeapon/GodWeaponDetailNode.csb"),
          weapon_(std::move(weapon)),
          form_(std::move(form)) {}

private:
    void initUI() override;
    void addAttributes();
    void addHoles();
    void addGemBonuses();
    void addSkill();

    LGWeaponModule weapon_;
    std::string form_;
};
