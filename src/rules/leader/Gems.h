#pragma once

#include "rules/Regrowth.h"

// What gems, their holes and the mine go by.
namespace Gems {

inline constexpr std::string_view colours[] = {"red", "orange", "yellow", "green", "indigo", "blue", "purple"};
inline constexpr int forOne = 3;      // of one colour and level make one of the next level
inline constexpr int holePrice = 20;  // diamonds
inline constexpr int mostDigs = 100;  // at once

// Gems are listed by this key: the highest level first, then by colour.
std::pair<int, int> orderOf(int level, std::string_view colour);

// `hole` is a row of the table "decorationshole". A level whose break-through is still due doesn't count as reached.
bool canOpen(const Json& hole, int playerLevel, int decorationLevel, bool waitsForBreak);

// The terms of the mine, by the table "gemcommonconfig".
struct Digs {
    explicit Digs(const Json& config);

    // The free ones go first. Two paid ones and more have the discount; the sum is rounded up.
    int64_t price(int64_t digs, int64_t free) const;
    int64_t affordable(int64_t diamonds, int64_t free) const;  // at most `mostDigs`

    int64_t cost, discountPercent;
    Regrowth regrowth;  // of the free ones
};

}  // namespace Gems
