#include "app/scenes/MainScene.h"

#include <algorithm>

#include "CommDef.h"
#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Player/UserData.h"
#include "app/MyApp.h"
#include "app/Openers.h"

Owned<Scene> makeMainScene() {
    return make<MainScene>();
}

void MainScene::init() {
    const UserModule& user = the<UserData>().getUserInfo();
    const Layout ui = Layout::load(content(), "CSB/MainCity/MainScene.csb");
    topBar_ = &ui.get("topBar");
    ui.get("playerHead").add<ComLeaderHead>(PlayerHead::of(user));
    ui.get<Label>("playerName").setText(user.name_);
    if (const AreaInfo* area = user.getAreaInfo()) ui.get<Label>("playerArea").setText(area->showName);
    ui.get("logoutBtn").add<UIButtonEx>("IMGUI/Common/back.png").onClick = [] {
        MusicDirector::playUIRecall();
        the<MyApp>().reLogon();
    };
}

// A flat window cuts off the content's top.
void MainScene::fit(Size visibleSize) {
    BaseScene::fit(visibleSize);
    topBar_->pos.y = GS_SCREEN_HEIGHT + std::min(0.f, SCALEOFFSET());
}

void MainScene::onEnter() {
    BaseScene::onEnter();
    MusicDirector::playMusic(MusicDirector::getMainCityMuisc());
}
