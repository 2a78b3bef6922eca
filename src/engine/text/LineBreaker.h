#pragma once

#include <span>
#include <vector>

// A character, or a node among characters, as far as breaking lines needs to know it.
struct TextItem {
    static constexpr char32_t embedded = 0xFFFC;

    char32_t code = 0;
    float width = 0;
    float kerning = 0;  // added before it, unless it starts a line
};

// The items from `begin` up to `end`: without the line break, or the blanks at which it was wrapped.
struct TextLine {
    size_t begin = 0, end = 0;
    float width = 0;
};

enum class Wrap {
    words,     // at blanks, after hyphens, between Chinese characters, and inside words that are longer than a line
    anywhere,  // between any two characters
};

// Ends a line at each '\n' and where it would grow wider than `maxWidth` (0: no limit). No items, no lines.
std::vector<TextLine> breakLines(std::span<const TextItem>, float maxWidth, Wrap = Wrap::words);
