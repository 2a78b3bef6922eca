#pragma once

#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Files.h"
#include "engine/base/Geometry.h"

// Pixels in memory, as in a file: the top row first, colours not multiplied by their alpha. Any thread may use one.
struct Image {
    static constexpr int longestSide = 8192;

    int width = 0, height = 0;
    std::vector<Color> pixels;

    Image() = default;
    Image(int columns, int rows, Color fill = Color::clear);

    // A PNG or JPEG file's bytes, told apart by their content.
    static Result<Image> decode(std::string_view bytes);
    static Result<Size> measure(std::string_view bytes);  // by the header alone
    std::string toPng() const;
    std::string toJpeg() const;
    Status savePng(const Path& path) const { return writeFile(path, toPng()); }

    bool empty() const { return pixels.empty(); }
    Color& at(int column, int row) { return pixels[size_t(row) * size_t(width) + size_t(column)]; }
    Color at(int column, int row) const { return pixels[size_t(row) * size_t(width) + size_t(column)]; }
    // Counted from the lower left, as nodes are placed. Clear outside the image.
    Color colorAt(Point) const;
};
