/*
 * Turns a table row and the server's record into a piece of equipment with its attributes, suit
 * lines and prices. An update rebuilds the attribute slots and the suit lists from scratch, so
 * repeated records don't pile up. The suit lines start unlit, and a later call to showSuit lights
 * them for the positions that are filled. Star bonuses are not stored but computed from the
 * current star count when asked for.
 */
#include "app/Data/Leader/LWeaponModule.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/LeaderRules.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"

namespace {

constexpr size_t secondarySlots = 6;

std::optional<LWeaponModule::Attribute> attributeOf(const Json& entry) {
    // The stage marks a slot as filled; without it the slot is empty. An entry with "attr_stage" 3
    // and "attack_add" 50 becomes a stage 3 attack bonus of 50.
    if (!entry["attr_stage"].exists()) return {};
    for (const auto& [key, value] : entry.members())
        if (key != "attr_stage")
            return {
                {taken<int>(entry["attr_stage"]), key, value.toReal(), LeaderRules::bonusText(key, value.toReal())}};
    return {};
}

}  // namespace

LWeaponModule::LWeaponModule(std::string_view lwid, std::string_view uniqueId) : lwid_(lwid), ulweapon_(uniqueId) {
    const Json row = needRow(the<DICT>().getBaseLweaponById(lwid), "lweaponidconfig", lwid);
    configure(name_, row["name"]);
    configure(desc_, row["desc"]);
    configure(pos_, row["pos"]);
    configure(require_lv_, row["require_lv"]);
    configure(stage_, row["stage"]);
    configure(sell_, row["sell"]);
    configure(suit_, row["suit"]);
    configure(firststage_, row["firststage"]);
    quality_ = stage_;

    suitData_ = the<DICT>().getBaseSuitCfgById(std::to_string(suit_));
    // The price of a wash depends on both suit and stage, so those two must be configured before
    // this lookup.
    configure(choose_attr_gold_, suitData_["choose_attr_gold"][std::to_string(stage_)]);
    configure(exchange_attr_gold_, suitData_["exchange_attr_gold"]);
}

LWeaponModule& LWeaponModule::update(const Json& record) {
    if (!record.exists()) return *this;
    take(star_, record["star"]);
    takeAttributes(record);
    takeSuit(record["group_attr"]);
    return *this;
}

void LWeaponModule::takeAttributes(const Json& record) {
    // The sum restarts at zero for each record and then collects the first attribute and the
    // filled slots.
    allAdd_ = 0;
    for (const auto& [key, value] : record["first_attr"].members()) {
        firsttype_ = key;
        allAdd_ = firstnum_ = value.toReal();
        firsttext_ = LeaderRules::bonusText(key, firstnum_);
    }
    second_attr_.clear();
    // Without this key the list stays empty, which differs from six slots that hold nothing.
    if (!record["second_attr"].exists()) return;
    for (size_t slot = 0; slot < secondarySlots; ++slot)
        if (const auto& attribute = second_attr_.emplace_back(attributeOf(record["second_attr"][slot])))
            allAdd_ += attribute->_num;
}

void LWeaponModule::takeSuit(const Json& bonuses) {
    group_attrtext_.clear();
    group_attrnum_.clear();
    for (const auto& [count, bonus] : bonuses.members())
        for (const auto& [key, value] : bonus.members())
            group_attrnum_.push_back(
                {._jian = taken<int>(count),
                 ._type = key,
                 ._num = value.toReal(),
                 ._text = count + Language::getLanText("jianText") + DICT::getTypeText(key) + "+" + value.toText()});
    if (group_attrnum_.empty()) return;

    // Sorting puts the largest requirement last, and that number decides how many members are
    // listed. The cap at six keeps showSuit within its array.
    std::ranges::stable_sort(group_attrnum_, {}, &SuitBonus::_jian);
    for (int position = 1; position <= std::min(group_attrnum_.back()._jian, positions); ++position)
        group_attrtext_.push_back({the<LeaderData>().getSuitCommName(suit_, position)});
    showSuit({});
}

Stats LWeaponModule::ownBonus() const {
    const double percent = double(the<DICT>().getUpStarAdd(star_));
    Stats bonus = LeaderRules::starred(firsttype_, firstnum_, percent);
    for (const auto& slot : second_attr_)
        if (slot) bonus += LeaderRules::starred(slot->_type, slot->_num, percent);
    return bonus;
}

// With positions 1 to 3 filled in a suit of six, the title ends in "(3/6)", a bonus for two pieces
// lights up and one for four stays dark.
void LWeaponModule::showSuit(const std::array<bool, positions>& filled) {
    if (group_attrtext_.empty()) return;
    int count = 0;
    for (size_t i = 0; i < group_attrtext_.size(); ++i) {
        group_attrtext_[i]._activate = filled[i];
        count += filled[i];
    }
    const std::string tally = "   (" + std::to_string(count) + "/" + std::to_string(group_attrtext_.size()) + ")";
    group_attrtexttitle_ = {Language::getLanText("taoZhuang") + tally, count > 0};
    for (SuitBonus& bonus : group_attrnum_) bonus._activate = bonus._jian <= count;
}
