/*
 * Draws a picture in up to nine pieces. The same function cuts columns and rows into three bands,
 * and each pair of them gives a region of the picture and a box in the node. The cut is worked out
 * anew at every draw, so a changed size, picture or inset needs no further call.
 */
#include "engine/draw/NinePatch.h"

#include "engine/base/Services.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Renderer.h"

namespace {

// One of the three parts along a side: where it lies in the picture, and where in the node.
struct Band {
    float from, length;
    float shownFrom, shownLength;
};

// With borders of 10, a picture of 30 shown at 50 keeps its borders at 0 and 40, and stretches the
// 9 texels from 10.5 over the 30 between them.
std::array<Band, 3> bands(float first, float last, float whole, float shown) {
    first = std::clamp(first, 0.f, whole);
    // The second border gets what the first has left, so the middle is never negative.
    last = std::clamp(last, 0.f, whole - first);
    // Borders of 10 and 10 in a space of 15 shrink by 0.75 to 7.5 each, and nothing is left for
    // the middle.
    const float shrink = first + last > shown ? shown / (first + last) : 1;
    // Stretched between the middles of its outer texels, so that the borders don't smear into it.
    const float middle = whole - first - last, shownMiddle = shown - (first + last) * shrink;
    const float kept = shownMiddle > middle ? std::max(middle - 1, 0.01f) : middle;
    return {{{0, first, 0, first * shrink},
             {first + (middle - kept) / 2, kept, first * shrink, shownMiddle},
             {whole - last, last, shown - last * shrink, last * shrink}}};
}

}  // namespace

NinePatch::NinePatch(std::string_view file, Size wanted, std::optional<Insets> borders) : insets(borders) {
    anchor = {0.5, 0.5};
    // Before the picture, which would otherwise give the node its own size.
    size = wanted;
    setPicture(file);
}

void NinePatch::setPicture(Picture picture) {
    picture_ = std::move(picture);
    if (size == Size()) size = picture_.size();
    file_.clear();
}

void NinePatch::setPicture(std::string_view file) {
    std::string name(file);  // it may be a view of `file_`
    setPicture(the<Pictures>().get(name));
    // Last, since the call above clears it.
    file_ = std::move(name);
}

void NinePatch::setCenter(Rect area) {
    const Size whole = picture_.size();
    // With a picture 30 high, an area from 8 with a height of 10 leaves 8 above and 12 below. The
    // picture must be set before this.
    insets = {area.origin.x, area.origin.y, whole.width - area.right(),
              whole.height - area.origin.y - area.size.height};
}

void NinePatch::draw(Renderer& renderer, const Paint& paint) {
    if (!picture_ || Rect{{}, size}.empty()) return;
    const Size whole = picture_.size();
    const Size third{std::floor(whole.width / 3), std::floor(whole.height / 3)};
    const Insets borders = insets.value_or(Insets{third.width, third.height, third.width, third.height});
    const auto columns = bands(borders.left, borders.right, whole.width, size.width);
    for (const Band& row : bands(borders.top, borders.bottom, whole.height, size.height)) {
        for (const Band& column : columns) {
            // Bands count from the top, the node from its bottom: in a height of 50, a top row of
            // 10 begins at 40.
            const Rect box{{column.shownFrom, size.height - row.shownFrom - row.shownLength},
                           {column.shownLength, row.shownLength}};
            if (box.empty()) continue;
            renderer.draw(paint, picture_.region({{column.from, row.from}, {column.length, row.length}}), box);
        }
    }
}
