/*
 * Turns touches into presses and clicks and shows the matching picture. `held_` lasts from the
 * finger's coming down to its lifting or cancelling, and `pressed_` only while it is over the
 * button. Each change of `pressed_` goes through `setPressed`, which updates the picture before it
 * tells anyone.
 */
#include "engine/widgets/Button.h"

#include "engine/draw/Renderer.h"

Button::Button(Faces faces) {
    anchor = {0.5, 0.5};
    touch = TouchMode::swallows;
    passesOpacity = passesTint = true;
    setFaces(std::move(faces));
}

void Button::setFaces(Faces faces) {
    faces_ = std::move(faces);
    // The normal picture comes first even on a disabled button, because its size becomes the
    // button's.
    face_.setPicture(faces_.normal);
    if (!stretched_) resize(face_.picture().size());
    showFace();
}

void Button::stretchTo(Size wanted, std::optional<Insets> insets) {
    stretched_ = true;
    face_.insets = insets;
    resize(wanted);
}

void Button::resize(Size wanted) {
    // Moves the label along with the middle, keeping any shift its owner gave it: growing from 100
    // to 140 wide moves it by 20.
    if (label_) label_->pos += wanted.center() - size.center();
    size = wanted;
}

Label& Button::setLabel(std::string_view text) {
    if (!label_) {
        label_ = add<Label>();
        label_->setAlign(Align::center);
        label_->pos = size.center();
    }
    label_->setText(text);
    return *label_;
}

Label& Button::setLabel(std::string_view text, const TextStyle& style) {
    setLabel(text).setStyle(style);
    return *label_;
}

void Button::setEnabled(bool enabled) {
    enabled_ = enabled;
    showFace();
    // Ends a press under way, with `onRelease` but no click.
    if (!enabled) Button::touchCancelled({});
}

void Button::showFace() {
    const std::string& wanted = !enabled_ ? faces_.disabled : pressed_ ? faces_.pressed : faces_.normal;
    face_.setPicture(wanted.empty() ? faces_.normal : wanted);
}

void Button::draw(Renderer& renderer, const Paint& paint) {
    if (stretched_) {
        face_.size = size;
        return face_.draw(renderer, paint);
    }
    // A picture of another size than the button is centred, not stretched.
    const Size own = face_.picture().size();
    renderer.draw(paint, face_.picture(), {size.center() - own.center(), own});
}

bool Button::touchBegan(const Touch&) {
    if (!enabled_) return false;
    held_ = true;
    // Must be taken before `setPressed`, whose press effect may change the box.
    restingBox_ = worldBox();
    setPressed(true);
    return true;
}

void Button::touchMoved(const Touch& finger) {
    if (held_) setPressed(hits(finger.point) || restingBox_.contains(finger.point));
}

void Button::touchEnded(const Touch&) {
    // Kept because `setPressed` clears it. The handlers it calls may disable or remove the button,
    // so both are checked afterwards.
    const bool clicked = pressed_;
    held_ = false;
    setPressed(false);
    if (clicked && enabled_ && alive()) triggerTouch();
}

void Button::touchCancelled(const Touch&) {
    held_ = false;
    setPressed(false);
}

void Button::setPressed(bool pressed) {
    // A repeated state stops here, which keeps the callbacks in pairs.
    if (std::exchange(pressed_, pressed) == pressed) return;
    showFace();
    pressChanged();
    (pressed ? onPress : onRelease)();
}
