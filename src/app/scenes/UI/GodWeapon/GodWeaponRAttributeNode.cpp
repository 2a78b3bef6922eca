/*
 * Refines one attribute of the weapon in hand by using up another from the bag. updateUI finds the
 * attribute through posContent, shows its progress and rebuilds the list of materials. A tap in
 * the list sets chosen_, and refine() sends it together with the position. After the answer
 * everything is read again, so a used weapon drops out of the list.
 */
#include "app/scenes/UI/GodWeapon/GodWeaponRAttributeNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Dict/DICT.h"
#include "app/scenes/UI/GodWeapon/GodWeaponDetailTontrol.h"
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "rules/leader/GodWeapons.h"

using namespace GodWeaponViews;

namespace {

GodWeapons::Grade gradeOf(const LGWeaponModule& weapon) {
    return {weapon.quality_, weapon.need_lv_, weapon.lv_};
}

}  // namespace

void GodWeaponRAttributeNode::initUI() {
    loadDialog("CSB/MainCity/GodWeapon/GodWeaponRAttributeNode.csb");
    ui_.button("Node_26", {anniu(1), getLanText("T_sure")}, [this] { refine(); });
    list_ = &ui_.grid("list", {440, 110}, "CSB/MainCity/GodWeapon/GodWeaponRAttributeCellNode.csb", materials_,
                      [this](const Ui& cell, const std::string& id) { fill(cell, id); });
}

// position_ counts from 1: position 1 is second_attr_[0]. Null means that no weapon is in hand or
// that it has no such position, so a result that isn't null also proves that worn() isn't.
const LGWeaponModule::Attribute* GodWeaponRAttributeNode::posContent() const {
    const LGWeaponModule* weapon = worn();
    if (!weapon || position_ < 1 || position_ > std::ssize(weapon->second_attr_)) return nullptr;
    return &weapon->second_attr_[size_t(position_ - 1)];
}

void GodWeaponRAttributeNode::updateUI() {
    const LGWeaponModule::Attribute* attribute = posContent();
    if (!attribute) return deleteMe();
    showCounters(ui_, 1, 2);
    showWeapon(ui_, *worn());
    showAttribute(ui_, *attribute);
    showProgress(*attribute);
    listMaterials(*worn(), attribute->mykey);
}

void GodWeaponRAttributeNode::showProgress(const LGWeaponModule::Attribute& attribute) {
    const bool top = attribute.isLvMax;
    // At the top the bar is drawn full as 1 of 1, without using the experience values.
    ui_.bar("progress", top ? 1 : attribute.mynowexp, top ? 1 : attribute.myallexp);
    ui_.text("progressText", top ? "" : formatText("%d/%d", attribute.mynowexp, attribute.myallexp));
    ui_.amount("needNum", GodWeapons::iron, top ? Json("???") : Json(attribute.myneednum));
}

void GodWeaponRAttributeNode::listMaterials(const LGWeaponModule& master, const std::string& key) {
    std::vector<LGWeaponModule> spare = bag();
    // Lowest levels come first, so the least strengthened are offered before others. Equal levels
    // keep the order of the bag.
    std::ranges::stable_sort(spare, {}, &LGWeaponModule::lv_);
    materials_.clear();
    for (const LGWeaponModule& weapon : spare)
        if (GodWeapons::mayRefineWith(gradeOf(master), gradeOf(weapon)) && weapon.getOfferText(key).num > 0)
            materials_.push_back(weapon.ulgwid_);
    // The weapon chosen before may be used up or no longer fit, so each rebuild asks for a new
    // choice.
    chosen_.clear();
    list_->refresh();
    ui_.text("tipText", getLanText("GodWeaponAttrTip1") + DICT::getTypeText(key) + getLanText("GodWeaponAttrTip2"));
    ui_.show("tipText", materials_.empty());
}

void GodWeaponRAttributeNode::fill(const Ui& cell, const std::string& uniqueId) {
    const LGWeaponModule* material = owned(uniqueId);
    // The attribute is tested along with the material because the offer below reads it without a
    // further check.
    cell.root().visible = material && posContent();
    if (!cell.root().visible) return;

    ComStuffHead& icon = cell.keep<ComStuffHead>("icon").updateUI(*material);
    icon.showLv(material->lv_ > 0 ? formatText("+%d", material->lv_) : "", {}, Color::white).setLvScale(1.3f);
    icon.onClick = [this, uniqueId] {
        open<GodWeaponDetailTontrol>(*this, uniqueId, GodWeaponDetailTontrol::Mode::readOnly);
    };
    const LGWeaponModule::Offer offer = material->getOfferText(posContent()->mykey);
    cell.text("addText", offer.textnum);
    cell.text("upText", offer.maxminnum);
    cell.show("chosen", uniqueId == chosen_);
    cell.onTap("choose", [this, uniqueId] {
        chosen_ = uniqueId;
        // The whole list is refreshed, so that the mark also leaves the cell chosen before.
        list_->refresh();
    });
}

void GodWeaponRAttributeNode::refine() {
    const LGWeaponModule::Attribute* attribute = posContent();
    if (!attribute || isSending(Req::GWdUpFineUp)) return;
    if (attribute->isLvMax) return showToast(getLanText("Text_GodWeaponRAttribute2"));
    // The weapon's max_lv_ limits the attribute too, apart from the attribute's own top.
    if (attribute->mylv >= worn()->max_lv_) return showToast(getLanText("Text_GodWeaponRAttribute3"));
    if (chosen_.empty()) return showToast(getLanText("Text_GodWeaponRAttribute4"));

    // Fixed before the iron is covered, so a later tap in the list can't change what this request
    // uses up.
    const Json data{{"attr_pos", position_}, {"master_ulgw", worn()->ulgwid_}, {"slave_ulgw", chosen_}};
    coverIron(
        *this, attribute->myneednum, [this, data](Shown shown) { send(Req::GWdUpFineUp, data, shown); },
        [this] { updateUI(); });
}

void GodWeaponRAttributeNode::cbRequest(Request, const Json&) {
    // Marked only on an answer, so closing without having refined reports no change.
    markChanged();
    updateUI();
}
