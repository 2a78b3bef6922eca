/*
 * Builds a list of experience thresholds and looks levels up in it; level n stands at index n - 1.
 */
#include "rules/Levels.h"

#include <algorithm>

LevelCurve::LevelCurve(const Json& rows, std::string_view column) {
    for (size_t row = 1; row <= rows.size(); ++row)
        if (const Json exp = rows[std::to_string(row)][column]; exp.exists()) starts_.push_back(exp.toInt());
}

// The check for an empty list comes first because `clamp` needs a top of at least 1. Levels below
// 1 count as 1.
int64_t LevelCurve::expOf(int level) const {
    return starts_.empty() ? 0 : starts_[size_t(std::clamp(level, 1, top()) - 1)];
}

int LevelCurve::levelAt(int64_t exp, int highest) const {
    // `starts_[level]` is where the next level begins. With starts 0, 100, 300 and 150 experience,
    // 100 is reached and 300 is not, so the answer is 2. An empty list gives 1.
    int level = 1;
    while (level < std::min(highest, top()) && starts_[size_t(level)] <= exp) ++level;
    return level;
}
