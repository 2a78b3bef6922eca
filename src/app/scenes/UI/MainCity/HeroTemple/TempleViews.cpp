/*
 * Lookups and drawing helpers that the temple's screens share. Gods and items are fetched from
 * their stores by id, and the show functions write them into named nodes of the layout passed in,
 * so a layout must use those names. slotState combines a god's slot with the item's record into
 * the one state from which the screens derive their marks.
 */
#include "app/scenes/UI/MainCity/HeroTemple/TempleViews.h"

#include <cmath>

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Icons/StarRow.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Data/Temple/TempleItemData.h"
#include "app/scenes/UI/MainCity/City/City.h"

namespace TempleViews {

std::string picture(std::string_view file) {
    return "IMGUI/MainCityRes/HeroTempleRes/" + std::string(file);
}

const TempleModule& god(std::string_view godId) {
    // at() throws for an unknown id. The result refers to the store's own record, so it should not
    // be kept across changes to the store.
    return the<TempleData>().getAllUserTemple().at(std::string(godId));
}

TempleItemModule item(std::string_view itemId) {
    const TempleItemModule* known = the<TempleItemData>().getAllUserTempleItemsByItemId(itemId);
    // An id unknown to the store gives a record made from the id alone, so callers need no null
    // check. The result is a copy and does not follow later changes.
    return known ? *known : TempleItemModule{itemId};
}

std::vector<std::string> ownedGods() {
    std::vector<std::string> ids;
    for (const auto& [id, one] : the<TempleData>().getAllUserTemple())
        if (one.getState() == GodState::owned) ids.push_back(id);
    return ids;
}

SkillTexts skillTexts(const Json& row, int level, int star) {
    // Rank 1 is the base value and each further rank adds one growth: base 0.2 and growth 0.05
    // give 0.35 at rank 4, which percent turns into 35. Level drives the chance and the range
    // text, star drives strength and duration.
    const auto grown = [&](std::string_view base, std::string_view growth, int rank) {
        return row[base].toReal() + row[growth].toReal() * (rank - 1);
    };
    // Rounded, or "%d" would cut 229.99999 down to 229.
    const auto percent = [](double share) { return std::round(share * 10000) / 100; };
    const double chance = percent(grown("buffRate", "odds_grow", level));
    const double strength = percent(grown("effect_value", "effect_grow", star));
    const double seconds = grown("effect_time", "effect_time_grow", star);
    const std::string effect = row["desc1"].toText();
    // A strength of zero is left out of the arguments, so the description of such a skill may use
    // only the chance and the seconds, in that order.
    return {row["name"].toText(),
            strength == 0 ? formatText(effect, chance, seconds) : formatText(effect, chance, seconds, strength),
            formatText(row["desc2"].toText(), percent(grown("baseValue", "grow", level)))};
}

void showSkillName(const Ui& ui, const TempleModule& one) {
    ui.keep<ComStuffHead>("skillIconNode").updateUI(formatText("IMGUI/Stuff/Skill/%s.png", one.gskid_));
    ui.text("skillName", the<DICT>().getTempleSkCfgById(one.gskid_)["name"].toText(), QualityColor::purple);
}

void showSkill(const Ui& ui, const TempleModule& one, int level) {
    showSkillName(ui, one);
    const SkillTexts texts = skillTexts(the<DICT>().getTempleSkCfgById(one.gskid_), level, one.star_);
    ui.text("skillLv", formatText("Lv.%d", level));
    ui.text("skillDesc", texts.effect);
    ui.text("skillRangeEffect", texts.range);
}

void showBonus(const Ui& ui, const MainStats& bonus) {
    ui.text("hpNum", formatText("+%d", bonus.hp));
    ui.text("attackNum", formatText("+%d", bonus.attack));
    ui.text("physicalNum", formatText("+%d", bonus.defence));
    ui.text("magicNum", formatText("+%d", bonus.mdefence));
}

void showStars(const Ui& ui, std::string_view prefix, int lit) {
    ComFunc::showUpStar(ui.family<Sprite>(prefix, 10), lit);
}

bool showDeckPlace(const Ui& ui, std::string_view sprite, std::string_view godId) {
    // Only a positive place counts as being in the deck, and it also picks the picture: place 2
    // shows H_T_D_pos_2.png.
    const int place = the<TempleData>().getTempTempleDeckPos(godId);
    ui.show(sprite, place > 0);
    if (place > 0) ui.picture(sprite, picture(formatText("H_T_D_pos_%d.png", place)));
    return place > 0;
}

void showHead(const Ui& ui, const TempleModule& one) {
    ui.picture("templeHeadSp", picture(one.god_id_ + "_head.png"));
    ui.text("templeHeadLv", one.lv_);
    ComFunc::showStarNoParticle(ui.family<Sprite>("templeHeadStar", 5), one.star_, false, 0);
}

SlotState slotState(const TempleModule& one, size_t slot) {
    // The slot must be below slots().size(), or at() throws.
    const std::string& needed = one.slots().at(slot);
    // isFilled is asked before gitem_ is indexed. An item other than the one now needed does not
    // count as filled.
    if (one.isFilled(slot) && one.gitem_[slot] == needed) return SlotState::filled;
    const TempleItemModule held = item(needed);
    // A held copy wins over composing: with one owned and iscom_ set, the slot is placeable.
    return held.num_ > 0 ? SlotState::placeable : held.iscom_ ? SlotState::composable : SlotState::lacking;
}

void closeTemple() {
    // Does nothing without a city or when the city has no temple list open.
    if (City* city = ComFunc::getCity(); city && city->heroTempleList) city->heroTempleList->deleteMe();
}

}  // namespace TempleViews
