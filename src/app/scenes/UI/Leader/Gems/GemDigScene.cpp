/*
 * Lets the city open the gem mine, whose scene holds one GemDigLayer, and learn whether a free dig
 * is left.
 */
#include "app/scenes/UI/Leader/Gems/GemDigScene.h"

#include "app/Data/Leader/GemDigData.h"
#include "app/scenes/UI/Leader/Gems/GemDigLayer.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "engine/base/Services.h"

Owned<Scene> FromCity::gemMine() {
    return make<GemDigScene>();
}

bool CityTips::freeDig() {
    return the<GemDigData>().getCurFreeCount() > 0;
}

void GemDigScene::init() {
    addHomeChild(make<GemDigLayer>());
}
