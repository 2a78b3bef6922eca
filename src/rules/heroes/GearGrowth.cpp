/*
 * Looks up the price of each level of a piece of gear and counts how many levels a sum of gold
 * pays for.
 */
#include "rules/heroes/GearGrowth.h"

namespace GearGrowth {

Json LevelPrices::of(int level) const {
    return rows[std::to_string(level)][std::to_string(column)];
}

LevelPrices::Plan LevelPrices::plan(int level, int highest, int64_t gold) const {
    Plan plan;
    for (; level < highest; ++level, ++plan.count) {
        const Json price = of(level + 1);
        // A level without a price ends the plan just as too little gold does, and reachesBound
        // stays false.
        if (!price.exists() || plan.total + price.toInt() > gold) return plan;
        plan.total += price.toInt();
    }
    plan.reachesBound = true;
    return plan;
}

}  // namespace GearGrowth
