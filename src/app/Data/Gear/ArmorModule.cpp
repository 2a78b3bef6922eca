/*
 * Builds a piece of armour in two steps: the constructor fills in what the tables say of its kind,
 * and update adds what the server says of the owned piece. Bonuses become lines that carry both a
 * number for sums and a text for display.
 */
#include "app/Data/Gear/ArmorModule.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"

namespace {

std::vector<ArmorBonus> bonusesOf(const Json& amounts) {
    const Json labels = Language::getLanTable("ItemDataGemAddType");
    std::vector<ArmorBonus> bonuses;
    // Going through the stats rather than the record fixes the order of the lines; a stat that the
    // record lacks gives no line.
    for (const Stat stat : allStats)
        if (const Json amount = amounts[keyOf(stat)]; amount.exists())
            bonuses.push_back({stat, amount.toReal(), labels[keyOf(stat)].toText() + ":+" + amount.toText()});
    return bonuses;
}

}  // namespace

ArmorModule::ArmorModule(std::string_view armorId) : armor_id_(armorId) {
    const Json row = needRow(the<DICT>().getBaseArmorByAid(armorId), "armorconfig", armorId);
    configure(name_, row["name"]);
    configure(desc_, row["desc"]);
    configure(bonus_type_, row["bonus_type"]);
    configure(top_lv_, row["top_lv"]);
    configure(stage_, row["stage"]);
    configure(pos_, row["pos"]);
    quality_ = stage_;
    // Suit bonuses start at stage 2, so a piece of stage 1 keeps an empty list.
    if (stage_ > 1) suitData_ = bonusesOf(the<DICT>().serverArmorSuitCfg[std::to_string(stage_)]["attr_bonus"]);
}

ArmorModule& ArmorModule::update(const Json& record) {
    take(uaid_, record["uaid"]);
    take(used_by_, record["used_by"]);
    if (const Json level = record["lv_system"]; level.exists()) {
        take(lv_, level["lv"]);
        // Must follow the new level, since the bonus row is looked up by it. A record without
        // level data leaves the former lines standing.
        offerNow_ = levelBonus();
    }
    return *this;
}

std::vector<ArmorBonus> ArmorModule::levelBonus() const {
    const std::string level = std::to_string(lv_);
    std::vector<ArmorBonus> bonuses = bonusesOf(the<DICT>().serverArmorBonusCfg[bonus_type_][level]);
    std::erase_if(bonuses, [](const ArmorBonus& bonus) { return bonus.num <= 0; });
    if (bonuses.size() >= 2) return bonuses;

    // The screens show two lines; these name the row that is wrong.
    const std::string fault = "armor_bonus_config " + bonus_type_ + " lv" + level;
    // Both amounts are 0, so these lines show up on screen but add nothing in sumOf.
    return {{Stat::attack, 0, fault}, {Stat::hp, 0, fault}};
}

Stats sumOf(const std::vector<ArmorBonus>& bonuses) {
    Stats sum;
    // Lines of the same stat add up: attack 30 and attack 20 give 50.
    for (const ArmorBonus& bonus : bonuses) sum[bonus.propType] += bonus.num;
    return sum;
}
