/*
 * Draws a curved gauge that fills from the bottom, with a line of light riding on the surface of
 * the filling. setProgress drives both from one clamped percentage, and needs the nodes that init
 * makes.
 */
#include "app/scenes/Fight/FightUI/NorAngerProgress.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Clips.h"
#include "engine/draw/ProgressBar.h"

namespace {

constexpr const char* fillPicture = "Img/Fight/ctrlBoard/angerPro.png";
constexpr double edgeRadius = 100;

}  // namespace

void NorAngerProgress::init() {
    add<Sprite>("Img/Fight/ctrlBoard/angerBg.png").anchor = {};
    fill_ = &add<ProgressBar>(fillPicture);
    fill_->anchor = {};
    fill_->from = Side::bottom;

    auto& clip = add<PictureClip>(fillPicture);
    clip.area.origin = {};
    clip.alphaThreshold = 0.15f;
    light_ = &clip.add<Sprite>("Img/Fight/ctrlBoard/lineLight.png");
    light_->scaleY = 0.7f;
    setProgress(0);
}

void NorAngerProgress::setProgress(double percent) {
    percent_ = std::clamp(percent, 0.0, 100.0);
    // The picture is never less than a tenth full: 0 gives 10, 50 gives 55 and 100 gives 100.
    fill_->setPercent(10 + 0.9 * percent_);
    const double height = fill_->size.height * fill_->percent() / 100, below = edgeRadius - height;
    // The light follows a circle of radius 100 that touches height 0. At height 20, below is 80,
    // the root is 60 and x is 45.
    light_->pos = {std::sqrt(std::max(0.0, edgeRadius * edgeRadius - below * below)) - 15, height};
    light_->parent()->visible = percent_ >= 6;
}
