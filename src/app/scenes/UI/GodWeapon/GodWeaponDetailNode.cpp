/*
 * Builds the card from top to bottom: header, power, attributes, gem holes, gem bonuses and skill.
 * Each step appends its own rows, so the order of the calls in initUI is the order on the card. It
 * all comes from the weapon and form that were passed in, not from what the player owns, and a
 * section without content leaves no dividing line behind.
 */
#include "app/scenes/UI/GodWeapon/GodWeaponDetailNode.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "app/scenes/UI/Leader/Gems/GemDetailLayer.h"
#include "app/scenes/UI/Leader/Gems/GemHoleIcon.h"
#include "rules/leader/GodWeapons.h"

namespace {

constexpr float textSize = 22;

// A share of 0.125 becomes 12.5.
std::string percentOf(double share) {
    return Json(share * 100).toText();
}

// The rolls are percentages of the base: at 80 and 120, a base of 50 would give (40-60).
std::string rollRange(double base) {
    return formatText("(%d-%d)", wholeOf(base * GodWeapons::lowestRoll / 100),
                      wholeOf(base * GodWeapons::highestRoll / 100));
}

}  // namespace

void GodWeaponDetailNode::initUI() {
    setHeader(GodWeaponViews::nameUnder(form_, weapon_), weapon_.quality_, weapon_.need_lv_);
    ui_.text("godPower", getLanText("gwdGodPower") + std::to_string(weapon_.mygodpower_));
    addAttributes();
    addHoles();
    addGemBonuses();
    addSkill();
}

void GodWeaponDetailNode::addAttributes() {
    const bool strengthened = weapon_.lv_ > 0;
    addLine();
    ColorLabel& heading = addPieces();
    heading.addString(getLanText("gwdBaseData") + "  ", Palette::goldLight, textSize);
    if (strengthened) heading.addString("+" + percentOf(weapon_.baseLvAdd_) + "%", QualityColor::green, textSize);

    for (const LGWeaponModule::Attribute& attribute : weapon_.second_attr_) {
        ColorLabel& line = addPieces();
        line.addString(attribute.mytextnum + "  ", StageColor[weapon_.quality_], textSize);
        // A weapon at level 0 shows the range that its base can roll, a strengthened one its
        // actual bonus.
        line.addString(strengthened ? formatText("+%d", attribute.mynumEx) : rollRange(attribute.basenum),
                       QualityColor::green, textSize);
    }
}

void GodWeaponDetailNode::addHoles() {
    if (!weapon_.hole.empty()) addLine();
    GemHoles unlocked = weapon_.hole;
    // Unlocks a copy, so that the weapon's own holes stay as they are for the gem bonuses below.
    for (GemHole& hole : unlocked) hole.locked = false;
    showGemHoles(addRow(68), unlocked, {32, 0}, {74, 0}, 0.52f);
}

void GodWeaponDetailNode::addGemBonuses() {
    const ItemData& items = the<ItemData>();
    const Stats sums{items.getGemLeaderAdd(weapon_.hole)};
    std::string forLeader;
    // Stats that the gems don't raise are left out, and the rest are joined into one line.
    for (const Stat stat : mainStats)
        if (sums[stat] > 0)
            forLeader += (forLeader.empty() ? "" : "   ") + DICT::getTypeText(std::string(keyOf(stat)) + "_add") + "+" +
                         Json(sums[stat]).toText();
    if (!forLeader.empty()) addText(forLeader, StageColor[6], 20);

    for (const GemHeroAdd& bonus : items.getGemHeroAdd(weapon_.hole))
        addText(describeHeroBonus(bonus), StageColor[1], 20);
}

void GodWeaponDetailNode::addSkill() {
    const auto look = ComFunc::getGodWeaponShowInfo(weapon_.lg_id_, weapon_.lv_, form_);
    // The look for this form and level may bring its own skill. Without a look, the weapon's own
    // counts.
    const std::string id = look ? look->lg_skill_ : weapon_.lg_skill_;
    const Json skill = the<DICT>().getBaseSkillCfgById(id);
    if (!skill.exists()) return;

    addLine();
    const Ui row = Ui::load(addRow(80), "CSB/MainCity/GodWeapon/GodWeaponSkill.csb");
    row.picture("skillIcon", "IMGUI/Stuff/Skill/" + id + ".png");
    row.text("skillName", skill["name"]);
    // Weapon levels start at 0 and skill levels at 1.
    row.text("skillLv", formatText("Lv.%d", weapon_.lv_ + 1));
    // A baseValue of 0.5 with a grow of 0.125 gives 0.75 at level 2, shown as 75.
    const double share = skill["baseValue"].toReal() + weapon_.lv_ * skill["grow"].toReal();
    addText(formatText(skill["desc2"].toText(), percentOf(share)), Palette::aside, 20).name = "skillText";
}
