#pragma once

#include "app/TestStage.h"
#include "app/scenes/UI/Arena/FuzionMainLayer.h"
#include "app/scenes/UI/Arena/PvpLayer.h"
#include "app/scenes/UI/Arena/WarlordsLayer.h"

namespace ArenaSteps {

inline const TestStage::Options withThreeArenas{.settings = {.featureLevel = 4}};

// Each tap waits for what it has started.
inline void tap(TestStage& stage, std::initializer_list<std::string> names) {
    for (const std::string& name : names) stage.tap(name).settle().wait(0.2);
}

// Past the city and the picker.
inline void enter(TestStage& stage, Arena arena) {
    if (arena == Arena::single) stage.open<PvpLayer>();
    if (arena == Arena::warlords) stage.open<WarlordsLayer>();
    if (arena == Arena::fuzion) {
        RequestTarget city;
        city.send(Req::ChaosGetChaosInfo);
        stage.settle();
        stage.open<FuzionMainLayer>();
    }
    stage.wait(0.2);
}

// The first heroes that the opponent has, from the left.
inline void ban(TestStage& stage, int count) {
    for (int position = 1; position <= Deck::slots && count > 0; ++position) {
        const std::string place = "enemy/hero" + std::to_string(position);
        if (!stage.get(place).children().front()->visible) continue;
        stage.tap(place);
        --count;
    }
}

}  // namespace ArenaSteps
