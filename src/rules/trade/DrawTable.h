#pragma once

#include <cstdint>
#include <map>

#include "engine/base/Json.h"

// What the draws of an event cost or earn, by their number: {"1": 0, "2": 50, "0": 100}. The entry "0" holds for all
// draws that have none of their own.
class DrawTable {
public:
    explicit DrawTable(const Json& table);

    int64_t of(int64_t number) const;
    int64_t ofNext(int64_t count, int64_t made) const;  // together, after those that were made
    // As prices: how many more draws this money pays for.
    int64_t affordable(int64_t money, int64_t made) const;

private:
    std::map<int64_t, int64_t> own_;
    int64_t others_ = 0;
};
