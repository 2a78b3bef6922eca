/*
 * Counts down to the next red gift with a tick each second and shows a banner when the time comes.
 * refreshRedGiftBanner finds or adds the node in a scene's content, updateUI restarts the tick,
 * and the tick works on the shared RedGiftCountdown. The banner goes when its fade ends, a reply
 * or refusal comes, or updateUI runs again.
 */
#include "app/scenes/Popups/RedGiftNode.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Network/HttpComm.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/RedGift.h"
#include "app/scenes/Popups/FlowersAndEggs.h"
#include "engine/figure/Figure.h"

namespace {

constexpr Point inView{667, 560}, outOfView{-5000, 560};

bool mayShow() {
    const BaseScene* scene = BaseScene::current();
    return scene && scene->RedGiftFig && !scene->touchLayer().visible;
}

}  // namespace

void refreshRedGiftBanner(Node& content) {
    for (Node* child : content.children())
        if (auto* known = dynamic_cast<RedGiftNode*>(child)) return known->updateUI();
    auto& gifts = content.add<RedGiftNode>();
    gifts.name = "redGift";
    gifts.z = Over::redGift;
    gifts.updateUI();
}

void RedGiftNode::updateUI() {
    clearTip();
    ticks_.stop();
    ticks_ = every(1, [this] { tick(); });
}

void RedGiftNode::tick() {
    // Leaves early, so the countdown stands still while isHttpConn is set.
    if (the<HttpComm>().isHttpConn) return moveOut();
    the<FlowersAndEggs>().doShowFlowerAndEgg();
    visible = user().can_red_gift_;
    if (!visible) return;
    int64_t& seconds = the<RedGiftCountdown>().seconds;
    if (seconds == 0) showBtnText();
    // From 2 the banner comes on the third tick: 2 to 1, 1 to 0, then shown. That tick leaves -1,
    // and getNextTime keeps it there while the banner exists; afterwards the server clock gives
    // the next time.
    if (--seconds < 0) seconds = getNextTime();
}

int64_t RedGiftNode::getNextTime() const {
    return banner_ ? -1 : the<ServerClock>().getRedGiftTime();
}

void RedGiftNode::showBtnText() {
    clearTip();
    const Ui ui = Ui::load(*this, "CSB/Common/RedGiftBanner.csb");
    Node& banner = ui.root();
    banner_ = banner;
    banner.pos = mayShow() ? inView : outOfView;
    auto& line = ui.keep<ColorLabel>("line");
    line.addString(getLanText("RedGiftNodeTip1"), Color::white, 28);
    line.addString(getLanText("RedGiftNodeTip2"), {255, 0, 0}, 28);
    line.addString(getLanText("RedGiftNodeTip3"), Color::white, 28);
    line.setCenter();
    ui.button("btnGrab", {.picture = "IMGUI/Common/redGift.png", .sound = Click::award}, [this] {
        // A sent request stops the fade, so the banner stays until cbRequest or cbRefused clears
        // it.
        if (banner_ && send(Req::MainGetRedGift)) banner_->stopAllActions();
    });
    ui.put<Figure>("glints", ArmatureFile::ui("redbag")).play("redbag", Figure::Loop::forever);
    banner.opacity = 0;
    banner.run(seq(fadeIn(0.5), delay(2), fadeOut(0.5), removeSelf()));
}

void RedGiftNode::clearTip() {
    if (banner_) banner_->remove();
}

void RedGiftNode::moveOut() {
    if (banner_) banner_->pos = outOfView;
}

void RedGiftNode::cbRequest(Request, const Json& reply) {
    // Only an explicit false brings the toast; a reply without the field passes silently.
    if (const Json got = reply["has_got"]; got.isBool() && !got.toBool()) showToast(getLanText("RedGiftNodeTip4"));
    clearTip();
}
