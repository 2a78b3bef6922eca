/*
 * Turns a bond's bonus at a level into an icon path and a percentage text for the bond screens.
 */
#include "app/scenes/UI/HeroSys/Bonds/BondBonus.h"

#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Rules/HFunc.h"

namespace {

std::string iconOf(std::string_view stat) {
    if (stat == "hp") return "IMGUI/Common/c_hpIcon.png";
    if (stat == "attack") return "IMGUI/Common/c_attackIcon.png";
    if (stat == "defence") return "IMGUI/Common/c_physicalIcon.png";
    return stat == "mdefence" ? "IMGUI/Common/c_magicIcon.png" : "";
}

}  // namespace

BondBonus BondBonus::of(const Bond& bond, int level) {
    // The table holds fractions: 0.075 becomes "+7.5%".
    if (const auto bonus = HFunc::getTableOneValue(bond.attr_bonus[std::to_string(level)]))
        return {iconOf(bonus->key), "+" + Json(bonus->value.toReal() * 100).toText() + "%"};
    // Without an entry for the level, the one under "0" still lends its stat's icon.
    const auto first = HFunc::getTableOneValue(bond.attr_bonus["0"]);
    return {first ? iconOf(first->key) : "", "+0%"};
}
