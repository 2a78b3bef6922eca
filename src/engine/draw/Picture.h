#pragma once

#include <memory>
#include <string>

#include "engine/base/Geometry.h"

struct Bitmap;
struct Image;

// Something to draw, or a part of it: a cheap handle whose pixels last as long as any copy of it. Small pictures,
// glyphs among them, share textures by themselves when they are drawn. The default is blank: no size, draws nothing.
class Picture {
public:
    Picture() = default;
    explicit Picture(Image);
    Picture(Size, std::string fileBytes);  // decodes them when its pixels are first needed

    Size size() const { return area_.size; }
    explicit operator bool() const { return bitmap_ != nullptr; }
    bool operator==(const Picture&) const = default;

    // `area` is counted from the top left, as in a picture editor, and is cut to what there is.
    Picture region(Rect area) const;
    // From 0 to 1, at a point counted from the lower left; 0 outside.
    float alphaAt(Point) const;

private:
    friend class Pictures;
    friend class Renderer;

    std::shared_ptr<Bitmap> bitmap_;
    Rect area_;
};
