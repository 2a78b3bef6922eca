#pragma once

#include "engine/draw/Paint.h"
#include "engine/draw/Picture.h"

// Shows what it holds, and lets it be touched, only inside a shape around its origin. For a rectangle any node will
// do: see `Node::clips`.
class ShapedClip : public Node {
public:
    ShapedClip() { clips = true; }

    bool inverted = false;         // only outside the shape
    float alphaThreshold = 0.05f;  // the shape is where it is more opaque than this

    bool insideClip(Point local) const final { return insideShape(local) != inverted; }

    virtual Rect bounds() const = 0;
    virtual void drawShape(Renderer&, const Paint&) const = 0;

private:
    virtual bool insideShape(Point) const = 0;
};

// What a list scrolls: it fades out towards each side on which it goes on beyond the list's window.
class ScrolledContent final : public Node {
public:
    ScrolledContent() { clips = passesOpacity = true; }

    Rect window;  // in its own space

    Rect clearPart() const;                                 // of the window
    bool insideClip(Point) const override { return true; }  // the list minds the window
};

class DiscClip : public ShapedClip {
public:
    explicit DiscClip(float discDiameter) : diameter(discDiameter) {}

    float diameter;

    Rect bounds() const override { return {{-diameter / 2, -diameter / 2}, {diameter, diameter}}; }
    void drawShape(Renderer&, const Paint&) const override;

private:
    bool insideShape(Point point) const override { return point.length() <= diameter / 2; }
};

// Its shape is a picture's opaque part.
class PictureClip : public ShapedClip {
public:
    explicit PictureClip(Picture);
    explicit PictureClip(std::string_view file);

    Picture picture;
    Rect area;  // that the picture is stretched over; at first its own size, centred on the origin

    Rect bounds() const override { return area; }
    void drawShape(Renderer&, const Paint&) const override;

private:
    bool insideShape(Point) const override;
};
