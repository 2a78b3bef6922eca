#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/base/Json.h"

std::string formatValues(std::string_view pattern, std::span<const Json> values);

// Fills a pattern from a table with numbers, texts or Json: `formatText("%s has %02d", name, count)`. It knows %d %i
// %x %X %f %g %s and %%, with the flags "-+0", a width and a precision. Patterns and arguments may be wrong without
// harm: a missing argument shows nothing, a spare one is ignored, %d cuts fractions off, a text that is no number
// shows as it is, and any other "%" stays.
template <class... A>
std::string formatText(std::string_view pattern, const A&... args) {
    const Json values[]{Json(args)..., Json()};
    return formatValues(pattern, values);
}
