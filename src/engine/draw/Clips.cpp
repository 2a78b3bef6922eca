/*
 * Works out the shapes that clipping nodes show through, both as geometry for the renderer and as
 * tests for single points.
 */
#include "engine/draw/Clips.h"

#include <algorithm>

#include "engine/base/Services.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Renderer.h"

Rect ScrolledContent::clearPart() const {
    // A few points beyond are the room after the last row.
    const auto fade = [](float beyond) { return std::clamp(beyond - 12, 0.f, 25.f); };
    // Content that goes on for 30 points beyond a side fades over 18 there; up to 12 points give
    // no fade, and 37 or more give the full 25.
    const float left = fade(window.left()), bottom = fade(window.bottom());
    const float right = fade(size.width - window.right()), top = fade(size.height - window.top());
    return {window.origin + Point{left, bottom}, {window.size.width - left - right, window.size.height - bottom - top}};
}

void DiscClip::drawShape(Renderer& renderer, const Paint& paint) const {
    constexpr int segments = 50;
    const auto rim = [this](int segment) {
        // The remainder brings segment 50 back to 0, so the last triangle ends exactly where the
        // first began.
        const float angle = radians(360.f * float(segment % segments) / segments);
        return Corner{Point{std::cos(angle), std::sin(angle)} * (diameter / 2)};
    };
    for (int segment = 0; segment < segments; ++segment)
        renderer.fill(paint, std::array{Corner{}, rim(segment), rim(segment + 1)});
}

// `picture` is declared before `area`, so it is already filled when its size is read; `shape` has
// been moved from by then.
PictureClip::PictureClip(Picture shape) : picture(std::move(shape)), area{-picture.size().center(), picture.size()} {}

PictureClip::PictureClip(std::string_view file) : PictureClip(the<Pictures>().get(file)) {}

void PictureClip::drawShape(Renderer& renderer, const Paint& paint) const {
    renderer.draw(paint, picture, area);
}

bool PictureClip::insideShape(Point point) const {
    if (!area.contains(point)) return false;
    const Point from = point - area.origin;
    const Size texels = picture.size();
    // Scales from the area to the picture: 50 points into an area 200 wide is texel 25 of a
    // picture 100 wide.
    return picture.alphaAt({from.x * texels.width / area.size.width, from.y * texels.height / area.size.height}) >
           alphaThreshold;
}
