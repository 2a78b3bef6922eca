/*
 * Reads a color from text and blends two colors channel by channel.
 */
#include "engine/base/Color.h"

#include <algorithm>
#include <charconv>
#include <cmath>

std::optional<Color> Color::parse(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return {};
    uint32_t value = 0;
    const char* end = text.data() + text.size();
    // Parsing stops at the first character that is no hexadecimal digit, so "#12345g" is refused
    // here.
    if (std::from_chars(text.data() + 1, end, value, 16).ptr != end) return {};
    // In "#11223380" the last two digits, 80, become the alpha.
    return text.size() == 7 ? hex(value) : hex(value >> 8).withAlpha(uint8_t(value));
}

Color Color::mix(Color from, Color to, double share) {
    const auto channel = [share](int x, int y) {
        // A share outside 0 to 1 may overshoot; the clamp keeps the cast from wrapping.
        return uint8_t(std::clamp(std::lround(x + (y - x) * share), 0L, 255L));
    };
    return {channel(from.r, to.r), channel(from.g, to.g), channel(from.b, to.b), channel(from.a, to.a)};
}
