#pragma once

// The constants that all screens share.

#include "config.h"
#include "engine/base/Geometry.h"

inline constexpr float GS_SCREEN_WIDTH = CONFIG_SCREEN_WIDTH;
inline constexpr float GS_SCREEN_HEIGHT = CONFIG_SCREEN_HEIGHT;
inline constexpr Point GS_SCREEN_CENTER{GS_SCREEN_WIDTH / 2, GS_SCREEN_HEIGHT / 2};
static_assert(Size{GS_SCREEN_WIDTH, GS_SCREEN_HEIGHT} == designSize);

// How far a scene's content lies above the window's lower edge: 125.25 at 4:3, -41.5 at 2:1. It follows the window.
float SCALEOFFSET();

// Scales of pictures that are stored smaller than they are shown.
inline constexpr float BGScale = 1.31f;
inline constexpr float BGScale750_512 = 1.465f;  // full-screen backgrounds that are 512 points high
inline constexpr float BGScaleCardBody825_512 = 1.336f;
inline constexpr float BGScalebg_01 = 1.311f;
inline constexpr float BGScalebg_05 = 1.403f;  // also "bg_03"

// Z-orders on the running scene.
namespace LAYER_ZODER {
inline constexpr int QuickAlert = 1'000'000;  // toasts, banners, the loading layer
inline constexpr int RulesAlert = 900'000;
}  // namespace LAYER_ZODER

// What lies over every screen of a scene, whenever that screen opens: z-orders in the scene's content, from the back to
// the front. Toasts, rules and network dialogs lie above all of these. No other screen has a z-order of its own.
namespace Over {
inline constexpr int loading = 9000;  // the lowest
inline constexpr int award = 9999;    // received items, a new hero
inline constexpr int unlock = 11'123;
inline constexpr int gift = 12'334;  // flowers and eggs
inline constexpr int tooltip = 20'001;
inline constexpr int blocker = 99'945;
inline constexpr int redGift = 99'999;
inline constexpr int pointer = 100'000;
inline constexpr int story = 100'001;
inline constexpr int interlude = 123'333;
inline constexpr int banner = 1'000'000;  // fight power
inline constexpr int levelUp = 14'423'333;
inline constexpr int marquee = 99'999'999;
inline constexpr int touchView = 100'000'000;
}  // namespace Over

// Where the advice after a lost battle leads: the leader screen, the hero list, the temple, the hero draw.
enum class enJumpType { LeaderStren = 1000, HeroStren, TempleStren, PrayGodStren };
