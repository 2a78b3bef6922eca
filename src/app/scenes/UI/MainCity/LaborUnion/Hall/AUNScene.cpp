/*
 * Makes the guild's hall scene, which builds its layer on the first entry and keeps it for later
 * ones.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNScene.h"

#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNLayer.h"

Owned<Scene> FromCity::guild() {
    return make<AUNScene>();
}

void AUNScene::onEnter() {
    BaseScene::onEnter();
    if (hall_) return;
    hall_ = &content().add<AUNLayer>();
    leavesBy("backBtn");
}
