#pragma once

#include <string>
#include <string_view>

inline constexpr size_t longestPlayerName = 15;  // characters

// What becomes of a typed name: no blanks, no broken characters and none of four bytes, and the first of the rest.
std::string setNameRule(std::string_view typed, size_t longest = longestPlayerName);
