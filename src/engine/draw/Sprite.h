#pragma once

#include "engine/draw/Paint.h"
#include "engine/draw/Picture.h"

// Shows a picture, anchored at its middle. Its picture's size is its size; given another, it stretches or repeats.
class Sprite : public Node {
public:
    explicit Sprite(Picture = {});
    explicit Sprite(std::string_view file);  // a missing file leaves it blank

    void setPicture(Picture);
    void setPicture(std::string_view file);
    const Picture& picture() const { return picture_; }
    const std::string& file() const { return file_; }  // as last asked for; empty for a picture without a name

    // Shows only this area of its picture, counted from the top left, and takes the area's size. While it `repeats`,
    // the area may reach beyond the picture: moving it scrolls the pattern.
    void setRegion(Rect area);

    bool flipX = false, flipY = false;  // the picture alone, not the children
    bool repeats = false;               // tiles instead of stretching
    Blend blend = Blend::normal;

    void draw(Renderer&, const Paint&) override;

protected:
    Paint flipped(const Paint&) const;  // with its flips and its blend
    Picture shownPart() const { return region_ ? picture_.region(*region_) : picture_; }

private:
    void drawTiles(Renderer&, const Paint&) const;

    Picture picture_;
    std::optional<Rect> region_;
    std::string file_;
};
