#pragma once

#include "engine/draw/Sprite.h"

// The two looks of a picture that stands for something out of reach. Neither reaches the sprite's children.
namespace UISpriteEx {

// Stone grey. While it is on, the sprite shows neither its tint nor its opacity.
inline void darkNode(Node& sprite) {
    sprite.grey = Grey::stone;
}
inline void unDarkNode(Node& sprite) {
    sprite.grey = Grey::none;
}

// A new sprite that is dark already.
inline Owned<Sprite> create(std::string_view file, Point pos = {}) {
    Owned<Sprite> sprite = make<Sprite>(file);
    sprite->pos = pos;
    darkNode(*sprite);
    return sprite;
}

// Its own colours, in the shade.
inline void setDimmed(Node& sprite, bool dimmed) {
    sprite.tint = dimmed ? Color{100, 100, 100} : Color::white;
}

}  // namespace UISpriteEx
