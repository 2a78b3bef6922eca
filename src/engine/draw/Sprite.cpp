/*
 * Draws a picture, an area of it or a repeating pattern over the node's box. A new picture sets
 * the node's size and drops the earlier region and file name, so a region or another size has to
 * be set after it. Stretched or tiled, what is drawn takes its flips and its blend from `flipped`.
 */
#include "engine/draw/Sprite.h"

#include "engine/base/Services.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Renderer.h"

Sprite::Sprite(Picture picture) {
    anchor = {0.5, 0.5};
    setPicture(std::move(picture));
}

Sprite::Sprite(std::string_view file) : Sprite() {
    setPicture(file);
}

void Sprite::setPicture(Picture picture) {
    picture_ = std::move(picture);
    size = picture_.size();
    region_.reset();
    file_.clear();
}

void Sprite::setPicture(std::string_view file) {
    std::string name(file);  // it may be a view of `file_`
    setPicture(the<Pictures>().get(name));
    // Last, because setting the picture clears it.
    file_ = std::move(name);
}

void Sprite::setRegion(Rect area) {
    region_ = area;
    size = area.size;
}

Paint Sprite::flipped(const Paint& paint) const {
    if (!flipX && !flipY) return paint.blended(blend);
    // Mirrors within the box: at a width of 40, x = 10 goes to 30. Without the shift the picture
    // would land beside its box.
    const Affine mirror{
        .a = flipX ? -1.f : 1.f, .d = flipY ? -1.f : 1.f, .tx = flipX ? size.width : 0, .ty = flipY ? size.height : 0};
    return paint.placed(mirror).blended(blend);
}

void Sprite::draw(Renderer& renderer, const Paint& paint) {
    if (repeats) return drawTiles(renderer, flipped(paint));
    if (region_) return renderer.draw(flipped(paint), shownPart(), {{}, size});
    renderer.draw(flipped(paint), picture_, {{}, size});
}

// Works in the pattern's space, where y grows downwards, and only on the tiles that can be seen.
void Sprite::drawTiles(Renderer& renderer, const Paint& paint) const {
    const Point start = region_ ? region_->origin : Point();
    const Affine toPattern{.d = -1, .tx = start.x, .ty = start.y + size.height}, fromPattern = toPattern.inverse();
    const Rect seen = toPattern(Rect{{}, size}.intersected(paint.toWorld.inverse()(renderer.view())));
    if (!picture_ || seen.empty()) return;
    const Size tile = picture_.size();
    for (double row = std::floor(seen.bottom() / tile.height); row * tile.height < seen.top(); ++row) {
        for (double column = std::floor(seen.left() / tile.width); column * tile.width < seen.right(); ++column) {
            const Point corner{column * tile.width, row * tile.height};
            // Tiles at the border are cut to what is seen. If that starts at 70 and tiles are 32
            // wide, the first column is 2, at 64, and shows from its texel 6 on.
            const Rect part = seen.intersected({corner, tile});
            renderer.draw(paint, picture_.region({part.origin - corner, part.size}), fromPattern(part));
        }
    }
}
