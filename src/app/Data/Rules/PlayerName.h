#pragma once

#include <functional>
#include <string>
#include <string_view>

inline constexpr size_t longestPlayerName = 15;  // characters

// What becomes of a typed name: no blanks, no character that can't be seen, is broken or
// has four bytes, and the first of the rest.
std::string setNameRule(std::string_view typed, size_t longest = longestPlayerName);

// The same for a text field, which then takes only what stays: `field.setRule(nameRule())`.
std::function<std::string(std::string_view)> nameRule(size_t longest = longestPlayerName);
