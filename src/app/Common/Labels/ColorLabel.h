#pragma once

#include "config.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

class ComVipNode;

// One line of coloured texts and small pictures, from its origin to the right and vertically centred on it. Add the
// pieces in reading order, then align once. A piece's `delta` pulls what follows it that many points to the left.
//     line.addString("Costs ", Color_Com2);
//     line.addSprite("IMGUI/Common/diamond.png");
//     line.addString({.text = "40", .size = 28});
//     line.setCenter();
class ColorLabel : public Node {
public:
    static constexpr int BaseTag = 100;  // the first piece is tagged 101

    struct Text {
        std::string text;
        Color color;
        float size = 25;
        float posY = 0;
        std::string font = FONTFAMILYNAME;
    };

    ColorLabel() { passesOpacity = true; }

    Label& addString(const Text&);
    Label& addString(std::string_view text, Color color = {}, float fontSize = 25) {
        return addString({.text = std::string(text), .color = color, .size = fontSize});
    }
    Label& addStringOutline(const Text&, Color outlineColor = Color::black);
    Sprite& addSprite(std::string_view file, float deltaX = 0, float deltaY = 0);
    Node& addSpriteEx(Owned<Node>, float delta = 0);            // takes the room of its own size
    Node& addSpriteWithComStuff(Owned<Node>, float delta = 0);  // an item icon, which lies around its `pos`
    ColorLabel& addColorLb(Owned<ColorLabel>, float delta = 0);
    ComVipNode& addVipNode(Owned<ComVipNode>, float delta = 0);

    // Each call moves the pieces that are there by then.
    void setCenter() { shift(posX_ / 2); }
    void setRight() { shift(posX_); }
    void align(Align side) { shift(roomBefore(posX_, side)); }

    float getContentWidth() const { return posX_; }
    void fitInto(float room) { setScale(posX_ > room ? room / posX_ : 1); }  // a longer line is drawn smaller
    void cleanUp();

private:
    template <class T>
    T& append(Owned<T> piece, Point offset, float advance);
    void shift(float left);

    std::vector<Weak<Node>> pieces_;
    float posX_ = 0;
};
