#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Damaged copies of a sample, for feeding a reader: bits flipped, bytes set to edge values, pieces cut out, inserted
// or repeated, the end cut off. A seed gives the same ones every time.
std::vector<std::string> mutationsOf(std::string_view sample, int count, uint64_t seed = 1);
