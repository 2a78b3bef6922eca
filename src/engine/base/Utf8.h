#pragma once

#include <string>
#include <string_view>

// Texts are UTF-8 everywhere. A byte that belongs to no well-formed character counts as one `replacement`.
namespace Utf8 {

inline constexpr char32_t replacement = 0xFFFD;

// The character that starts at byte `at` (which must lie inside the text); moves `at` behind it.
char32_t next(std::string_view text, size_t& at);
std::u32string decode(std::string_view);
std::string encode(std::u32string_view);

size_t length(std::string_view);                          // in characters
std::string_view prefix(std::string_view, size_t count);  // the first `count` characters
std::string lowerCase(std::string_view);                  // only A to Z change

}  // namespace Utf8
