#include "app/Data/Rules/PlayerName.h"

#include "engine/base/Utf8.h"

std::string setNameRule(std::string_view typed, size_t longest) {
    std::u32string name = Utf8::decode(typed);
    std::erase_if(name,
                  [](char32_t letter) { return letter == ' ' || letter == Utf8::replacement || letter > 0xFFFF; });
    return Utf8::encode(name.substr(0, longest));
}
