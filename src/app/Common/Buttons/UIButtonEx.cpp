/*
 * Captions a `Button` and scales it from a resting scale kept apart from the node's own, so that
 * repeated presses don't add up.
 */
#include "app/Common/Buttons/UIButtonEx.h"

namespace {
constexpr float pressedShare = 0.9f;
}

UIButtonEx::UIButtonEx(std::string_view image) : UIButtonEx(image, Caption{}) {}

UIButtonEx::UIButtonEx(std::string_view image, Caption caption) : Button(image), caption_(std::move(caption)) {
    if (image.empty()) throw std::invalid_argument("a button's image must not be empty");
}

void UIButtonEx::init() {
    TextStyle style{.font = caption_.font, .size = caption_.size, .color = caption_.color};
    // The default line size of 3 gives an outline of 5.
    if (caption_.labOutLine) style.outline = {*caption_.labOutLine, caption_.labLinesize + 2};
    style.glow = caption_.enableGlowc4b.value_or(Color::clear);
    setLabel(caption_.text, style);
}

void UIButtonEx::mysetScale(float both) {
    myscale_ = both;
    mysetScaleX(both);
    mysetScaleY(both);
}

void UIButtonEx::pressChanged() {
    const float share = pressed() ? pressedShare : 1;
    // The sign survives: a resting -1 becomes -0.9 while pressed.
    scaleX = myscaleX_ * share;
    scaleY = myscaleY_ * share;
}
