/*
 * Puts the city into the root scene, fits it to the window, and on entry runs its waiting jumps
 * around the base scene's own entry.
 */
#include "app/scenes/MainScene.h"

#include "app/Common/Labels/RollingNode.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Openers.h"
#include "app/scenes/UI/MainCity/City/City.h"

Owned<Scene> makeMainScene() {
    return make<MainScene>();
}

void MainScene::init() {
    city = &addHomeChild(make<City>(), 10, "city");
    city->setNotice();
}

void MainScene::fit(Size visibleSize) {
    BaseScene::fit(visibleSize);
    city->fit();
    // Only negative offsets move it; a positive one counts as 0.
    marquee().pos.y = std::min(0.f, SCALEOFFSET());  // it stays under the currencies
}

void MainScene::onEnter() {
    city->checkJump();
    BaseScene::onEnter();
    MusicDirector::playMusic(MusicDirector::getMainCityMuisc());
    city->doPoPRootSceneJump();
}
