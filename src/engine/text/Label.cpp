/*
 * Lays a label's text out anew whenever a setting really changes. `arrange` first sets it in the
 * style that was asked for, then in ever smaller copies while it doesn't fit. `style_` itself is
 * never shrunk, so a shorter text or a larger box brings the full size back.
 */
#include "engine/text/Label.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float smallestSize = 8;

// Compares the heights of neighbouring ASCII letters. Other characters end a word, so a break
// after a hyphen is no split.
bool splitsAWord(std::string_view text, const TextBlock& block) {
    size_t character = 0;
    bool inWord = false;
    for (const unsigned char byte : text) {
        if ((byte & 0xC0) == 0x80) continue;
        const bool isLetter = byte < 0x80 && std::isalpha(byte);
        if (inWord && isLetter && block.placeOf(character).y != block.placeOf(character - 1).y) return true;
        inWord = isLetter;
        ++character;
    }
    return false;
}

}  // namespace

Label::Label(std::string_view text, TextStyle style) : text_(text), style_(std::move(style)) {
    anchor = {0.5, 0.5};
    arrange();
}

void Label::setText(std::string_view text) {
    if (text == text_) return;
    text_ = text;
    arrange();
}

void Label::arrange() {
    setIn(style_);
    if (!shrinks_) return;
    for (TextStyle smaller = style_; !fits() && smaller.size > smallestSize;) {
        // Rounding down takes off at least a whole point at small sizes: 24 gives 23.28, then 23.
        // At the smallest size the loop ends, fitting or not.
        smaller.size = std::max(smallestSize, std::floor(smaller.size * 0.97f));
        setIn(smaller);
    }
}

void Label::setIn(const TextStyle& style) {
    block_.clear();
    block_.add(text_, style);
    size = block_.arrange(frame_);
}

bool Label::fits() const {
    if (frame_.box.height > 0)
        return textSize().height <= frame_.box.height && (frame_.wrap != Wrap::words || !splitsAWord(text_, block_));
    // Each '\n' allows one more line, so "a\nb" fits in two and a third means that it wrapped.
    return lineCount() <= size_t(std::ranges::count(text_, '\n')) + 1;
}
