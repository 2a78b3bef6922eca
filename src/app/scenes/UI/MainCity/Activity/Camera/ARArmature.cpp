/*
 * Plays the entrance of the bearer, adds the box when the animation reports "SHOT", and opens the
 * box when touched. The award for the marker settles the entrance, the sound and color_ at the
 * start; the names of the box's animations and particles are built from color_ later on.
 */
#include "app/scenes/UI/MainCity/Activity/Camera/ARArmature.h"

#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Activities/ActivityData.h"
#include "engine/base/Random.h"
#include "engine/base/Services.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Particles.h"

namespace {

constexpr char file[] = "Img/UiSpine/box1/box1.ExportJson";

}  // namespace

void ARArmature::init() {
    const bool gold = the<ActivityData>().getARGachaAward(marker_)["gold"].toBool();
    const std::string entrance = gold ? "box1-da" : the<Random>().chance(0.5) ? "box1-boy" : "box1-gril";
    color_ = gold ? "boxRed" : "boxBlue";
    MusicDirector::playEffect(gold ? "sound/ui/arGold.mp3" : "sound/ui/arSilver.mp3");

    bearer_ = &add<Figure>(file);
    bearer_->onFrameEvent = [this](const std::string& event) {
        if (event == "SHOT") showBox();
    };
    // Only the end of the entrance counts; the name test ignores the other animations. "box1-da"
    // is followed by "box1-daidle".
    bearer_->onComplete = [this, entrance](const std::string& animation) {
        if (animation != entrance) return;
        bearer_->play(entrance + "idle");
        settled_ = true;
    };
    bearer_->play(entrance);
    after(0.15, [this] { touch = TouchMode::swallows; });
}

void ARArmature::showBox() {
    // A repeated "SHOT" must not add a second box.
    if (box_) return;
    box_ = &add<Figure>(file);
    box_->pos = bearer_->bonePoint("wupin").value_or(Point());
    box_->play(color_ + "Idle", Figure::Loop::forever);
}

bool ARArmature::hits(Point world) const {
    // Tested in the node's own coordinates, so the area follows the place and scale that the scene
    // gives it.
    return Rect{{-150, -100}, {300, 400}}.contains(fromWorld(world));
}

bool ARArmature::touchBegan(const Touch&) {
    // A touch that comes too early is taken all the same, but opens nothing.
    if (!settled_ || !box_) return true;
    box_->play(color_ + "Open", Figure::Loop::once);
    box_->after(0.4, [this] {
        for (const char* number : {"1", "2"}) {
            // Opening again replaces the particles of the last time, which would otherwise pile
            // up.
            if (Node* before = box_->childByName(number)) before->remove();
            box_->add<Particles>("Particle/ar/" + color_ + number + ".plist").name = number;
        }
    });
    return true;
}

void ARArmature::onExit() {
    MusicDirector::stopAllEffects();
}
