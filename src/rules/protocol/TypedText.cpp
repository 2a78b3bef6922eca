#include "rules/protocol/TypedText.h"

#include <algorithm>

#include "engine/base/Utf8.h"

namespace {

constexpr int lineWeight = 150;

// The characters that pass, each given to `take` until that answers false.
void eachCharacter(std::string_view text, auto take) {
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        const bool passes = Utf8::next(text, at) != Utf8::replacement && at - start < 4;
        if (passes && !take(text.substr(start, at - start))) return;
    }
}

}  // namespace

std::string TypedText::line(std::string_view text) {
    std::string kept;
    int weight = 0;
    eachCharacter(text, [&](std::string_view character) {
        weight += character.size() == 1 ? 3 : int(character.size());
        if (weight > lineWeight) return false;
        kept += character;
        return true;
    });
    return kept;
}

std::string TypedText::text(std::string_view typed, size_t characters) {
    std::string kept;
    eachCharacter(typed, [&](std::string_view character) {
        if (characters == 0) return false;
        --characters;
        kept += character;
        return true;
    });
    return kept;
}
