#pragma once

#include <string>

#include "engine/base/Files.h"

struct PixelSize {
    int width = 0, height = 0;
};

// Whether a drawing may reach the edges of its picture, where it is cut off.
enum class Edges { any, clear };

struct RasterOptions {
    Edges edges = Edges::any;
    Path pictures;  // <image> elements may name files below it
};

// Draws SVG elements on a canvas of that size and returns the bytes of the file `name`: JPEG for ".jpg", else PNG.
// Malformed SVG, or paint on an edge that is to stay clear, throws a DataError.
std::string rasterize(std::string_view elements, PixelSize, std::string_view name, const RasterOptions& = {});
// Zero for a file that is no picture.
PixelSize sizeOfPicture(const Path&);
