#pragma once

#include "app/Common/Toolkit.h"
#include "app/Data/Leader/LGWeaponModule.h"

class ComStuffHead;

// What the god weapons' screens share.
namespace GodWeaponViews {

// Each lasts until the next reply, and is null when there is none.
const LGWeaponModule* worn();
const LGWeaponModule* owned(std::string_view uniqueId);
std::vector<LGWeaponModule> bag();  // in the order that suits a guide, while one runs

const std::string& myForm();
std::string nameUnder(std::string_view form, const LGWeaponModule&);

void showName(const Ui&, std::string_view label, const LGWeaponModule&);  // under the player's form
ComStuffHead& showWeapon(const Ui&, const LGWeaponModule&);               // on "icon" and "name"
// "typeIcon", "iconTypeAdd" and "iconStage".
void showAttribute(const Ui&, const LGWeaponModule::Attribute&);
// Those of "num1" to "num4": diamonds, iron, stones, and the stones that make a try sure.
enum class Digits { few, all };
void showCounters(const Ui&, int first, int last, Digits = Digits::few);

// Goes on at once when the player has that much iron, and else when he has agreed to pay diamonds for the rest.
void coverIron(RequestTarget& host, int64_t needed, Callback<Shown> then, Callback<> afterTopUp);

}  // namespace GodWeaponViews
