#pragma once

#include <string>

#include "engine/base/Files.h"

struct PixelSize {
    int width = 0, height = 0;
};

// Draws SVG elements on a canvas of that size and returns the bytes of the file `name`: JPEG for ".jpg", else PNG.
// <image> elements may name files below `pictures`. Malformed SVG throws a DataError.
std::string rasterize(std::string_view elements, PixelSize, std::string_view name, const Path& pictures = {});
// Zero for a file that is no picture.
PixelSize sizeOfPicture(const Path&);
