/*
 * Draws one piece of gear into a grid cell. Each updateUI overload starts with showPiece, which
 * takes the tap handler, hides the cell if there is no record and draws what the kinds have in
 * common; the overload reads further only if that answers true. Two groups of nodes take turns,
 * one for weapons and one that treasures and armour share. A tap on the icon runs the handler of
 * the latest updateUI.
 */
#include "app/scenes/UI/HeroSys/Gear/SmithyCellNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Gear/EquipModule.h"
#include "app/Data/Gear/WeaponBabyModule.h"
#include "app/Data/Heroes/CardData.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"

void SmithyCellNode::initUI() {
    visible = false;
    icon_ = &ui_.keep<ComStuffHead>("eqIconNode");
    icon_->setScale(0.8f);
    icon_->isScale = true;
    icon_->zoomRect({255, 301.25f}, {0, -40});
    icon_->onClick = [this] {
        // The cell keeps no record, so the visible group tells the kinds apart: weaponNode shows
        // for weapons alone.
        if (!ui_.get("weaponNode").visible) MusicDirector::playUISure();
        triggerTouch();
    };
}

template <class Piece>
bool SmithyCellNode::showPiece(const Piece* piece, std::string_view group, Callback<> onTap) {
    // Taken before the null check, so that a cell that loses its piece also loses the old piece's
    // handler.
    onTap_ = std::move(onTap);
    visible = piece != nullptr;
    if (!piece) return false;
    for (const std::string_view look : {"weaponNode", "wBabyNode"}) ui_.show(look, look == group);
    // Backgrounds are numbered 1 to 6, and the clamp keeps the file name in that range: quality 0
    // takes number 1, quality 8 takes number 6.
    ui_.picture("eqCellBg", formatText("IMGUI/HeroSys/WeaponLvUp/eqCellBg%d.png", std::clamp(piece->quality_, 1, 6)));
    ui_.text("nameText", piece->name_, WeaponStageColor[piece->quality_]);
    const CardModule* wearer = the<CardData>().getAllUserCardsByUcid(piece->used_by_);
    ui_.text(group == "weaponNode" ? "eqWhoName" : "eqBabyWhoName", wearer ? wearer->name_ : "");
    ui_.show("equiping", wearer != nullptr);
    icon_->updateUI(*piece).showLv(levelText(piece->lv_));
    return true;
}

void SmithyCellNode::updateUI(const EquipModule* weapon, Callback<> onTap) {
    if (!showPiece(weapon, "weaponNode", std::move(onTap))) return;
    ui_.text("eqGrade", getLanText("pinJi") + std::to_string(weapon->pinji_));
    ui_.text("wlNum", weapon->mypower_);
    ui_.text("mzNum", weapon->myhit_right_);

    // It makes way for the wearer's name.
    const bool isWorn = ui_.get("equiping").visible;
    Node& grade = ui_.get("eqGrade");
    // Worn, the text ends at x = 86; otherwise it is centred on 0. Both cases are set each time,
    // because a cell may be drawn again for another weapon.
    grade.anchor.x = isWorn ? 1 : 0.5f;
    grade.pos.x = isWorn ? 86 : 0;
}

void SmithyCellNode::updateUI(const WeaponBabyModule* treasure, Callback<> onTap) {
    if (!showPiece(treasure, "wBabyNode", std::move(onTap))) return;
    ui_.picture("babdyTypePic", treasure->offerpic_);
    ui_.text("babyTypeAdd", treasure->myoffernum_);
    ui_.picture("babdyTypePic2", treasure->offerpic2_);
    ui_.text("babyTypeAdd2", treasure->type2_ ? Json(treasure->myoffernum2_) : Json());
}

// Armour's two lines stand where a treasure's do.
void SmithyCellNode::updateUI(const ArmorModule* piece, Callback<> onTap) {
    if (!showPiece(piece, "wBabyNode", std::move(onTap))) return;
    for (const size_t line : {0, 1}) {
        // The first line's nodes carry no number, the second's end in "2": "babyTypeAdd" and
        // "babyTypeAdd2".
        const std::string number = line == 0 ? "" : "2";
        const ArmorBonus* bonus = line < piece->offerNow_.size() ? &piece->offerNow_[line] : nullptr;
        ui_.picture("babdyTypePic" + number, bonus ? WeaponBabyModule::pictureOf(bonus->propType) : "");
        ui_.text("babyTypeAdd" + number, bonus ? Json(bonus->num) : Json());
    }
}

void SmithyCellNode::showRedTip(bool shown) {
    UIRedTipEx::extend(*this, {40, 70}, shown);
}
