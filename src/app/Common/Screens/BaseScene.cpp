#include "app/Common/Screens/BaseScene.h"

#include <ranges>

#include "CommDef.h"
#include "app/Common/Effects/TouchParticleNode.h"
#include "app/Common/Labels/RollingNode.h"
#include "app/Common/Screens/CLayerBase.h"
#include "app/Common/Screens/LoadLayer.h"
#include "app/Common/Screens/NewbieTouchLayer.h"
#include "app/MyApp.h"
#include "app/Network/HttpComm.h"
#include "app/Network/NetDialog.h"
#include "app/Openers/RedGift.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/scene/TouchOrder.h"

namespace {

constexpr double deafAtEntry = 0.5;    // seconds
constexpr float besideEverything = 6;  // points from the window's left edge

// The picture's lower edge lies at the content.
Sprite& addBar(Scene& scene, float rotation) {
    auto& bar = scene.add<Sprite>("IMGUI/BG/bg_line.jpg");
    bar.anchor = {0.5, 0};
    bar.rotation = rotation;
    bar.z = ZorderNetDlg;
    return bar;
}

Node& addBlocker(BaseScene& scene) {
    Node& blocker = scene.addHomeChild(make<NewbieTouchLayer>(), Over::blocker);
    blocker.visible = false;
    return blocker;
}

CLayerBase* frontScreen(Node& node) {
    for (const auto& child : std::views::reverse(node.drawOrder()))
        if (CLayerBase* screen = child->visible ? frontScreen(*child) : nullptr) return screen;
    return dynamic_cast<CLayerBase*>(&node);
}

// Taps its way out if a finger could. One without closes by a touch beside all that it shows, if at all.
bool leaveFrontScreen(Scene& scene, const Node* wayOut) {
    const CLayerBase* screen = frontScreen(scene);
    if (screen) wayOut = screen->wayOut();
    if (wayOut)
        tapIfReachable(*wayOut, wayOut->parent()->toWorld(wayOut->wholeBox().center()));
    else if (screen)
        tapIfReachable(*screen, {besideEverything, scene.size.height / 2});
    return screen || wayOut;
}

}  // namespace

// The frame is built here and not in `init`, which so belongs to the subclass alone.
BaseScene::BaseScene()
    : lowerBar_(&addBar(*this, 180)),
      upperBar_(&addBar(*this, 0)),
      touchLayer_(&addBlocker(*this)),
      touchLayer1_(&addBlocker(*this)),
      marquee_(&addHomeChild(make<RollingNode>(), Over::marquee)) {
    // Those at the sides show in a very flat window only.
    addBar(*this, -90).pos = {0, designSize.height / 2};
    addBar(*this, 90).pos = {designSize.width, designSize.height / 2};
    // On a node that no subclass stops.
    upperBar_->after(deafAtEntry, [this] { hearsBackKey_ = true; });
}

BaseScene* BaseScene::current() {
    return dynamic_cast<BaseScene*>(&the<Director>().running());
}

void BaseScene::fit(Size visibleSize) {
    Scene::fit(visibleSize);
    const float margin = content().pos.y;
    lowerBar_->pos = {designSize.width / 2, margin};
    upperBar_->pos = {designSize.width / 2, margin + designSize.height};
    lowerBar_->visible = upperBar_->visible = margin > 0 && !fillsWindow;
    if (loadLayer_) loadLayer_->fit();
}

void BaseScene::onEnter() {
    if (!touchNode_) touchNode_ = addHomeChild(make<TouchParticleNode>(), Over::touchView);
    touchNode_->after(deafAtEntry, [hold = inputLock.hold()] {});
    refreshRedGiftBanner(content());
    marquee_->initUI();
}

void BaseScene::onExit() {
    if (touchNode_) touchNode_->remove();
    block_ = nullptr;
    the<HttpComm>().removeDlg();
}

// On a desktop, where it is Escape, it leaves the front-most popup, or else the scene.
bool BaseScene::backKeyPressed() {
    if (!the<HostBridge>().isAndroid()) return leaveFrontScreen(*this, wayOut_.get());
    if (!hearsBackKey_) return false;
    the<MyApp>().schedulePushes();
    the<HostBridge>().call("exit", Json::array({1}));
    return true;
}

void BaseScene::loadProgress(double percent, Motion motion) {
    if (!loadLayer_) loadLayer_ = addHomeChild(make<LoadLayer>(), Over::loading);
    if (motion == Motion::animated && percent < 100) return loadLayer_->glideTo(percent);
    loadLayer_->setProgress(percent);
}

void BaseScene::loadEnd() {
    if (loadLayer_) loadLayer_->remove();
}
