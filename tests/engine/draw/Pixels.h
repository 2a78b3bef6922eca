/*
 * Helpers for tests that look at pixels. They build small pictures from a function of column and
 * row, place nodes, and compare probed points of a shot with expected colours, allowing for
 * rounding in drawing.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/draw/Picture.h"
#include "stage/Stage.h"

inline constexpr Color red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, yellow{255, 255, 0};

// Googletest finds this by its name when a comparison fails. The plus turns the bytes into
// numbers, which would otherwise print as characters.
inline void PrintTo(Color c, std::ostream* out) {
    *out << "(" << +c.r << ", " << +c.g << ", " << +c.b << ")";
}

// Up to 3 of 255 may differ in each channel, and alpha isn't compared at all.
MATCHER_P(LooksLike, wanted, "") {
    return std::abs(arg.r - wanted.r) <= 3 && std::abs(arg.g - wanted.g) <= 3 && std::abs(arg.b - wanted.b) <= 3;
}

struct Probe {
    Point at;
    Color color;
};

inline void expectPixels(const Image& shot, std::initializer_list<Probe> probes) {
    for (const auto& [at, color] : probes)
        EXPECT_THAT(shot.colorAt(at), LooksLike(color)) << "at " << at.x << ", " << at.y;
}

inline Image imageOf(int width, int height, const std::function<Color(int column, int row)>& pixel) {
    Image image(width, height);
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) image.at(column, row) = pixel(column, row);
    return image;
}

// Red and green above blue and yellow.
inline Image quarters(int side = 40) {
    return imageOf(side, side, [half = side / 2](int column, int row) {
        return row < half ? (column < half ? red : green) : (column < half ? blue : yellow);
    });
}

// The position is set after the node was added, so its init can't rely on it.
template <class T, class... A>
T& addAt(Node& parent, Point pos, A&&... args) {
    T& node = parent.add<T>(std::forward<A>(args)...);
    node.pos = pos;
    return node;
}
