#include "app/scenes/UI/Login/LogonScene.h"

#include "CommDef.h"
#include "app/Common/MusicDirector.h"
#include "app/Common/UIButtonEx.h"
#include "app/LoadFile.h"
#include "app/MyApp.h"
#include "app/Openers.h"
#include "app/Session.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/Layout.h"

Owned<Scene> makeLogonScene() {
    return make<LogonScene>();
}

void LogonScene::init() {
    logonLayer_ = &content().add<Layer>();
    Layout::load(*logonLayer_, "CSB/Logon/LogonLayer.csb");
    initLogo();
    initLogin();
}

void LogonScene::initLogo() {
    logo_ = &logonLayer_->add<Sprite>("IMGUI/LogonRes/logo1.png");
    logo_->name = "logo";
    logo_->anchor = {0, 1};
    logo_->setScale(BGScale);
}

void LogonScene::initLogin() {
    MusicDirector::initVolume();
    LoadFile::requireDataLoad(the<Session>());

    auto& enterBtn = logonLayer_->add<UIButtonEx>("IMGUI/LogonRes/loginBtn.png");
    enterBtn.name = "enterBtn";
    enterBtn.pos = {GS_SCREEN_CENTER.x, 115};
    enterBtn.mysetScale(0.85f);
    enterBtn.onClick = MusicDirector::playUISure;
}

// The logo keeps to the window's corner, not to the content's.
void LogonScene::fit(Size visibleSize) {
    Scene::fit(visibleSize);
    logo_->pos = {0, GS_SCREEN_HEIGHT + SCALEOFFSET()};
}

void LogonScene::onEnter() {
    the<MyApp>().setTimeoutRelogon(false);
}

void LogonScene::onExit() {
    the<MyApp>().setTimeoutRelogon(true);
}
