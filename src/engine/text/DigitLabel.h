#pragma once

#include "engine/draw/Picture.h"
#include "engine/scene/Node.h"

// A number in painted digits, anchored at its middle. The strip holds glyphs of one size side by side, in ASCII order
// from `first` on; a character that it lacks leaves a gap.
class DigitLabel : public Node {
public:
    DigitLabel(std::string_view strip, Size glyph, char first = '0', std::string_view text = {});

    const std::string& text() const { return text_; }
    void setText(std::string_view);

    void draw(Renderer&, const Paint&) override;

private:
    Picture strip_;
    Size glyph_;
    char first_;
    std::string text_;
};
