/*
 * A color of four eight-bit channels, opaque white by default, that can be tinted by multiplying.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

struct Color {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    // Defined below the struct, since a type is incomplete inside its own body.
    static const Color white, black, clear;
    static constexpr Color hex(uint32_t rgb) { return {uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb)}; }
    static std::optional<Color> parse(std::string_view);  // "#rrggbb" or "#rrggbbaa"
    static Color mix(Color from, Color to, double share);

    constexpr Color withAlpha(uint8_t alpha) const { return {r, g, b, alpha}; }
    // Adding 127 rounds to the nearest value: 128 times 3 gives 511 / 255 = 2, and a factor of 255
    // changes nothing.
    constexpr Color operator*(Color o) const { return {times(r, o.r), times(g, o.g), times(b, o.b), times(a, o.a)}; }
    bool operator==(const Color&) const = default;

    // The product of two channels, with 255 standing for 1.
    static constexpr uint8_t times(uint8_t x, uint8_t y) { return uint8_t((x * y + 127) / 255); }
};

inline constexpr Color Color::white{255, 255, 255}, Color::black{0, 0, 0}, Color::clear{0, 0, 0, 0};
