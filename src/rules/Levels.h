#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Json.h"

// For each level from 1 on, all the experience that it takes to get there: a hero's, a treasure's, a companion's.
class LevelCurve {
public:
    // One column of a table whose rows are keyed by level. Rows that lack it are passed over.
    LevelCurve(const Json& rows, std::string_view column);

    const std::vector<int64_t>& starts() const { return starts_; }
    int top() const { return int(starts_.size()); }
    int64_t expOf(int level) const;                           // beyond the top: the top's
    int levelAt(int64_t exp, int highest = INT32_MAX) const;  // at least 1

private:
    std::vector<int64_t> starts_;
};
