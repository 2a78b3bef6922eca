/*
 * Handles the start button, the open id's arrival, the choice of a server, the login's answer and
 * the queue. road_ tells where the player stands: asking while an answer is awaited, waiting at
 * the button, or queued. The button first goes for an open id through multiPlatformLogon; once
 * P_Opid and the server button are there, it sends the login itself. cbRequest then starts the
 * table update on a login, and passes later replies to the chain of base data.
 */
#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Player/User.h"
#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Session.h"
#include "app/scenes/UI/Login/AreaChooseLayer.h"
#include "app/scenes/UI/Login/AreaLook.h"
#include "app/scenes/UI/Login/LogonScene.h"
#include "app/scenes/UI/Login/QueueLayer.h"
#include "app/scenes/UI/QXLogon/QXLogonMain.h"
#include "engine/base/Settings.h"

namespace {

// The stores can't forget a character, so another server takes a fresh session.
void startOverAt(const std::string& areaId) {
    // The id is captured by value, as the old scene may own the string. The new session has to
    // exist before the new scene is built on it.
    the<MyApp>().Game_FirstLogon = LogonMode::atOnce;
    the<Director>().startOver([areaId]() -> Owned<Scene> {
        the<MyApp>().newSession();
        return make<LogonScene>(areaId);
    });
}

}  // namespace

void LogonScene::menuCallback() {
    setRoad(Road::asking);
    // A channel may name the open id before any server list has come.
    if (!P_Opid || !areaBtn_) return multiPlatformLogon();
    the<Session>().ReCallOpenId = true;
    send(Req::KREQLOGIN);
}

// Under the account screens the button stays hidden.
void LogonScene::offerLogin() {
    if (hub_) return;
    // With several login types their buttons stand in for the enter button until an open id is
    // there, then they change places.
    enterBtn_->visible = P_Opid || loginTypeBtns_.empty();
    for (UIButtonEx* button : loginTypeBtns_) button->visible = !P_Opid;
    setRoad(Road::waiting);
}

void LogonScene::cbRequest(Request request, const Json&) {
    if (request == Req::KREQOpenId) return takeOpenId();
    if (request != Req::KREQLOGIN) return takeChainReply(request);
    if (queue_) queue_->remove();
    // cbArea compares later choices with this server to see whether a fresh session is needed.
    loggedInArea_ = user().areaid_;
    updateConfig();
}

// The answer that sends the player to the queue is a refusal too.
void LogonScene::roadRefused() {
    backToTitle();
    // A queued player keeps that road: offerLogin would set it to waiting, and cbArea would no
    // longer log in after the choice.
    if (road_ != Road::queued) offerLogin();
}

void LogonScene::takeOpenId() {
    MusicDirector::playMusic("sound/main.mp3");
    // Ends the repeated request of andoridLogon, for an empty open id as well.
    stopAllActions();
    if (user().openid_.empty()) {
        QuickAlert::showDlg(Language::getLanText("logonSenceTip1"));
        P_Opid.reset();
        return offerLogin();
    }
    the<Settings>().set(SAVED_OPEN_ID, user().openid_);
    the<Settings>().flush();
    ShowLogonList(user().openid_);
}

void LogonScene::ShowLogonList(const std::string& openId) {
    P_Opid = openId;
    user().enterArea(pickedArea_);
    updateUI();
    // offerLogin returns at once while the hub is there, so the hub must go first.
    if (hub_) hub_->remove();
    offerLogin();
}

void LogonScene::updateUI() {
    // Built once. Its presence also tells menuCallback that an open id has been accepted.
    if (!areaBtn_) {
        areaBtn_ = &ui_.get("areaNode").add<UIButtonEx>("IMGUI/LogonRes/areaBg.png");
        areaBtn_->name = "areaBtn";
        areaBtn_->mysetScale(0.85f);
        areaBtn_->onClick = [this] {
            MusicDirector::playUISure();
            chooseArea();
        };
    }
    updateAreaBtn();
}

void LogonScene::updateAreaBtn() {
    areaBtn_->removeChildren();
    const AreaInfo* area = user().getAreaInfo();
    if (!area) return;
    const Size room = areaBtn_->size;
    AreaLook::addTitle(*areaBtn_, *area, Color::white, room.width - 40).pos = {room.width / 2, room.height / 2};
}

// The chooser takes the place of the queue's box, whose retry must not log in behind it.
void LogonScene::chooseArea() {
    if (road_ == Road::asking) return;
    if (queue_) queue_->remove();
    ui_.root().visible = false;
    open<AreaChooseLayer>(*this, [this](const std::optional<std::string>& areaId) { cbArea(areaId); });
}

void LogonScene::cbArea(const std::optional<std::string>& areaId) {
    ui_.root().visible = true;
    // Once logged in, only a different server starts over. The same one, or a choice before the
    // login, is just entered below.
    if (areaId && !loggedInArea_.empty() && areaId != loggedInArea_) return startOverAt(*areaId);
    if (areaId) {
        user().enterArea(pickedArea_ = *areaId);
        updateAreaBtn();
    }
    // chooseArea has removed the queue's box and its retry with it, so the login goes out again
    // even when no server was picked.
    if (road_ == Road::queued) menuCallback();
}

void LogonScene::showQueueLayer() {
    // Set before the early return, because a retry has put the road to asking. A box that is
    // already there stays and keeps its number.
    setRoad(Road::queued);
    if (queue_) return;
    queue_ = logonLayer_->add<QueueLayer>();
    queue_->onChooseArea = [this] { chooseArea(); };
    queue_->onRetry = [this] { menuCallback(); };
}
