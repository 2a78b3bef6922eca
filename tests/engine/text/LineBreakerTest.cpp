/*
 * Checks where text is cut into lines, using items one unit wide so that a width is simply a
 * number of characters.
 */
#include <gtest/gtest.h>

#include "engine/base/Utf8.h"
#include "engine/text/LineBreaker.h"

namespace {

// With every character one point wide; each line ends in '|'.
std::string broken(std::string_view text, float width, Wrap wrap = Wrap::words) {
    // One item per code point, so a line's begin and end fit this string as well.
    const std::u32string codes = Utf8::decode(text);
    std::vector<TextItem> items;
    for (const char32_t code : codes) items.push_back({code, 1});
    std::string lines;
    for (const TextLine& line : breakLines(items, width, wrap)) {
        EXPECT_EQ(line.width, float(line.end - line.begin));
        lines += Utf8::encode(codes.substr(line.begin, line.end - line.begin)) + "|";
    }
    return lines;
}

TEST(LineBreaker, BreaksWhereAReaderExpects) {
    // Spaces at a break vanish, but those at the start stay. A width of 0 means no limit, and a
    // line takes at least one character however narrow it is. A hyphen inside a word allows a
    // break after it, a minus sign doesn't. The Chinese comma may not open a line, so it pulls the
    // character before it along.
    const std::tuple<const char*, float, const char*> cases[] = {
        {"", 5, ""},
        {"no limit at all ", 0, "no limit at all |"},
        {"one two three", 7, "one two|three|"},
        {"one    two", 4, "one|two|"},
        {"one   ", 4, "one|"},
        {"  indented word", 10, "  indented|word|"},
        {"a\n\nb\n", 5, "a||b||"},
        {"one \ntwo", 3, "one|two|"},
        {"an unbreakable", 5, "an|unbre|akabl|e|"},
        {"well-known", 7, "well-|known|"},
        {"HP -200", 5, "HP|-200|"},
        {"Gold x 500", 7, "Gold|x 500|"},
        {"天下大势分久必合", 3, "天下大|势分久|必合|"},
        {"天下大，势", 3, "天下|大，势|"},
        {"得到gold奖励", 5, "得到|gold奖|励|"},
        {"ab", 0.5, "a|b|"},
    };
    for (const auto& [text, width, lines] : cases) EXPECT_EQ(broken(text, width), lines) << text;
    EXPECT_EQ(broken("one two three", 6, Wrap::anywhere), "one tw|o thre|e|");
}

}  // namespace
