/*
 * Builds the loading screen and keeps its light on the end of the bar's fill. Progress is either
 * set at once or glided to, and a timer lets the light follow the fill in both cases.
 */
#include "app/Common/Screens/LoadLayer.h"

#include <algorithm>

#include "CommDef.h"
#include "app/Language/Language.h"
#include "engine/base/Random.h"
#include "engine/base/Services.h"
#include "engine/draw/ProgressBar.h"
#include "engine/text/Label.h"
#include "engine/widgets/Layout.h"

namespace {

std::string randomTip() {
    const Json tips = Language::getLanTable("TextLoadTip");
    return tips.empty() ? "" : "Tips:" + the<Random>().pick(tips.items()).toText();
}

}  // namespace

void LoadLayer::init() {
    touch = TouchMode::swallows;
    auto& landscape = add<Sprite>(formatText("IMGUI/Load/loading%d.jpg", the<Random>().between(1, 3)));
    landscape.pos = GS_SCREEN_CENTER;
    landscape.setScale(BGScale);

    const Layout ui = Layout::load(*this, "CSB/Common/LoadLayer.csb");
    ui.get<Label>("loadTip").setText(randomTip());
    foot_ = &ui.root();
    fill_ = &ui.get<ProgressBar>("loadBar");
    light_ = &ui.get("loadLight");
    light_->run(forever(seq(fadeTo(0.7, 140), fadeTo(0.7, 255))));
    every(0.02, [this] { placeLight(); });
    // Needs `fill_` and `light_`, as `fit` needs `foot_`, so both calls come after the layout is
    // loaded.
    setProgress(0);
    fit();
}

void LoadLayer::setProgress(double percent) {
    // A glide still running would otherwise move the fill on from the new value.
    fill_->stopAllActions();
    fill_->setPercent(percent);
    placeLight();
}

void LoadLayer::glideTo(double percent) {
    fill_->stopAllActions();
    fill_->run(progressTo(0.05, percent));
}

void LoadLayer::fit() {
    // With a window 100 lower than the design, `SCALEOFFSET()` is -50 and the foot rises by 50; on
    // a taller one it stays at 0.
    foot_->pos.y = std::max(0.f, -SCALEOFFSET());
}

void LoadLayer::placeLight() {
    // At 50 percent of a fill 600 wide, the light stands at 25 + 300 = 325.
    light_->pos.x = float(25 + fill_->percent() / 100 * fill_->size.width);
}
