#pragma once

#include "engine/draw/Picture.h"
#include "engine/scene/Node.h"

// The widths of a picture's borders.
struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;
};

// A picture that takes any size with its corners unchanged, anchored at its middle. Too small for its borders, it
// shrinks them.
class NinePatch : public Node {
public:
    // Without a size it takes its picture's.
    explicit NinePatch(std::string_view file = {}, Size = {}, std::optional<Insets> = {});

    void setPicture(Picture);  // keeps the size, when it has one
    void setPicture(std::string_view file);
    const Picture& picture() const { return picture_; }
    const std::string& file() const { return file_; }

    std::optional<Insets> insets;  // none: a third of the picture on each side
    void setCenter(Rect area);     // the insets by the part that stretches, counted from the top left

    void draw(Renderer&, const Paint&) override;

private:
    Picture picture_;
    std::string file_;
};
