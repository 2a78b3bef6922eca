#pragma once

#include <string>
#include <string_view>

// What becomes of a text that a player types for others to read. Bytes that form no character, characters that
// can't be seen, and those of four bytes such as emojis, are dropped; then what exceeds the limit is cut off.
namespace TypedText {

std::string line(std::string_view);                     // of chat: 50 letters or Chinese characters
std::string text(std::string_view, size_t characters);  // of anything else
std::string name(std::string_view, size_t characters);  // without any blank

inline constexpr size_t longestSearch = 12;  // a player's name may be longer

// Characters that can't be seen, or that turn the writing around: two texts that differ by them look the same. None is
// ever kept.
bool isUnseen(char32_t);
bool isBlank(char32_t);  // any kind of space

}  // namespace TypedText
