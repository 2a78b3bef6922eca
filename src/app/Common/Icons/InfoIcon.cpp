/*
 * Gives icons a long press, a tooltip and a glow. A press starts a timer, and if the finger has
 * kept still when it runs out, `longCall_` runs, by default `showTooltip`. The tooltip hangs in
 * the running scene's content, not in the icon, and goes when the press ends or the finger moves
 * away.
 */
#include "app/Common/Icons/InfoIcon.h"

#include <algorithm>
#include <cmath>

#include "CommDef.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "engine/base/Format.h"
#include "engine/draw/Sprite.h"
#include "engine/figure/Figure.h"
#include "engine/scene/Director.h"

namespace {

constexpr double longPress = 0.3;  // seconds
constexpr float travel = 10;

// The middle of the tooltip's top edge: above the icon where there is room, else below it.
Point placeBeside(Point icon, Size tip) {
    // Keeps the whole width on screen: a tip 200 wide over an icon at x 30 is centred on 100.
    Point place{std::min(std::max(icon.x, tip.width / 2), designSize.width - tip.width / 2),
                icon.y + tip.height + InfoIcon::side / 2};
    const float cutOff = std::max(0.f, -SCALEOFFSET());  // by a flat window, above and below
    if (place.y > designSize.height - cutOff)
        place.y = std::max(place.y - tip.height - InfoIcon::side, cutOff + tip.height);
    return place;
}

}  // namespace

void InfoIcon::addLongCall(Callback<> action) {
    longCall_ = action ? std::move(action) : [this] { showTooltip(); };
}

void InfoIcon::pressChanged() {
    // Runs for press and release alike, so neither timer nor tooltip outlasts a touch.
    longTimer_.stop();
    closeTooltip();
    if (!pressed() || !longCall_) return;
    longTimer_ = after(longPress, [this] {
        if (!travelled()) longCall_();
    });
}

void InfoIcon::touchMoved(const Touch& finger) {
    TapControl::touchMoved(finger);
    if (std::abs(finger.travel().x) > travel || std::abs(finger.travel().y) > travel) closeTooltip();
}

void InfoIcon::showTooltip() {
    Owned<Node> tooltip = makeTooltip();
    if (!tooltip) return;
    // Only once there is a tooltip; without one the tap still counts.
    forgoClick();
    Node& content = the<Director>().running().content();
    tooltip->pos = placeBeside(toNode(content, {}), tooltip->size);
    tooltip->z = Over::tooltip;
    tooltip_ = content.add(std::move(tooltip));
}

void InfoIcon::closeTooltip() {
    // `tooltip_` is not reset, so it has to test false by itself once its node is gone.
    if (tooltip_) tooltip_->remove();
}

void InfoIcon::setPictureOr(Sprite& sprite, std::string_view file, std::string_view standIn) {
    sprite.setPicture(file);
    if (!sprite.picture()) sprite.setPicture(standIn);
}

std::string InfoIcon::framePicture(int quality) {
    // 0 gives scase1, and 9 gives scase6.
    return formatText("IMGUI/Stuff/StuffCase/scase%d.png", std::clamp(quality, 1, 6));
}

void InfoIcon::showGlow(bool lit, float scale) {
    if (!lit && glow_) glow_->remove();
    if (!lit) return;
    // A glow already lit keeps playing and only takes the new scale.
    if (!glow_) {
        auto& glow = add<Figure>(ArmatureFile::ui("redbag"));
        glow.name = "glow";
        glow.z = 5;
        glow.play("redbag", Figure::Loop::forever);
        glow_ = glow;
    }
    glow_->setScale(scale);
}
