/*
 * Draws a button as one sprite with an optional label on it, and turns presses into a changed look
 * and long presses. The picture names and `caption_` outlive the sprite: `rebuildSprite` makes a
 * new one from them, and `setText` its label. `TapControl` decides on clicks, while `pressChanged`
 * hears each press and release. The sprite exists from `init` on, so methods that draw on it must
 * come later.
 */
#include "app/Common/Buttons/QVButton.h"

#include <stdexcept>

#include "app/Common/Icons/UISpriteEx.h"
#include "config.h"
#include "engine/base/Services.h"
#include "engine/draw/Pictures.h"

namespace {
constexpr double longPressSeconds = 0.3;
constexpr float thinOutline = 2;
}  // namespace

QVButton::QVButton(std::string_view image) : QVButton(image, Caption{}) {}

QVButton::QVButton(std::string_view image, Caption caption) : QVButton(image, image) {
    if (image.empty()) throw std::invalid_argument("a button's image must not be empty");
    caption_ = std::move(caption);
}

QVButton::QVButton(std::string_view imgNormal, std::string_view imgSelected)
    : TapControl({.wakeSeconds = 0.15, .travel = 10, .touch = TouchMode::swallows}),
      imgNormal_(imgNormal),
      imgSelected_(imgSelected) {}

void QVButton::rebuildSprite() {
    if (btnSp_) {
        btnSp_->remove();
        // A rebuild drops the caption's own line size for the default of 2.
        if (caption_) caption_->labLinesize = Caption{}.labLinesize;
    }
    btnSp_ = &add<Sprite>(imgNormal_);
    if (caption_) setText(*caption_);
}

Label& QVButton::setText(Caption caption) {
    if (textLb_) textLb_->remove();
    TextStyle style{.font = FONTFAMILYNAME, .size = caption.size, .color = caption.color};
    if (caption.labOutLine) style.outline = {*caption.labOutLine, caption.labLinesize + 2};
    Label& label = btnSp_->add<Label>(caption.text, style);
    label.setAlign(Align::center);
    label.setShrinksToFit(caption.room > 0);
    label.setBox({caption.room, 0});
    label.pos = btnSp_->size.center();
    textLb_ = label;
    // Kept for the next `rebuildSprite`, which passes a copy, so `caption_` isn't moved onto
    // itself.
    caption_ = std::move(caption);
    return label;
}

Label* QVButton::setTextEx(std::string_view text) {
    if (!textLb_) return nullptr;
    // A live label implies a caption, since `setText` sets both.
    caption_->text = text;
    textLb_->setText(caption_->text);
    return textLb_.get();
}

void QVButton::setBtnTextOutColor(Color color) {
    // Not stored in `caption_`, so the next rebuild brings back the caption's outline.
    if (textLb_) textLb_->setOutline(color, thinOutline);
}

void QVButton::setNormalImage(std::string_view file) {
    // The same file keeps the sprite, with whatever its owner changed or hung on it.
    if (file == imgNormal_) return;
    imgNormal_ = file;
    rebuildSprite();
}

void QVButton::setImg(std::string_view file) {
    setNormalImage(file);
    setImgSelected(file);
}

void QVButton::zoomRect(float scale, Point middle) {
    const Size picture = the<Pictures>().get(imgNormal_).size();
    zoomRectEx({picture.width * scale, picture.height * scale}, middle);
}

void QVButton::zoomRectEx(Size area, Point middle) {
    // `bar` is 200 by 48 around (-70, -2), so it covers x from -170 to 30 and y from -26 to 22.
    setTouchBox({middle - area.center(), area});
}

void QVButton::zoomRectByType(ZoomType type) {
    switch (type) {
    case ZoomType::square: return zoomRectEx({50, 50});
    case ZoomType::bar: return zoomRectEx({200, 48}, {-70, -2});
    case ZoomType::shortBar: return zoomRectEx({178, 48}, {-60, -2});
    case ZoomType::worldMapBar: return zoomRectEx({480, 48}, {-210, -2});
    }
}

void QVButton::setTouchSwallowed(bool swallows) {
    swallows_ = swallows;
    updateTouchMode();
}

void QVButton::setBtnEnabled(bool enabled) {
    enabled_ = enabled;
    updateTouchMode();
    // The new sprite also clears the grey of an earlier disabling.
    rebuildSprite();
    if (!enabled) btnSp_->grey = Grey::filter;
}

void QVButton::updateTouchMode() {
    // Disabled wins, while `swallows_` keeps its value for when the button is enabled again.
    touch = !enabled_ ? TouchMode::off : swallows_ ? TouchMode::swallows : TouchMode::shares;
}

void QVButton::setDark(bool dark) {
    UISpriteEx::setDimmed(*btnSp_, dark);
}

void QVButton::DarkBtn() {
    if (std::exchange(dark_, true)) return;
    UISpriteEx::darkNode(*btnSp_);
    setBtnTextOutColor({150, 150, 150, 150});
}

void QVButton::unDarkBtn() {
    if (!std::exchange(dark_, false)) return;
    UISpriteEx::unDarkNode(*btnSp_);
    if (caption_) setBtnTextOutColor(caption_->labOutLine.value_or(Color::white));
}

void QVButton::pressChanged() {
    btnSp_->setScale(pressed() ? pressedScale_ : 1);
    const std::string& picture = pressed() ? imgSelected_ : imgNormal_;
    // Swaps the picture in place, so the label and other children survive a press.
    if (btnSp_->file() != picture) btnSp_->setPicture(picture);

    if (!onLongPress) return;
    if (pressed()) {
        after(longPressSeconds, [this] { checkLongPress(); });
        return;
    }
    // Also stops the timer of a press that was too short to be a long one.
    stopAllActions();
    if (std::exchange(hasLongPress_, false)) onLongPressEnd();
}

void QVButton::checkLongPress() {
    if (travelled()) return;
    hasLongPress_ = true;
    // Marks the touch as travelled, so that `touchEnded` doesn't click on release.
    forgoClick();
    onLongPress();
}
