/*
 * Builds a god weapon from its table row and then overlays the server's records, deriving texts,
 * icons, level shares and power as it goes. The constructor sets the fixed part and needs an
 * existing row. Each update reads the level before the attributes, because the share added to
 * secondary attributes depends on it, and computes the power last from the finished attributes and
 * the gems. The summed stats and the offer texts are worked out on request from the attributes
 * stored then.
 */
#include "app/Data/Leader/LGWeaponModule.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/LeaderRules.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"

namespace {

// Level 0 or below gives a share of 0 without a table lookup, so a weapon that is just on show
// adds nothing for its level.
double coefficientOf(int level) {
    return level > 0 ? the<DICT>().lgwLvCfg[std::to_string(level)]["xi"].toReal() : 0;
}

}  // namespace

LGWeaponModule::LGWeaponModule(std::string_view lgId, std::string_view uniqueId) : lg_id_(lgId), ulgwid_(uniqueId) {
    const Json row = needRow(the<DICT>().getBaseLgWeaponCfgById(lgId), "lgweaponconfig", lgId);
    configure(exname_, row["name"]);
    configure(desc_, row["desc"]);
    configure(left_weapon_, row["left_weapon"]);
    configure(need_lv_, row["need_lv"]);
    configure(quality_, row["quality"]);
    configure(suit_, row["suit"]);
    configure(lg_skill_, row["lg_skill"]);
    configure(effect_lv_, row["effect_lv"]);
    configure(pos_, row["pos"]);
    configure(second_attrOr_, row["second_attr"]);
    name_ = exname_;
}

// Records may be partial: a missing one changes nothing, and the power keeps its old value until a
// first attribute has arrived.
LGWeaponModule& LGWeaponModule::update(const Json& record) {
    if (!record.exists()) return *this;
    take(lv_, record["lv"]);
    take(hole, record["hole"]);
    takeLevel(record["lv_system"]);
    name_ = withPlus(exname_, lv_);
    takeAttributes(record);
    if (!first_attr_.empty())
        mygodpower_ = LeaderRules::godPower(getAddInfo() + LeaderRules::mainOf(the<ItemData>().getGemLeaderAdd(hole)));
    return *this;
}

void LGWeaponModule::takeLevel(const Json& system) {
    if (!system.exists()) return;
    take(lv_, system["lv"]);
    take(max_lv_, system["max_lv"]);
    baseLvAdd_ = coefficientOf(lv_);
    const Json cost = system["cost"];
    // A cost that is present but empty means that no level is left, while a record without a cost
    // leaves the flag as it was.
    if (cost.exists()) isLvMax_ = cost.empty();
    take(ironnum_, cost["8_item"]);
    take(stonenum_, cost["9_item"]);
    take(girlstonenum_, system["stone_cost"]["10_item"]);
}

void LGWeaponModule::takeAttributes(const Json& record) {
    if (const Json first = record["first_attr"]; first.exists())
        first_attr_ = {getAddText("attack_add", first["attack_add"].toReal()),
                       getAddText("hit_right_add", first["hit_right_add"].toReal())};

    const std::vector<Json> seconds = record["second_attr"].items();
    // The list grows but never shrinks, so a record with fewer entries overwrites the leading
    // slots and leaves the later ones alone.
    second_attr_.resize(std::max(second_attr_.size(), seconds.size()));
    for (size_t i = 0; i < seconds.size(); ++i)
        for (const auto& [key, value] : seconds[i].members())
            second_attr_[i] = getAddText(key, value.toReal(), record["refine_system"][i]);
}

LGWeaponModule::Attribute LGWeaponModule::getAddText(std::string_view key, double value, const Json& refine) const {
    Attribute entry;
    entry.mykey = key;
    entry.mynum = value;
    if (const auto base = second_attrOr_.find(key); base != second_attrOr_.end()) entry.basenum = base->second;
    entry.mytextnum = LeaderRules::bonusText(key, value);
    entry.mypic = getTypePis(key);
    // First attributes come without refine data and stop here, keeping a level share of 0.
    if (!refine.exists()) return entry;

    take(entry.mylv, refine["stage"]);
    // With a value of 25 and a coefficient of 0.5 this is 12.5, shown as 12; getAddInfo adds the
    // unrounded 37.5.
    entry.mynumEx1 = value * coefficientOf(lv_);
    entry.mynumEx = LeaderRules::floored(entry.mynumEx1);
    entry.isLvMax = !refine["cost"]["8_item"].exists();
    if (entry.isLvMax) return entry;

    take(entry.myneednum, refine["cost"]["8_item"]);
    take(entry.mynowexp, refine["this_stage_exp"]);
    take(entry.myallexp, refine["this_stage_total"]);
    return entry;
}

// Hit is read from the last first attribute, so takeAttributes must keep storing attack before
// hit.
Stats LGWeaponModule::getAddInfo() const {
    Stats seconds;
    for (const Attribute& entry : second_attr_)
        seconds += LeaderRules::bonusOf(entry.mykey, entry.mynum + entry.mynumEx1);
    Stats sum = LeaderRules::mainOf(seconds);
    if (!first_attr_.empty()) sum.hit_right = first_attr_.back().mynum;
    return sum;
}

LGWeaponModule::Offer LGWeaponModule::getOfferText(std::string_view key) const {
    const int count = int(std::ranges::count(second_attr_, key, &Attribute::mykey));
    if (count == 0) return {};
    // Two matching attributes with the key "attack_add" read the row "2_attack_add"; for suit 3
    // its columns are "min_suit_3" and "max_suit_3".
    const Json range = the<DICT>().serverLgWAddCfg[formatText("%d_%s", count, key)];
    const auto bound = [&](std::string_view end) { return range[formatText("%s_suit_%d", end, suit_)].toText("0"); };
    return {count, DICT::getTypeText(key) + Language::getLanText("attribute") + std::to_string(count),
            Language::getLanText("offer") + bound("min") + "~" + bound("max")};
}

std::string LGWeaponModule::getTypePis(std::string_view key) {
    constexpr std::pair<std::string_view, std::string_view> icons[] = {
        {"attack_add", "Atk"}, {"defence_add", "Defend"}, {"hp_add", "Hp"}, {"mdefence_add", "MDef"}};
    for (const auto& [bonusKey, name] : icons)
        if (bonusKey == key) return "IMGUI/MainCityRes/GodWeaponRes/gw" + std::string(name) + "Icon.png";
    return {};
}
