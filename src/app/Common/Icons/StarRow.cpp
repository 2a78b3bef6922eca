/*
 * Shows a rank on a row of star sprites by switching their visibility, picture and x. showStar
 * does the work, and showStarNoParticle is the same with the sparkles off. showUpStar stands
 * apart: it changes visibility and pictures only, and leaves places and children alone.
 */
#include "app/Common/Icons/StarRow.h"

#include <algorithm>

#include "engine/draw/Sprite.h"
#include "engine/figure/Particles.h"

namespace {

constexpr int tier = 5;
constexpr std::string_view litStar = "IMGUI/Common/star_01.png";
constexpr std::string_view darkStar = "IMGUI/Common/star_02.png";
constexpr std::string_view upperStar = "IMGUI/Common/star_03.png";

// The step is the distance of the first two stars, which the move preserves, so repeated calls
// agree. With 3 shown, a step of 40 and x = 0 they go to -40, 0 and 40; hidden stars continue to
// the right.
void centre(const StarRow& stars, int shown, float x) {
    if (stars.size() < 2) return;
    const float step = stars[1]->pos.x - stars[0]->pos.x;
    for (int i = 0; Sprite * star : stars) star->pos.x = x + step * (float(i++) - float(shown - 1) / 2);
}

}  // namespace

void ComFunc::showStar(const StarRow& stars, int count, const StarLook& look) {
    const bool upper = count > tier;
    // A count of 7 gives 2 upper stars, 12 is cut to 5, and a negative count shows none.
    const int shown = std::clamp(upper ? count - tier : count, 0, tier);
    for (int i = 0; Sprite * star : stars) {
        // Sparkles of an earlier call are children of a star and would pile up if they stayed.
        star->removeChildren();
        star->visible = i++ < shown;
        star->setPicture(look.dark ? darkStar : upper ? upperStar : litStar);
    }
    if (look.centreX) centre(stars, shown, *look.centreX);
    if (!upper || !look.sparkles || stars.empty()) return;
    Sprite& first = *stars.front();
    // The sparkles hang on the first star, so their place is converted from the row's space into
    // that star's own.
    first.add<Particles>("Particle/stars-grayscale.plist").pos =
        first.toParent().inverse()(Point{look.centreX.value_or(0), first.pos.y});
}

void ComFunc::showStarNoParticle(const StarRow& stars, int count, bool dark, std::optional<float> centreX) {
    showStar(stars, count, {.dark = dark, .sparkles = false, .centreX = centreX});
}

void ComFunc::showUpStar(const StarRow& stars, int count) {
    for (int i = 0; Sprite * star : stars) {
        star->visible = true;
        star->setPicture(i++ < count ? litStar : darkStar);
    }
}
