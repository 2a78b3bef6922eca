#pragma once

#include <span>

#include "engine/base/Files.h"

// A contact sheet as the bytes of a PNG: the pictures below `res` whose names fit one of the patterns
// ("IMGUI/Common/*"), labelled, on paper at the left and on ink at the right. Throws a DataError when none fits.
std::string contactSheet(const Path& res, std::span<const std::string> patterns);
