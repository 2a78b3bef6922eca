/*
 * Filters typed text character by character and cuts it at a limit. `eachCharacter` decodes the
 * text, drops what may not pass and hands on the rest as the original bytes, until its callback
 * answers false. `line` limits by weight; `text` and `name` share `firstOf`, which counts
 * characters.
 */
#include "rules/protocol/TypedText.h"

#include <algorithm>
#include <span>

#include "engine/base/Utf8.h"

namespace {

constexpr int lineWeight = 150;

struct Span {
    char32_t first, last;
};

// Both ends of a span belong to it. Tabs and line breaks fall into the first one, so they are
// dropped from any text and do not count as blanks.
constexpr Span unseen[] = {{0, 0x1F},        {0x7F, 0x9F},     {0xAD, 0xAD},     {0x34F, 0x34F},
                           {0x61C, 0x61C},   {0x115F, 0x1160}, {0x17B4, 0x17B5}, {0x180B, 0x180F},
                           {0x200B, 0x200F}, {0x2028, 0x202E}, {0x2060, 0x206F}, {0x3164, 0x3164},
                           {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}};
constexpr Span blanks[] = {{' ', ' '},       {0xA0, 0xA0},     {0x1680, 0x1680}, {0x2000, 0x200A},
                           {0x202F, 0x202F}, {0x205F, 0x205F}, {0x2800, 0x2800}, {0x3000, 0x3000}};

bool isAmong(std::span<const Span> spans, char32_t letter) {
    return std::ranges::any_of(spans, [=](Span span) { return span.first <= letter && letter <= span.last; });
}

// The characters that pass, each given to `take` until that answers false.
void eachCharacter(std::string_view text, auto take) {
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        // `next` moves `at` past what it read; the loop has no other step.
        const char32_t letter = Utf8::next(text, at);
        // Characters above 0xFFFF are those that take four bytes in UTF-8.
        if (letter == Utf8::replacement || letter > 0xFFFF || TypedText::isUnseen(letter)) continue;
        if (!take(letter, text.substr(start, at - start))) return;
    }
}

std::string firstOf(std::string_view typed, size_t characters, auto fits) {
    std::string kept;
    eachCharacter(typed, [&](char32_t letter, std::string_view character) {
        // Skipped before the count, so a blank in a name uses up nothing: "a b c" with a limit of
        // 2 gives "ab".
        if (!fits(letter)) return true;
        // Tested before the decrement, as an unsigned 0 would wrap around to a huge limit.
        if (characters == 0) return false;
        --characters;
        kept += character;
        return true;
    });
    return kept;
}

}  // namespace

bool TypedText::isUnseen(char32_t letter) {
    return isAmong(unseen, letter);
}

bool TypedText::isBlank(char32_t letter) {
    return isAmong(blanks, letter);
}

std::string TypedText::line(std::string_view text) {
    std::string kept;
    int weight = 0;
    eachCharacter(text, [&](char32_t, std::string_view character) {
        // One byte weighs as much as a three-byte character, so 50 of either reach 150; of
        // two-byte characters 75 fit.
        weight += character.size() == 1 ? 3 : int(character.size());
        if (weight > lineWeight) return false;
        kept += character;
        return true;
    });
    return kept;
}

std::string TypedText::text(std::string_view typed, size_t characters) {
    return firstOf(typed, characters, [](char32_t) { return true; });
}

std::string TypedText::name(std::string_view typed, size_t characters) {
    return firstOf(typed, characters, [](char32_t letter) { return !isBlank(letter); });
}
