/*
 * Expands small templates given as strings, with w preset to 40 and a second template at hand, and
 * checks the lines that come out or the message of the mistake.
 */
#include "stage/TempFolder.h"
#include "tools/content/pictures/Templates.h"

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// The lines that `source` gives, joined by blanks, with "hat/tall" at hand to be used.
std::string expanded(std::string_view source) {
    const TempFolder folder;
    folder.write("main.svg", source);
    folder.write("hat/tall.svg", "@param color = 'grey'\n{color}-{w}-{id}");
    std::string lines = Templates(folder.path()).expand("main", {nullptr, {{"w", 40}}}).elements;
    std::ranges::replace(lines, '\n', ' ');
    // Cuts off the blank that the last line break has turned into.
    return lines.substr(0, lines.size() - 1);
}

// With w at 40, 2 + w / 3 * 2 gives 28.6667. The given w also beats the default 1 in @param, so r
// is 20 and @let makes it 21. An unknown name does no harm where && or ? passes it by. @use hands
// down w but not the caller's color, which must be passed.
TEST(ContentTemplates, Expand) {
    const std::pair<const char*, const char*> cases[] = {
        {"M{w - 4 - 6} {2 + w / 3 * 2} {-(w - 40)} {w % 7}", "M30 28.6667 0 5"},
        {"{w >= 40 && !0 ? 'wide' : nothing} {0 && nothing} {'' || 'else'} {'a' + 1 == 'a1'}", "wide 0 else 1"},
        {"{[[1, 2], [3, 4]][1][0]} {1..w / 10} {len(3..1)}", "3 1 2 3 4 0"},
        {"{mix('#000000', '#ff8040', .5)} {lighter('#102030', 0)} {sin(90)}", "#804020 #102030 1"},
        {"{rand(1) == rand(1)} {rand(1, 2) == rand(2, 1)}", "1 0"},
        {"@param w = 1, r = w / 2\n@let r = r + 1\n{r}", "21"},
        {"@for i in 1..3\n  @if i == 1\n a\n  @elif i == 2\n b\n  @else\n c\n  @end\n@end\nd", "a b c d"},
        {"@let color = 'red', hat = 'tall'\n@use hat/{hat}\n@use hat/tall color, w = 7\n{w}", "grey-40-u2 red-7-u3 40"},
        {"a<!-- {not\n@read} -->b", "a b"},
    };
    for (const auto& [source, lines] : cases) EXPECT_EQ(expanded(source), lines) << source;
}

TEST(ContentTemplates, MistakesNameTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"<!--\n-->\n{jaed}", "main.svg:3: unknown name 'jaed'"},
        {"a\n{1 +}", "main.svg:2: expected a value"},
        {"{w", "main.svg:1: expected '}'"},
        {"{w / 0}", "main.svg:1: a number is out of range"},
        {"{[1][1]}", "main.svg:1: [1] has no item 1"},
        {"{darker('red', .1)}", "main.svg:1: 'red' is not a colour"},
        {"{min(1)}", "main.svg:1: no function 'min'"},
        {"@param text", "main.svg:1: unknown name 'text'"},
        {"@if 1\n@use hat/flat\n@end", "main.svg:2: unknown template 'hat/flat'"},
        {"@use hat/tall colour = 1", "main.svg:1: hat/tall has no parameter 'colour'"},
        {"@use hat/tall w = 1 / 0", "hat/tall.svg:2: a number is out of range"},
        {"@use main", "main.svg:1: templates use each other without end"},
        {"a\n@for i in 1..2\nb", "expected the @end of templates/main.svg:2"},
        {"a\n@end", "main.svg:2: @end closes nothing"},
        {"@loop", "main.svg:1: unknown directive"},
    };
    for (const auto& [source, message] : cases)
        EXPECT_THAT([&] { expanded(source); }, ThrowsMessage<DataError>(HasSubstr(message))) << source;
}

}  // namespace
