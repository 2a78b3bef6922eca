/*
 * Writes the record of a weapon, a treasure or a piece of armour into the named nodes of a popup
 * or a list cell. The showFace overloads leave icon, level, name and wearer to showPiece and then
 * add the facts of their own kind. A null weapon or treasure goes to showNoPiece instead; armour
 * comes by reference and has no such case.
 */
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Gear/EquipModule.h"
#include "app/Data/Gear/WeaponBabyModule.h"
#include "app/Data/Heroes/CardData.h"

namespace {

// Works for each record with lv_, name_ and used_by_. The caller picks the name's colour, because
// weapons and armour take theirs from another table than treasures.
template <class Piece>
void showPiece(const Ui& ui, const Piece& piece, Color nameColor) {
    ui.keep<ComStuffHead>("weaponNode").updateUI(piece).showLv(levelText(piece.lv_));
    ui.text("weaponName", piece.name_, nameColor);
    const CardModule* wearer = the<CardData>().getAllUserCardsByUcid(piece.used_by_);
    ui.text("ownerLb", wearer ? getLanText("WhoEqing", wearer->name_) : "");
}

// The caller lists the fact nodes of its own layout. One left out would keep the text of the piece
// shown before.
void showNoPiece(const Ui& ui, std::initializer_list<const char*> facts) {
    ui.keep<ComStuffHead>("weaponNode").updateUI("IMGUI/Stuff/Fashion/noFashion.png").showLv("Lv.???");
    ui.text("weaponName", unknownText, StageColor[1]);
    ui.text("ownerLb", unknownText);
    for (const char* fact : facts) ui.text(fact, unknownText);
}

}  // namespace

std::string levelText(int level) {
    return "Lv." + std::to_string(level);
}

void showFace(const Ui& ui, const EquipModule* weapon) {
    if (!weapon) return showNoPiece(ui, {"weaponQuality", "weaponPower", "weaponHitRate"});
    showPiece(ui, *weapon, WeaponStageColor[weapon->quality_]);
    ui.text("weaponQuality", weapon->pinji_);
    ui.text("weaponPower", weapon->mypower_);
    ui.text("weaponHitRate", weapon->myhit_right_);
}

void showFace(const Ui& ui, const WeaponBabyModule* treasure) {
    if (!treasure) return showNoPiece(ui, {"offerLb1", "offerLb2", "offerNum1", "offerNum2"});
    showPiece(ui, *treasure, StageColor[treasure->quality_]);
    ui.text("offerLb1", treasure->offerWord_);
    ui.text("offerNum1", treasure->myoffernum_);
    ui.text("offerLb2", treasure->offerWord2_);
    // Without a second type the number is replaced by an empty value, so that no count stands
    // beside a missing label.
    ui.text("offerNum2", treasure->type2_ ? Json(treasure->myoffernum2_) : Json());
}

void showFace(const Ui& ui, const ArmorModule& piece) {
    showPiece(ui, piece, WeaponStageColor[piece.quality_]);
    showBonuses(ui, piece, "propLb", "propNum");
}

void showBonuses(const Ui& ui, const ArmorModule& piece, const std::string& labels, const std::string& values) {
    const Json names = Language::getLanTable("ItemDataGemAddType");
    for (const size_t line : {0, 1}) {
        const std::string number = std::to_string(line + 1);
        const ArmorBonus* bonus = line < piece.offerNow_.size() ? &piece.offerNow_[line] : nullptr;
        if (!labels.empty()) ui.text(labels + number, bonus ? names[keyOf(bonus->propType)] : Json());
        ui.text(values + number, bonus ? Json(bonus->num) : Json());
    }
}

ComStuffHead& showArmorCell(const Ui& cell, const ArmorModule& piece) {
    cell.text("name", piece.name_, WeaponStageColor[piece.stage_]);
    cell.show("worn", !piece.used_by_.empty());
    return cell.keep<ComStuffHead>("icon").updateUI(piece).showLv(levelText(piece.lv_));
}
