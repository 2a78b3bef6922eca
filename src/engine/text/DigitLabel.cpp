/*
 * Draws text by cutting each character's glyph from a strip picture; `setText` fixes the size that
 * the anchor works with.
 */
#include "engine/text/DigitLabel.h"

#include "engine/base/Services.h"
#include "engine/base/Utf8.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Renderer.h"

DigitLabel::DigitLabel(std::string_view strip, Size glyph, char first, std::string_view text)
    : strip_(the<Pictures>().get(strip)), glyph_(glyph), first_(first) {
    anchor = {0.5, 0.5};
    setText(text);
}

void DigitLabel::setText(std::string_view text) {
    text_ = text;
    // Counts characters, not bytes, to match the steps of the pen in `draw`.
    size = {glyph_.width * float(Utf8::length(text_)), glyph_.height};
}

void DigitLabel::draw(Renderer& renderer, const Paint& paint) {
    Point pen;
    for (size_t at = 0; at < text_.size(); pen.x += glyph_.width) {
        // With '0' first and glyphs 20 wide, '7' starts at 140. Characters outside the strip are
        // skipped, but the loop still moves the pen.
        const float left = float(int(Utf8::next(text_, at)) - first_) * glyph_.width;
        if (left < 0 || left >= strip_.size().width) continue;
        const Picture glyph = strip_.region({{left, 0}, glyph_});
        renderer.draw(paint, glyph, {pen, glyph.size()});
    }
}
