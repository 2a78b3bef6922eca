#pragma once

#include "engine/base/Json.h"

// The gold of `count` purchases after `bought` on the same day, by a level's row of "buygoldconfig": each yields one
// step more than the one before it.
inline int64_t goldYield(const Json& row, int64_t bought, int64_t count) {
    return count * row["base_gold"].toInt() + (2 * bought + count - 1) * count / 2 * row["tiems_add_gold"].toInt();
}
