/*
 * Plays a named animation of one armature file as a layer that swallows touches. init() asks for
 * the file and loaded() builds the figure; a play requested before that waits in play_. The
 * animation's end, after the play's delay, or a tap leads to deleteMe(), which hides the figure
 * and calls onFinish_. The figure's visibility doubles as the sign that a play is going on.
 */
#include "app/Common/Effects/ComUIArmature.h"

#include <stdexcept>

#include "engine/base/Services.h"
#include "engine/figure/Figures.h"

ComUIArmature::ComUIArmature(std::string_view filePath) : filePath_(filePath) {
    if (filePath.empty()) throw std::invalid_argument("an armature's file must not be empty");
}

void ComUIArmature::init() {
    touch = TouchMode::swallows;
    onFinish_ = [this](bool) { remove(); };
    the<Figures>().load({filePath_}, *this, [this] { loaded(); });
}

void ComUIArmature::loaded() {
    armature_ = &add<Figure>(filePath_);
    armature_->pos = point_;
    armature_->onFrameEvent = [this](const std::string& event) { frameEvent(event); };
    armature_->onComplete = [this](const std::string&) { outDelay_ = after(play_->delaytime, [this] { deleteMe(); }); };
    if (play_) start();
    loadback();
}

void ComUIArmature::setPosition(Point point) {
    point_ = point;
    if (armature_) armature_->pos = point;
}

void ComUIArmature::doPlay(Play play) {
    if (play.playCb) onFinish_ = play.playCb;
    play_ = std::move(play);
    touch = TouchMode::swallows;
    if (armature_) start();
}

void ComUIArmature::start() {
    outDelay_.stop();  // that of a play that was tapped away would cut this one short
    armature_->visible = true;
    armature_->speed = play_->speed;
    armature_->play(play_->playerName);
}

void ComUIArmature::deleteMe(bool isTouchEnd) {
    // The visible check lets a play finish once: when a tap has ended it during the delay, the
    // timer still fires but finds the figure hidden.
    if (!armature_ || !armature_->visible) return;
    armature_->visible = false;
    touch = TouchMode::off;
    onFinish_(isTouchEnd);
}

bool ComUIArmature::touchBegan(const Touch&) {
    if (play_ && play_->canTouch) deleteMe(true);
    return true;
}

void ComUIArmature::frameEvent(const std::string& event) {
    if (!armature_->visible || !armature_->bone(event)) return;
    for (const Burst& burst : play_->plistTab) {
        if (burst.event != event) continue;
        // One particle node is kept for each event: the map's entry starts as null, the first
        // burst fills it in through the reference, and later ones move and restart that node.
        Particles*& particles = particles_[event];
        if (!particles) particles = &add<Particles>(burst.particleFile);
        particles->pos = point_;
        particles->restart();
    }
}
