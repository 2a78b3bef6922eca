#pragma once

#include <string>
#include <string_view>

#include "engine/base/Format.h"
#include "engine/base/Json.h"

// Every fixed text of the game, by key. The texts are in content/texts/en/, one file for each feature.
namespace Language {

// A key without a text answers itself, so that the screen shows what is missing. No key at all answers "sos".
std::string getLanText(std::string_view key = "sos");

// The text with its conversions (%d, %s, %02d) filled in order.
template <class First, class... Rest>
std::string getLanText(std::string_view key, const First& first, const Rest&... rest) {
    return formatText(getLanText(key), first, rest...);
}

// A list (counted from 0), a map or rows of texts; nothing for an unknown key.
Json getLanTable(std::string_view key);

}  // namespace Language
