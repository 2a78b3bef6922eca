/*
 * Sets text and nodes in one block and, after each change, moves the nodes to where their gaps
 * came to lie.
 */
#include "engine/text/RichText.h"

RichText::RichText(const TextBlock::Frame& frame) : frame_(frame) {
    anchor = {0, 1};
    passesOpacity = true;
    arrange();
}

void RichText::addText(std::string_view text, const TextStyle& style) {
    block_.add(text, style);
    text_ += text;
    arrange();
}

void RichText::embed(Node& node) {
    const Rect room = node.wholeBox();
    // Measured from the left middle of the visible box, so that a node fits its gap whatever its
    // anchor.
    embedded_.push_back({node, block_.addGap(room.size), node.pos - Point{room.left(), room.center().y}});
    arrange();
}

void RichText::clear() {
    // A node that is already gone is skipped; until then its gap stays.
    for (const Embedded& one : std::exchange(embedded_, {}))
        if (one.node) one.node->remove();
    block_.clear();
    text_.clear();
    arrange();
}

void RichText::arrange() {
    size = block_.arrange(frame_);
    for (const Embedded& one : embedded_)
        if (one.node) one.node->pos = block_.placeOf(one.index) + one.offset;
}
