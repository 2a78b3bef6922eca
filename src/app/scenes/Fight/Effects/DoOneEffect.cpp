/*
 * Plays the animation once as the figure is set up and, at its end, calls the function before
 * removing the figure.
 */
#include "app/scenes/Fight/Effects/DoOneEffect.h"

void DoOneEffect::init() {
    Figure::init();
    onComplete = [this](const std::string&) {
        if (!fnc_) return;
        fnc_();
        remove();
    };
    play(playName_, Loop::once);
}

// The function is empty but not null, so `init` still gets as far as removing the figure.
SoldierEffect::SoldierEffect(std::string_view animation)
    : DoOneEffect("Img/Fight/armature/Common/effect/effect.ExportJson", animation, [] {}) {}
