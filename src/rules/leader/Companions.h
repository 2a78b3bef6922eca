#pragma once

#include <cstddef>
#include <cstdint>

inline constexpr size_t longestCompanionName = 7;  // characters

// One kind of food for one companion. A favourite is worth half as much again.
struct Feeding {
    int64_t foodExp = 0;
    bool isFavourite = false;

    int64_t expOf(int64_t items) const { return items * halves() / 2; }
    // The fewest items that give so much.
    int64_t itemsFor(int64_t exp) const { return exp > 0 && foodExp > 0 ? (2 * exp + halves() - 1) / halves() : 0; }

private:
    int64_t halves() const { return foodExp * (isFavourite ? 3 : 2); }
};
