#pragma once

#include <algorithm>
#include <array>

#include "engine/base/Color.h"

// Colours by a number that is counted from 1. A number beyond either end takes the colour of that end.
template <int count>
struct ColorTable {
    std::array<Color, count> colors;

    constexpr Color operator[](int64_t number) const { return colors[std::clamp<int64_t>(number, 1, count) - 1]; }
};

namespace QualityColor {
inline constexpr Color white{255, 255, 255}, green{0, 255, 0}, blue{0, 200, 255}, purple{255, 0, 255};
inline constexpr Color gold{255, 200, 0}, yellow{255, 255, 0}, orange{255, 130, 0};

// Names and labels by quality.
inline constexpr ColorTable<6> StageColor{{white, green, blue, purple, gold, yellow}};
inline constexpr ColorTable<6> WeaponStageColor{{white, green, blue, purple, gold, orange}};
// Heroes' names by stage.
inline constexpr ColorTable<15> HeroStageColor{
    {white, green, blue, purple, purple, purple, purple, purple, purple, gold, gold, gold, gold, gold, gold}};
}  // namespace QualityColor

using QualityColor::HeroStageColor;
using QualityColor::StageColor;
using QualityColor::WeaponStageColor;

// The outline of the caption on "IMGUI/Common/anniu1.png" to "anniu6.png".
inline constexpr ColorTable<6> AnniuOLColor{
    {Color{20, 120, 0}, {0, 70, 150}, {120, 0, 0}, {47, 133, 0}, {150, 60, 0}, {90, 90, 90}}};

// What code needs of content/palette.json. Layouts have their styles.
namespace Palette {
inline constexpr Color ink = Color::hex(0x231a17), aside = Color::hex(0xdcc79b), goldLight = Color::hex(0xfbe9a9);
inline constexpr Color vermilion = Color::hex(0xc53d2a);               // stress on paper
inline constexpr Color good{162, 255, 0}, bad = Color::hex(0xff6a55);  // on ink: enough or full; too little
}  // namespace Palette

// The text of story dialogues.
inline constexpr Color Color_Com2{98, 56, 32};

// The frame behind the hero lists of the team set-up screens.
inline constexpr char IMG_PNINE[] = "IMGUI/Common/nineP.png";
