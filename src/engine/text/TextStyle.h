#pragma once

#include <string>

#include "engine/base/Color.h"
#include "engine/base/Geometry.h"

struct Outline {
    Color color = Color::black;
    float width = 0;  // in points; 0: none

    bool operator==(const Outline&) const = default;
};

struct Shadow {
    Color color = Color::clear;
    Point offset{2, -2};

    bool operator==(const Shadow&) const = default;
};

// How characters look. Outline, glow and shadow take no room: they reach beyond a label's box.
struct TextStyle {
    std::string font;  // empty: the standard font
    float size = 24;
    Color color;
    Outline outline;
    Color glow = Color::clear;
    Shadow shadow;

    bool operator==(const TextStyle&) const = default;
};

enum class Align { left, center, right };
enum class VAlign { top, center, bottom };

// The part of spare room that lies to the left of a text, or above it.
constexpr float roomBefore(float spare, Align align) {
    return align == Align::left ? 0 : align == Align::center ? spare / 2 : spare;
}
constexpr float roomBefore(float spare, VAlign align) {
    return align == VAlign::top ? 0 : align == VAlign::center ? spare / 2 : spare;
}
