#pragma once

#include <string>
#include <string_view>

// What becomes of a text that a player types for others to read. Bytes that form no character, and characters of four
// bytes such as emojis, are dropped; then what exceeds the limit is cut off.
namespace TypedText {

std::string line(std::string_view);                     // of chat: 50 letters or Chinese characters
std::string text(std::string_view, size_t characters);  // of anything else

}  // namespace TypedText
