#include "engine/widgets/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Services.h"
#include "engine/draw/NinePatch.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Input.h"

void Slider::init() {
    auto& bar = add<NinePatch>(options_.bar, options_.size);
    size = bar.size;
    bar.pos = size.center();
    anchor = {0.5, 0.5};
    touch = TouchMode::swallows;
    passesOpacity = passesTint = true;
    thumb_ = &add<Sprite>(options_.thumb);
    setValue(value_);
}

void Slider::setValue(double value) {
    const double range = options_.most - options_.least;
    value_ = std::max(options_.least, std::min(value, options_.most));
    thumb_->pos = {range > 0 ? size.width * (value_ - options_.least) / range : 0, size.height / 2};
}

// A bar is thinner than a finger.
bool Slider::hits(Point world) const {
    constexpr float reach = 16;
    const Rect around{{-reach, -reach}, {size.width + 2 * reach, size.height + 2 * reach}};
    return around.united(thumb_->box()).contains(fromWorld(world));
}

bool Slider::touchBegan(const Touch& finger) {
    follow(finger.point);
    return true;
}

void Slider::touchMoved(const Touch& finger) {
    the<Input>().claimTouch(*this);  // a list that holds the slider stays still
    follow(finger.point);
}

void Slider::follow(Point world) {
    const double before = value_;
    setValue(std::lerp(options_.least, options_.most, double(fromWorld(world).x) / std::max(1.f, size.width)));
    if (value_ != before) onChange(value_);
}
