/*
 * Orders gems for lists, decides whether a hole can be opened and prices digs in the mine.
 * affordable asks price for each count it tries, so free digs and the discount weigh the same in
 * both.
 */
#include "rules/leader/Gems.h"

#include <algorithm>
#include <cmath>

namespace Gems {

// An unknown colour gets the index past the last one and sorts behind the others of its level.
std::pair<int, int> orderOf(int level, std::string_view colour) {
    return {-level, int(std::ranges::find(colours, colour) - colours)};
}

bool canOpen(const Json& hole, int playerLevel, int decorationLevel, bool waitsForBreak) {
    return hole.exists() && playerLevel >= hole["user_lv"].toInt() &&
           decorationLevel - (waitsForBreak ? 1 : 0) >= hole["decoration_lv"].toInt();
}

// The discount is a fraction in the table and a whole percentage here, which keeps prices in
// integers.
Digs::Digs(const Json& config)
    : cost(config["dig_cost"].toInt()),
      discountPercent(std::llround(config["multi_discount"].toReal() * 100)),
      regrowth{.period = config["recover_gap"].toInt(), .cap = config["max_mine_cnt"].toInt()} {}

int64_t Digs::price(int64_t digs, int64_t free) const {
    const int64_t paid = std::max<int64_t>(digs - free, 0);
    // Three paid digs at 15 with 10 percent off come to 40.5 and cost 41.
    return paid == 1 ? cost : (cost * paid * (100 - discountPercent) + 99) / 100;
}

int64_t Digs::affordable(int64_t diamonds, int64_t free) const {
    // Counting down finds the largest payable number even where the discount makes two digs
    // cheaper than one.
    int64_t digs = mostDigs;
    while (digs > 0 && price(digs, free) > diamonds) --digs;
    return digs;
}

}  // namespace Gems
