/*
 * Keeps up to four badges as named children of a node, with names and pictures from one table. The
 * extend functions make a badge that is lacking, even a hidden one, and then set whether it shows;
 * the other functions look it up first. The red and green badges are still, while the two double
 * badges run an endless pulse and can blink on top of it. What a badge remembers lives in its
 * sprite, including the handle of its blink.
 */
#include "app/Common/Icons/UIRedTipEx.h"

#include "engine/draw/Sprite.h"

namespace UIRedTipEx {
namespace {

constexpr int badgeZ = 123;
constexpr double beat = 0.5;  // seconds

struct Look {
    const char* name;
    const char* picture;
};

const Look& lookOf(Badge badge) {
    // Indexed by the value of Badge, so the rows must keep the order of that enum.
    static constexpr Look looks[] = {
        {"redTip", "IMGUI/Common/starRed.png"},
        {"greenTip", "IMGUI/MainCityRes/ShopRes/newShopRes/greenPoint.png"},
        {"haveDoubleTip", "IMGUI/Common/haveDouble.png"},
        {"haveDownTip", "IMGUI/Common/downDouble.png"},
    };
    return looks[static_cast<int>(badge)];
}

// Holds the blink apart from the pulse, so that one can be stopped while the other runs on.
struct BadgeSprite final : Sprite {
    using Sprite::Sprite;
    Handle blink;
};

// A child of that name which is no BadgeSprite counts as none, and findOrAdd then adds a badge
// beside it.
BadgeSprite* find(const Node& node, Badge badge) {
    return dynamic_cast<BadgeSprite*>(node.childByName(lookOf(badge).name));
}

BadgeSprite& findOrAdd(Node& node, Badge badge) {
    if (BadgeSprite* known = find(node, badge)) return *known;
    auto& sprite = node.add<BadgeSprite>(lookOf(badge).picture);
    sprite.name = lookOf(badge).name;
    sprite.z = badgeZ;
    return sprite;
}

Sprite& placeBadge(Node& node, Badge badge, Point pos, float scale) {
    Sprite& sprite = findOrAdd(node, badge);
    sprite.pos = pos;
    sprite.setScale(scale);
    return sprite;
}

Sprite& pulsingBadge(Node& node, Badge badge, Point pos, float scale) {
    // A known badge comes back untouched: running the pulse again would stack a second endless
    // action on it, and a new scale would be overwritten by the first.
    if (BadgeSprite* known = find(node, badge)) return *known;
    Sprite& sprite = placeBadge(node, badge, pos, scale);
    sprite.anchor = {0.586, 0.06};  // the tip of its tail
    sprite.run(forever(seq(scaleTo(beat, 1), scaleTo(beat, 0.8f))));
    return sprite;
}

void setBlinking(BadgeSprite* sprite, bool blinks, Action round) {
    if (!sprite) return;
    if (!blinks) return sprite->blink.stop();
    // A blink under way goes on, since a restart at each update would throw the badge out of its
    // phase.
    if (!sprite->blink.running()) sprite->blink = sprite->run(forever(std::move(round)));
}

}  // namespace

void extend(Node& node, Point pos, bool show, float scale) {
    placeBadge(node, Badge::red, pos, scale).visible = show;
}

void extendGreen(Node& node, Point pos, bool show, float scale) {
    // While red shows, setShow hides a green badge that exists but makes none.
    if (const Node* red = find(node, Badge::red); red && red->visible) return setShow(node, Badge::green, false);
    placeBadge(node, Badge::green, pos, scale).visible = show;
}

void extendHaveDouble(Node& node, Point pos, bool show, float scale) {
    pulsingBadge(node, Badge::haveDouble, pos, scale).visible = show;
}

void extendDownDouble(Node& node, Point pos, bool show, float scale) {
    pulsingBadge(node, Badge::downDouble, pos, scale).visible = show;
}

// A value touches only the badges that it names: going from 2 straight to 1 leaves the have-double
// badge as it was, so pass 0 in between to clear it.
void extendDouble(Node& node, Point pos, int tipIcon) {
    const bool none = tipIcon == 0;
    if (none || tipIcon == 1) {
        // The badge has to be made before its blink is set, because showHideOutDown does nothing
        // without one.
        extendDownDouble(node, pos, !none);
        showHideOutDown(node, !none);
    }
    if (none || tipIcon == 2) {
        extendHaveDouble(node, pos, !none);
        showHideOutHave(node, !none);
    }
}

void setPosition(Node& node, Badge badge, Point pos) {
    if (Node* sprite = find(node, badge)) sprite->pos = pos;
}

void setShow(Node& node, Badge badge, bool show) {
    if (Node* sprite = find(node, badge)) sprite->visible = show;
}

// The two blink in opposite phase, so that they take turns where both lie on one spot.
void showHideOutHave(Node& node, bool blinks) {
    setBlinking(find(node, Badge::haveDouble), blinks, seq(fadeOut(beat), fadeIn(beat)));
}

void showHideOutDown(Node& node, bool blinks) {
    setBlinking(find(node, Badge::downDouble), blinks, seq(fadeIn(beat), fadeOut(beat)));
}

}  // namespace UIRedTipEx
