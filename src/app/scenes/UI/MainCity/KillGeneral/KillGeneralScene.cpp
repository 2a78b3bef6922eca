/*
 * Ties the pass to the city: it makes the scene, answers whether the city shows a red dot for it,
 * and puts KillGeneralLayer into the scene with its music.
 */
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralScene.h"

#include "app/Common/Screens/ResDirector.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralLayer.h"

Owned<Scene> FromCity::killGeneral() {
    return make<KillGeneralScene>();
}

bool CityTips::killGeneral() {
    return the<KillGeneralData>().getKillGeneralRed();
}

void KillGeneralScene::init() {
    content().add<KillGeneralLayer>().z = 500;
    leavesBy("btnBack");
}

void KillGeneralScene::onEnter() {
    MusicDirector::playMusic(MusicDirector::getMainCityMuisc());
    BaseScene::onEnter();
}

void KillGeneralScene::onExit() {
    BaseScene::onExit();
    // Comes last, after the base has finished its own leaving.
    ResDirector::unLoadKillGeneralRes();
}
