#pragma once

#include "app/Openers.h"
#include "engine/scene/Director.h"

// Each puts a new scene in the place of the running one; the scenes below it stay.
namespace SceneSwitch {

inline void enterMainScene() {
    the<Director>().replace(makeMainScene());
}
inline void enterDungeonScene() {
    the<Director>().replace(makeDungeonScene());
}
inline void enterFightScene() {
    the<Director>().replace(makeFightScene());
}

}  // namespace SceneSwitch
