/*
 * Answers the questions that take more than one lookup in the bound tables, and does the binding
 * itself. bindTables() has to run after the tables are registered, since binding copies the
 * registry as it stands.
 */
#include "app/Data/Dict/DICT.h"

#include "app/Data/Player/UserData.h"
#include "engine/base/Services.h"
#include "rules/Regrowth.h"

Json DICT::table(std::string_view name) const {
    const Json registered = registry_.getConfig(name);
    return registered.exists() ? registered : Json::object();
}

int64_t DICT::getMaxStarStamina(std::optional<int> level) const {
    return Regrowth::ofStarStamina(serverMainCfg, level ? *level : the<UserData>().getUserInfo().lv_).cap;
}

// With rows 1 to 3 needing 0, 100 and 300, an experience of 150 gives level 2. The count stops at
// the first missing row, and an unknown level type gives 1.
int DICT::getCardLvByExp(int64_t exp, std::string_view levelType) const {
    const Json levels = serverCardLvTypeCfg[levelType];
    const auto reaches = [&](int level) {
        const Json row = levels[std::to_string(level)];
        return row.exists() && row["exp"].toInt() <= exp;
    };
    int level = 0;
    while (reaches(level + 1)) ++level;
    return std::max(level, 1);
}

int64_t DICT::getUpStarAdd(int star) const {
    constexpr int64_t unchanged = 100;
    // Outside 1 to 9 the stats stay at 100 percent, as they do when the row has no "add".
    if (star < 1 || star > 9) return unchanged;
    return serverUpStarAdd[std::to_string(star)]["add"].toInt(unchanged);
}

Json DICT::getUpStarCost(int star, int requiredLevel) const {
    return serverUpStarCost[std::to_string(requiredLevel)][std::to_string(star)];
}

std::string DICT::getTypeText(std::string_view bonusKey) {
    static constexpr std::pair<std::string_view, const char*> labels[] = {
        {"attack_add", "ATK"},    {"defence_add", "DEF"},      {"hp_add", "HP"},          {"mdefence_add", "RES"},
        {"hit_right_add", "DEX"}, {"critical_hit_add", "CRT"}, {"hit_void_add", "Dodge"}, {"luck_add", "Luck"},
    };
    for (const auto& [key, label] : labels)
        if (key == bonusKey) return label;
    return "Other";
}

void bindTables() {
    DICT& dict = the<DICT>();
    dict.bind(the<ConfigFunc>());
    // Sixteen rows make 15 the highest level; an empty table leaves the old value.
    if (!dict.serverVipCfg.empty()) the<UserData>().maxVipLevel = static_cast<int>(dict.serverVipCfg.size()) - 1;
}
