/*
 * Draws a picture inside a disc and, if an opacity was given, lays a full-strength copy over the
 * dimmed one as a bar that `setProgress` raises.
 */
#include "app/Common/Icons/CircleClip.h"

#include <stdexcept>

#include "engine/draw/Clips.h"

void CircleClip::init() {
    auto& disc = add<DiscClip>(diameter_);
    auto& picture = disc.add<Sprite>(file_);
    if (!dimmedOpacity_) return;
    picture.opacity = *dimmedOpacity_;
    fill_ = &disc.add<ProgressBar>(file_);
    fill_->from = Side::bottom;
    fill_->setPercent(0);
    light_ = &disc.add<Sprite>("Img/Fight/ui/headCoverLight.png");
    light_->name = "light";
    light_->visible = false;
}

void CircleClip::setProgress(double percent) {
    if (!fill_) throw std::logic_error("a circle clip without an opacity has no fill");
    // The disc hides about a tenth of the picture at either end.
    fill_->setPercent(10 + 0.8 * percent);
    light_->visible = true;
    // Turns the fill into a height from the centre: progress 50 fills 50 percent and puts the
    // light at 0, progress 100 fills 90 and puts it 0.4 of the height above.
    light_->pos = {0, (fill_->percent() / 100 - 0.5) * fill_->size.height};
}
