/*
 * Builds a line with a running x, posX_. The add functions measure a piece and pass it to append,
 * which places it at posX_ and moves posX_ on by the piece's advance. Aligning shifts the pieces
 * but leaves posX_, which stays the width of the line; so a second alignment shifts them once
 * more.
 */
#include "app/Common/Labels/ColorLabel.h"

#include "app/Common/Icons/ComVipNode.h"

namespace {
constexpr Point leftMiddle{0, 0.5};
constexpr int textZ = 100;
}  // namespace

// The advance may be less than the width: a sprite 40 wide with a delta of 5, placed at 100, puts
// the next piece at 135.
template <class T>
T& ColorLabel::append(Owned<T> piece, Point offset, float advance) {
    // The reference is weak, so that shift can pass over a piece that is gone.
    pieces_.emplace_back(*piece);
    piece->tag = BaseTag + static_cast<int>(pieces_.size());
    piece->pos = Point{posX_, 0} + offset;
    posX_ += advance;
    return add(std::move(piece));
}

Label& ColorLabel::addString(const Text& text) {
    auto label = make<Label>(text.text, TextStyle{.font = text.font, .size = text.size, .color = text.color});
    label->anchor = leftMiddle;
    label->z = textZ;
    // Read before the label is moved into append, after which the pointer is empty.
    const float width = label->size.width;
    return append(std::move(label), {0, text.posY}, width);
}

Label& ColorLabel::addStringOutline(const Text& text, Color outlineColor) {
    Label& label = addString(text);
    label.setOutline(outlineColor, 1);
    return label;
}

Sprite& ColorLabel::addSprite(std::string_view file, float deltaX, float deltaY) {
    // The cast holds because addSpriteEx returns the very node it was given. The height is set
    // afterwards, as append writes the whole pos.
    auto& sprite = static_cast<Sprite&>(addSpriteEx(make<Sprite>(file), deltaX));
    sprite.pos.y = deltaY;
    return sprite;
}

Node& ColorLabel::addSpriteEx(Owned<Node> node, float delta) {
    node->anchor = leftMiddle;
    const float width = node->size.width;
    return append(std::move(node), {}, width - delta);
}

Node& ColorLabel::addSpriteWithComStuff(Owned<Node> icon, float delta) {
    // A box of 120 takes 130 points and its middle goes to 65, which leaves 5 free on either side.
    const float width = icon->wholeBox().size.width + 10;
    return append(std::move(icon), {width / 2, 2}, width - delta);
}

ColorLabel& ColorLabel::addColorLb(Owned<ColorLabel> line, float delta) {
    const float width = line->getContentWidth();
    return append(std::move(line), {}, width - delta);
}

ComVipNode& ColorLabel::addVipNode(Owned<ComVipNode> badge, float delta) {
    const float width = badge->colorLabel().getContentWidth();
    return append(std::move(badge), {}, width - delta);
}

void ColorLabel::shift(float left) {
    for (const Weak<Node>& piece : pieces_)
        if (piece) piece->pos.x -= left;
}

void ColorLabel::cleanUp() {
    removeChildren();
    pieces_.clear();
    // Without this the next piece would begin where the old line ended.
    posX_ = 0;
}
