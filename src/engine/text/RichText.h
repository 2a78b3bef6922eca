#pragma once

#include "engine/scene/Node.h"
#include "engine/text/TextBlock.h"

// Text in several styles with nodes among it, hanging from its top left corner. Its `size` is right as soon as any
// call returns. A line is as high as its tallest part, and all parts are centred on its middle.
class RichText : public Node {
public:
    explicit RichText(float wrapWidth = 0) : RichText(TextBlock::Frame{.box = {wrapWidth, 0}}) {}
    explicit RichText(const TextBlock::Frame&);

    void addText(std::string_view, const TextStyle& = {});  // '\n' breaks the line
    // The node becomes a child and takes the room of all that it shows now.
    template <class T>
    T& addNode(Owned<T> node) {
        T& added = add(std::move(node));
        embed(added);
        return added;
    }
    void clear();

    const std::string& text() const { return text_; }  // of all runs
    Size textSize() const { return block_.extent(); }  // of the lines, whatever the box
    Rect textBox() const { return block_.lineBox(); }  // around them, in its own space
    size_t lineCount() const { return block_.lineCount(); }

    void draw(Renderer& renderer, const Paint& paint) override { block_.draw(renderer, paint); }

private:
    struct Embedded {
        Weak<Node> node;
        size_t index;
        Point offset;  // of its `pos` from the left middle of its room
    };

    void embed(Node&);
    void arrange();

    TextBlock::Frame frame_;
    TextBlock block_;
    std::vector<Embedded> embedded_;
    std::string text_;
};
