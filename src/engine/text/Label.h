#pragma once

#include "engine/scene/Node.h"
#include "engine/text/TextBlock.h"

// A text in one style, anchored at its middle. Its `size` is right as soon as any setter returns: that of the text,
// or of its box. An empty text without a box has no size.
class Label : public Node {
public:
    explicit Label(std::string_view text = {}, TextStyle = {});
    Label(std::string_view text, float fontSize, Color color = {}) : Label(text, {.size = fontSize, .color = color}) {}

    const std::string& text() const { return text_; }
    void setText(std::string_view);

    const TextStyle& style() const { return style_; }
    void setStyle(const TextStyle& style) { change(style_, style); }
    void setFontSize(float points) { change(style_.size, points); }
    void setColor(Color color) { change(style_.color, color); }
    void setOutline(Color color, float width) { change(style_.outline, {color, width}); }
    void setGlow(Color color) { change(style_.glow, color); }

    // Wraps at the box's width. With a height of 0 the label is as high as its lines; else what doesn't fit sticks out.
    void setBox(Size box) { change(frame_.box, box); }
    void setAlign(Align align) { change(frame_.align, align); }
    void setVAlign(VAlign align) { change(frame_.vAlign, align); }
    // Takes a smaller font size where the text wouldn't fit its box. In a box without a height it then never wraps.
    void setShrinksToFit(bool shrinks) { change(shrinks_, shrinks); }

    Size textSize() const { return block_.extent(); }  // of the lines, whatever the box
    Rect textBox() const { return block_.lineBox(); }  // around them, in its own space
    size_t lineCount() const { return block_.lineCount(); }
    Point placeOf(size_t character) const { return block_.placeOf(character); }  // its left middle

    void draw(Renderer& renderer, const Paint& paint) override { block_.draw(renderer, paint); }

private:
    template <class T>
    void change(T& setting, const T& value) {
        if (setting == value) return;
        setting = value;
        arrange();
    }
    void arrange();
    void setIn(const TextStyle&);
    bool fits() const;

    std::string text_;
    TextStyle style_;
    TextBlock::Frame frame_;
    bool shrinks_ = false;
    TextBlock block_;
};
