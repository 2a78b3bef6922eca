#pragma once

#include <algorithm>
#include <cstdint>

// The generals' pass: fifteen barriers, each held by another lord's team, and a box behind each.
namespace GeneralsPass {

constexpr int barriers = 15;
constexpr int allBeaten = -1;  // in place of the barrier to fight next
constexpr int group = 3;       // so many come into sight together
constexpr int renewedAt = 5;   // the hour
constexpr int lowestHeroLv = 20;
constexpr int sweepLv = 50, sweepVip = 5;  // either will do
constexpr int64_t goldBoxPrice = 10;

constexpr int lastOfGroup(int barrier) {
    return (barrier + group - 1) / group * group;
}

constexpr bool maySweep(int64_t lv, int64_t vip) {
    return lv >= sweepLv || vip >= sweepVip;
}

// Of a day. The first is free.
constexpr int64_t resetsAllowed(int64_t limitOfVip) {
    return std::min<int64_t>(limitOfVip, 2);
}
constexpr int64_t resetPrice(int64_t resetsBefore, int64_t price) {
    return resetsBefore == 0 ? 0 : price;
}

// What the VIP level adds to the gold of a box, in percent.
constexpr int64_t goldBonus(int64_t vip) {
    return vip >= 14 ? 30 : vip >= 12 ? 20 : vip >= 10 ? 10 : 0;
}

}  // namespace GeneralsPass
