/*
 * Feeds patterns and values to the formatter and compares whole texts, first for proper patterns
 * and then for ones that don't fit their arguments, which must still give a text.
 */
#include <gtest/gtest.h>

#include "engine/base/Format.h"

namespace {

struct Case {
    std::string pattern;
    std::vector<Json> values;
    std::string text;
};

void expectAll(const std::vector<Case>& cases) {
    for (const auto& [pattern, values, text] : cases) EXPECT_EQ(formatValues(pattern, values), text) << pattern;
}

TEST(Format, FillsFields) {
    // Precision on a text counts characters and not bytes: "%.2s" keeps two Chinese characters of
    // three bytes each.
    expectAll({
        {"%s has %d", {"Guan Yu", 12}, "Guan Yu has 12"},
        {"%02d:%0.2d:%.2d", {5, 7, 123}, "05:07:123"},
        {"%04d|%4d|%-4d|%+d", {-5, -5, 5, 5}, "-005|  -5|5   |+5"},
        {"%.1f%% %f %.0f %06.2f", {12.26, 1, 2.7, -1.5}, "12.3% 1.000000 3 -01.50"},
        {"%.4f %g", {1.0001, 0.5}, "1.0001 0.5"},
        {"%02x%02X", {10, 255}, "0aFF"},
        {"%d", {INT64_MIN}, "-9223372036854775808"},
        {"%s %s %5s %.2s", {2.0, 0.25, "ab", "关云长"}, "2 0.25    ab 关云"},
    });
    EXPECT_EQ(formatText("%d %s %s %s", size_t(3), std::string("a"), std::string_view("b"), Json("c")), "3 a b c");
}

TEST(Format, BearsWrongPatternsAndArguments) {
    // Missing values become empty and surplus ones are ignored. Inserted text isn't scanned again,
    // and a huge width is cut to 99.
    expectAll({
        {"%d and %s", {1}, "1 and "},
        {"%d", {1, 2}, "1"},
        {"%d %d %d %.1f", {2.9, "17", "many", "0.25x"}, "2 17 many 0.25x"},
        {"50% damage, %d%", {3}, "50% damage, 3%"},
        {"%n%p%*d%1$s%", {1}, "%n%p%*d%1$s%"},
        {"%s%d", {"%d", 1}, "%d1"},
        {"%99999999999999999999d", {1}, std::string(98, ' ') + "1"},
    });
    // 1e308 has 309 digits before the point, and the precision is cut to 99.
    EXPECT_EQ(formatText("%.999f", 1e308).size(), 309 + 1 + 99);
}

}  // namespace
