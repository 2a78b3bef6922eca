/*
 * Breaks items into lines greedily, in one walk per line. `firstLine` adds up widths, remembers
 * the latest place where a break is allowed and goes back to it once an item overflows.
 * `breakLines` repeats this from where the last line said the next begins.
 */
#include "engine/text/LineBreaker.h"

#include <optional>
#include <string_view>

namespace {

// So that a text still fits when it is wrapped at its own measured width.
constexpr float slack = 0.01f;

bool isBlank(char32_t code) {
    return code == ' ' || code == 0x3000;
}

// Scripts that are written without blanks, and embedded nodes.
bool standsAlone(char32_t code) {
    return (code >= 0x2E80 && code <= 0x9FFF) || (code >= 0xF900 && code <= 0xFAFF) ||
           (code >= 0xFF00 && code <= TextItem::embedded) || code >= 0x1F000;
}

// A blank allows a break whatever follows. A hyphen does so only before letters and beyond, so
// "well-known" may part but "3-4" may not. Otherwise an opening mark can't end a line, nor a
// closing one begin it.
bool mayBreak(char32_t before, char32_t after, Wrap wrap) {
    constexpr std::u32string_view opening = U"([“‘（《「『【", closing = U")],.!?:;%”’）》」』】，。、！？：；…";
    if (wrap == Wrap::anywhere || isBlank(before)) return true;
    if (before == '-' && after >= 'A') return true;
    return (standsAlone(before) || standsAlone(after)) && opening.find(before) == opening.npos &&
           closing.find(after) == closing.npos;
}

// A count stays with its sign, as in "Gold x 500".
bool isCount(std::span<const TextItem> items, size_t begin, size_t at) {
    // In "Gold x 500" this holds for the 5, so the last break stays before the x and "x 500" moves
    // down whole. The test on `begin` keeps the look back within the line.
    return at >= begin + 3 && items[at].code >= '0' && items[at].code <= '9' && isBlank(items[at - 1].code) &&
           items[at - 2].code == 'x' && isBlank(items[at - 3].code);
}

struct Break {
    TextLine line;
    size_t next;  // where the following line begins
};

Break firstLine(std::span<const TextItem> items, size_t begin, float maxWidth, Wrap wrap) {
    // `whole` counts trailing blanks and `trimmed` stops at the last visible item; a wrapped line
    // ends as `trimmed`.
    TextLine whole{begin, begin}, trimmed = whole;
    std::optional<Break> last;
    for (size_t i = begin; i < items.size() && items[i].code != '\n'; ++i) {
        const TextItem& item = items[i];
        const float width = whole.width + (i > begin ? item.kerning : 0) + item.width;
        const bool blank = isBlank(item.code);
        // A line must hold something visible before it can wrap, so each takes at least one item
        // and the walk moves on even when a single item is too wide. Blanks never cause a wrap.
        if (maxWidth > 0 && !blank && trimmed.end > begin) {
            if (mayBreak(items[i - 1].code, item.code, wrap) && !isCount(items, begin, i)) last = {trimmed, i};
            // With items 10 wide and a limit of 50, "ab cdefg" overflows at the e and returns to
            // the break before the c: the line is "ab", 20 wide. Without such a break the word is
            // cut here.
            if (width > maxWidth + slack) return last.value_or(Break{trimmed, i});
        }
        whole = {begin, i + 1, width};
        if (!blank) trimmed = whole;
    }
    // The extra 1 steps over the '\n', or past the end to stop the caller.
    return {maxWidth > 0 && whole.width > maxWidth + slack ? trimmed : whole, whole.end + 1};
}

}  // namespace

std::vector<TextLine> breakLines(std::span<const TextItem> items, float maxWidth, Wrap wrap) {
    std::vector<TextLine> lines;
    // `begin` may equal the size: after "a\n" it is 2, which yields the empty last line.
    for (size_t begin = 0; !items.empty() && begin <= items.size();) {
        const Break found = firstLine(items, begin, maxWidth, wrap);
        lines.push_back(found.line);
        begin = found.next;
    }
    return lines;
}
