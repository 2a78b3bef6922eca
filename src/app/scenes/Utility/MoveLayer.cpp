/*
 * Lays five pieces of one picture side by side for each of two strips and lets every piece slide
 * left by its own width, again and again.
 */
#include "app/scenes/Utility/MoveLayer.h"

#include <cmath>

#include "engine/draw/Sprite.h"

namespace {
constexpr int piecesPerStrip = 5;
}

void MoveLayer::init() {
    addStrip({1000, 750}, 0, 3);
    addStrip({500, 350}, 1, 2);
}

void MoveLayer::addStrip(Size region, int stripZ, double secondsPerWidth) {
    const float width = region.width;
    for (int i = 0; i < piecesPerStrip; ++i) {
        Sprite& piece = add<Sprite>("testres/mainbg.png");
        piece.setRegion({{}, region});
        piece.anchor = {0, 0};
        piece.pos = {width * i, 0};
        piece.z = stripZ;
        // Counted in whole widths, so that rounding never opens a seam.
        const auto wrap = [&piece, width] {
            // A piece that ends near x = -1000 in the first strip has place -1 and jumps to 4 *
            // 1000, behind the others.
            const float place = std::round(piece.pos.x / width);
            piece.pos.x = width * (place < 0 ? piecesPerStrip - 1 : place);
        };
        piece.run(forever(seq(moveBy(secondsPerWidth, {-width, 0}), call(wrap))));
    }
}
