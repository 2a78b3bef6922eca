/*
 * Builds a weapon from its table row and then merges the server's records into it. The constructor
 * copies the row, sums up who can wear the weapon and reads the gold that each level costs.
 * `update` takes over the levels of a record and derives the name, power and sale value from them.
 * The price methods work on the two gold lists that the constructor filled, so they need no
 * further look at the tables.
 */
#include "app/Data/Gear/EquipModule.h"

#include <numeric>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Language/Language.h"
#include "rules/heroes/HeroRules.h"

namespace {

// Adds up the first `level` entries. The clamp keeps the end inside the list: with {10, 20, 30},
// level 2 gives 30, level 5 gives 60 and level -1 gives 0.
int64_t goldUpTo(const std::vector<int64_t>& goldOfLevels, int level) {
    const auto end = goldOfLevels.begin() + std::clamp<ptrdiff_t>(level, 0, std::ssize(goldOfLevels));
    return std::accumulate(goldOfLevels.begin(), end, int64_t(0));
}

}  // namespace

EquipModule::EquipModule(std::string_view wid) : wid_(wid) {
    const Json row = needRow(the<DICT>().getBaseEquipByEid(wid), "weaponconfig", wid);
    configure(orname_, row["name"]);
    configure(desc_, row["desc"]);
    configure(power_, row["power"]);
    configure(hit_right_, row["hit_right"]);
    configure(quality_, row["quality"]);
    configure(pinji_, row["pinji"]);
    configure(left_weapon_, row["left_weapon"]);
    configure(right_weapon_, row["right_weapon"]);
    configure(related_hero_, row["related_hero"]);
    configure(weapon_patch_, row["weapon_patch"]);
    configure(patch_gold_, row["patch_gold"]);
    take(patch_getway_, row["patch_getway"]);
    if (const auto remains = HFunc::getTableOneValue(row["disintegrate"])) {
        disintegrateitem_ = remains->key;
        disintegrateitemnum_ = remains->value.toInt();
    }
    // Needs `quality_`, which picks the column of the gold tables, just as `wearersText` needs
    // `related_hero_` and `right_weapon_`. Both must stay below the fields.
    readGoldTables();
    name_ = orname_;
    display_ = desc_ += wearersText();
}

void EquipModule::readGoldTables() {
    const DICT& dict = the<DICT>();
    const std::string quality = std::to_string(quality_);
    // The number of rows serves as the highest level, so the keys must run from "1" without gaps.
    maxlv_ = int(dict.serverBaseWeaponUpLvCostGold.size());
    uplvcostgoldcfg_.reserve(size_t(maxlv_));
    for (int level = 1; level <= maxlv_; ++level)
        uplvcostgoldcfg_.push_back(dict.serverBaseWeaponUpLvCostGold[std::to_string(level)][quality].toInt());

    // Below this quality `refinelvgold_` stays empty and `refinemaxlv_` 0, so refining adds
    // nothing to the sale value.
    if (quality_ < lowestRefinedQuality) return;
    refinemaxlv_ = int(dict.serverBaseWeaponRefineLv.size());
    for (int level = 1; level <= refinemaxlv_; ++level)
        refinelvgold_.push_back(dict.serverBaseWeaponRefineLv[std::to_string(level)][quality]["gold"].toInt());
}

std::string EquipModule::wearersText() const {
    if (!related_hero_.empty()) {
        const Json hero = the<DICT>().getBaseCardByCid(related_hero_);
        return hero.exists() ? "\n" + hero["name"].toText() + Language::getLanText("WeaponInfoLayerTip1") : "";
    }
    std::string names;
    // The first name opens a new line and later ones follow a comma; without a match the closing
    // text stands alone.
    for (const CardModule* hero : the<CardData>().getAllBaseCards())
        if (hero->right_weapon_ == right_weapon_) names.append(names.empty() ? "\n" : ", ").append(hero->orname_);
    return names + Language::getLanText("canEq");
}

EquipModule& EquipModule::update(const Json& record) {
    take(uwid_, record["uwid"]);
    take(used_by_, record["used_by"]);
    // Once set, this stays set, whatever later records say.
    bornequip_ |= record["default"].toBool();

    const Json level = record["lv_system"];
    take(lv_, record["lv"]);
    // Read after the plain "lv", so the level in "lv_system" has the last word.
    take(lv_, level["lv"]);
    take(uplvcostgold_, level["cost"]["gold"]);

    const Json refine = record["refine_system"];
    take(refinelv_, refine["lv"]);
    take(refineCost_, refine["cost"]);
    take(refineGold_, refine["gold"]);
    take(refinelv_, record["refinelv"]);

    // The derived values come last because they read the levels merged above.
    name_ = withPlus(orname_, refinelv_);
    sellgold_ = getSellGold();
    mypower_ = HeroRules::weaponPower(power_, lv_, refinelv_, getPowerRefineRate());
    myhit_right_ = hit_right_;
    return *this;
}

double EquipModule::getPowerRefineRate(std::optional<int> refineLevel) const {
    return HeroRules::refineRate(the<DICT>().serverBaseWeaponRefineLv, refineLevel.value_or(refinelv_), quality_);
}

int64_t EquipModule::getRefineCost(int targetLevel) const {
    constexpr int64_t beyondReach = 999'999'999;
    // The gold list is empty here, so the difference below would be 0 and refining would look
    // free.
    if (quality_ < lowestRefinedQuality) return beyondReach;
    // A target at or below the present level costs 0. From level 1 to 3 it is the second and third
    // entries.
    return goldUpTo(refinelvgold_, std::max(targetLevel, refinelv_)) - goldUpTo(refinelvgold_, refinelv_);
}

int64_t EquipModule::getSellGold() const {
    return goldUpTo(uplvcostgoldcfg_, lv_) + goldUpTo(refinelvgold_, refinelv_);
}
