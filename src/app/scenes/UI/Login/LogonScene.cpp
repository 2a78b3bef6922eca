/*
 * Sets up the start scene and its title screen, and keeps the controls in step with the stage of
 * the login. init builds the layers and tries the film; initLogin follows when the film ends, or
 * on entering if none plays. After a short delay the road either waits for a press or goes
 * straight on to multiPlatformLogon. setRoad is the one place that enables or greys the login
 * buttons, and backToTitle restores the title view and the start of the request chain.
 */
#include "app/scenes/UI/Login/LogonScene.h"

#include <algorithm>

#include "CommDef.h"
#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Host/Channels.h"
#include "app/Host/Host.h"
#include "app/LoadFile.h"
#include "app/MyApp.h"
#include "app/Openers.h"
#include "app/Session.h"
#include "app/scenes/UI/Login/CreatePlayerLayer.h"
#include "app/scenes/UI/Login/QueueLayer.h"
#include "engine/base/Format.h"
#include "engine/draw/Sprite.h"
#include "engine/figure/Particles.h"

namespace {

void checkMyClient() {
    // A channel without a client type of its own leaves the app's value as it is.
    if (const std::string_view type = Channel::current().clientType; !type.empty()) the<MyApp>().ClientType = type;
}

void setUDID() {
    MyApp& app = the<MyApp>();
    // The id outlives the scene in MyApp, so a later start scene keeps the one it finds. Otherwise
    // the Android id fills in first, and the answer of getIDFA replaces it when it comes.
    if (!app.IDFA.empty()) return;
    app.IDFA = Host::SetAndroidID();
    Host::getIDFA(app, [&app](const std::string& id) { app.IDFA = id; });
}

UIButtonEx& addButton(Node& holder, std::string_view picture, std::string_view name) {
    auto& button = holder.add<UIButtonEx>(picture);
    button.name = name;
    button.mysetScale(0.85f);
    return button;
}

void setPressable(UIButtonEx& button, bool pressable) {
    button.setEnabled(pressable);
    button.tint = pressable ? Color{} : Color{150, 150, 150};
}

}  // namespace

Owned<Scene> makeLogonScene() {
    return make<LogonScene>();
}

void LogonScene::init() {
    checkMyClient();
    setUDID();
    logonLayer_ = &addHomeChild(make<Layer>(), 0, "logonLayer");
    Layout::load(*logonLayer_, "CSB/Logon/LogonLayer.csb");
    playparticle();
    ui_ = Layout::load(*logonLayer_, "CSB/Logon/TitleNode.csb");
    initLogo();
    if (const std::string& edition = the<MyApp>().MYPlatform; edition == "ios_qx" || edition == "ios_en")
        loadPurchaseProduct();
    playVideo();
}

void LogonScene::playparticle() {
    const std::tuple<std::string_view, Point, float> emitters[]{
        {"Particle/honghuodian.plist", {GS_SCREEN_CENTER.x, 0}, 1},
        {"Particle/honghuotiao.plist", {GS_SCREEN_CENTER.x, 0}, 1},
        {"Particle/ddhh.plist", GS_SCREEN_CENTER, 5},
        {"Particle/languangdian.plist", GS_SCREEN_CENTER, 1},
    };
    Node& paNode = logonLayer_->add<Node>();
    paNode.name = "paNode";
    for (const auto& [file, place, scale] : emitters) {
        auto& emitter = paNode.add<Particles>(file);
        emitter.pos = place;
        emitter.setScale(scale);
    }
}

void LogonScene::initLogo() {
    auto& logo = ui_.get<Sprite>("logo");
    if (the<MyApp>().MYPlatform == "ios_peluhd") logo.setPicture("IMGUI/LogonRes/HDlogo1.png");
    logo.visible = Channel::current().showsLogo;
    logo_ = &logo;
}

void LogonScene::playVideo() {
    filmPlays_ = Host::playMovie(*this, [this] {
        logonLayer_->visible = true;
        initLogin();
    });
    // The title stays hidden while the film runs, and its end callback shows it. Without a film it
    // is visible at once, and onEnter goes on to initLogin.
    logonLayer_->visible = !filmPlays_;
}

void LogonScene::initLogin() {
    // The film's end and onEnter both lead here, and the scene may be entered more than once. The
    // button doubles as the sign that the set-up is done.
    if (enterBtn_) return;
    MusicDirector::initVolume();
    LoadFile::requireDataLoad(the<Session>());

    enterBtn_ = &addButton(ui_.get("enterNode"), "IMGUI/LogonRes/loginBtn.png", "enterBtn");
    enterBtn_->onClick = [this] {
        MusicDirector::playUISure();
        menuCallback();
    };
    if (Channel::current().hasLoginTypes()) addLoginTypeButtons();
    // Needs enterBtn_ and the login-type buttons, so it comes after both. They stay grey until the
    // delayed step below decides.
    setRoad(Road::asking);
    after(0.1, [this] {
        the<MyApp>().Game_FirstLogon == LogonMode::waitForButton ? setRoad(Road::waiting) : multiPlatformLogon();
    });
}

void LogonScene::addLoginTypeButtons() {
    // Hidden but kept: setRoad still works on it, and initLogin tests it.
    enterBtn_->visible = false;
    for (const std::string_view word : Channel::current().loginTypes) {
        UIButtonEx& button = addButton(ui_.get("enterNode"), formatText("IMGUI/LogonRes/%sLoginBtn.png", word), word);
        // The first button lands at -190 and the second at 190, either side of the holder's
        // origin.
        button.pos.x = loginTypeBtns_.empty() ? -190 : 190;
        button.onClick = [this, word] {
            MusicDirector::playUISure();
            platformDetail = word;
            menuCallback();
        };
        loginTypeBtns_.push_back(&button);
    }
}

// The server can't be changed while one is being asked: its reply would be taken for the other's.
void LogonScene::setRoad(Road road) {
    road_ = road;
    setPressable(*enterBtn_, road == Road::waiting);
    for (UIButtonEx* button : loginTypeBtns_) setPressable(*button, road == Road::waiting);
    const bool mayChoose = the<MyApp>().ClientType.find("rododudu") == std::string::npos;
    // A client type that contains this word never gets the button enabled. For others it works
    // while waiting and while queued. The button may not exist yet when the road is first set.
    if (areaBtn_) areaBtn_->setEnabled(mayChoose && road != Road::asking);
    // Back at waiting there is no place in the queue to show, so its layer goes.
    if (queue_ && road == Road::waiting) queue_->remove();
}

void LogonScene::backToTitle() {
    loadEnd();
    // The next login has to walk the chain from its first step, not from where this one broke off.
    reqIdx_ = 1;
    if (creation_) creation_->remove();
    logonLayer_->visible = true;
    ui_.get("tablesProgress").visible = false;
    ui_.get("enterNode").visible = true;
}

// The logo keeps to the corner of what the window shows of the content.
void LogonScene::fit(Size visibleSize) {
    BaseScene::fit(visibleSize);
    // A negative offset lowers the logo and a positive one is ignored: -30 puts it 30 below the
    // top, 30 leaves it at the top.
    logo_->pos = {0, GS_SCREEN_HEIGHT + std::min(0.f, SCALEOFFSET())};
}

void LogonScene::onEnter() {
    // The timeout's relogon is off as long as this scene is up. onExit arms it again for channels
    // that want it.
    the<MyApp>().setTimeoutRelogon(false);
    if (!filmPlays_) initLogin();
}

void LogonScene::onExit() {
    loadEnd();
    if (Channel::current().armsRelogon) the<MyApp>().setTimeoutRelogon(true);
}
