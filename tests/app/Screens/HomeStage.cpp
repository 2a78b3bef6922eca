/*
 * Puts up a home scene that shows only a landscape, and tells whether a test is back on it.
 * Entering counts the shown things and all nodes once the scene has settled, and later questions
 * are answered against those two counts, so each new home scene needs its own count.
 */
#include "app/Screens/HomeStage.h"

#include "CommDef.h"
#include "app/Common/Awards/PackOpenResult.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Screens/JumpFunc.h"
#include "engine/draw/NinePatch.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

HomeStage::HomeStage(const TestAccount& player, const Stage::Options& options, int featureLevel)
    : TestStage(player, {.stage = options, .settings = {.featureLevel = featureLevel}}) {
    enterHome();
}

void HomeStage::enterHome() {
    home_ = the<Director>().replace<BaseScene>();
    home_->RedGiftFig = true;
    auto& landscape = home_->addHomeChild(make<Sprite>("IMGUI/Load/loading3.jpg"));
    landscape.pos = GS_SCREEN_CENTER;
    landscape.setScale(BGScale);
    settle();
    shownAtHome_ = shownThings();
    nodesAtHome_ = all<Node>().size();
}

// Plain containers are left out: only shown nodes that swallow touches or are pictures or labels
// count.
size_t HomeStage::shownThings() {
    return size_t(std::ranges::count_if(all<Node>(), [](Node* node) {
        return node->shown() && (node->touch == TouchMode::swallows || dynamic_cast<Sprite*>(node) ||
                                 dynamic_cast<NinePatch*>(node) || dynamic_cast<Label*>(node));
    }));
}

bool HomeStage::atHome() {
    return &scene() == home_.get() && !scene().inputLock.held() && !waitsForServer() && shownThings() == shownAtHome_;
}

bool HomeStage::isAstray() {
    const auto& jump = the<JumpFunc>().curJumpType;
    return !home_ || (&scene() == home_.get() && jump && std::holds_alternative<enJumpType>(*jump));
}

void HomeStage::tapWayOut(std::string_view wayOut) {
    if (isOpen<PackOpenResult>()) tap("btnSure");  // who leaves too soon is shown his awards first
    if (wayOut == ScreenRow::outside) tap(Point{6, scene().size.height / 2});
    // Looked up only now, since the taps above may already have closed what held it.
    if (shows(wayOut)) tap(wayOut);
}
