/*
 * Works out experience bars, how many experience items a level takes, and which materials a hero
 * still lacks. shortfall turns the keys of a cost table into stuff ids and compares them with what
 * is owned; fillUpPrice takes its result and prices the gap in diamonds.
 */
#include "rules/heroes/HeroGrowth.h"

#include <algorithm>

namespace HeroGrowth {

const ExpItem* expItem(std::string_view id) {
    const ExpItem* item = std::ranges::find(expItems, id, &ExpItem::id);
    return item == std::end(expItems) ? nullptr : item;
}

ExpBar ExpBar::of(const LevelCurve& curve, int level, int64_t exp) {
    if (level >= curve.top()) return {-1, 0};
    // expOf gives the total at which a level begins. With bounds of 100 and 250, a total of 180
    // gives 80 gathered and 70 to go, and a total of 300 gives 150 and 0.
    const int64_t begins = curve.expOf(level), ends = curve.expOf(level + 1);
    return {std::min(exp, ends) - begins, std::max<int64_t>(ends - exp, 0)};
}

int64_t itemsUpTo(const LevelCurve& curve, int level, int64_t exp, int64_t expOfAnItem) {
    const int64_t each = std::max<int64_t>(expOfAnItem, 1);
    // Rounds up: 250 missing at 100 an item takes 3.
    return std::max<int64_t>((curve.expOf(level) - exp + each - 1) / each, 1);
}

std::string stuffIdOf(std::string_view costKey, std::string_view cid) {
    return costKey == "message" ? std::string(cid) + "_message" : std::string(costKey);
}

Materials shortfall(const Materials& cost, std::string_view cid,
                    const std::function<int64_t(std::string_view)>& owned) {
    Materials missing;
    for (const auto& [key, needed] : cost) {
        if (key == "gold") continue;
        const std::string id = stuffIdOf(key, cid);
        if (const int64_t lack = needed - owned(id); lack > 0) missing[id] = lack;
    }
    return missing;
}

int64_t fillUpPrice(const Materials& shortfall) {
    int64_t price = 0;
    for (const auto& [id, count] : shortfall) price += count * (id == "12_item" ? 1 : 3);
    return price;
}

int fillUpBound(const Json& fillTable, int playerLevel) {
    // The nearest row at or below the player's level counts, so level 37 uses the row of 30 if the
    // next one is 40.
    for (int level = playerLevel; level >= 0; --level)
        if (const Json bound = fillTable[std::to_string(level)]; bound.exists()) return int(bound.toInt());
    return 1;
}

}  // namespace HeroGrowth
