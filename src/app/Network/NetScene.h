#pragma once

#include "engine/scene/Scene.h"

// A scene as the request client sees it; the base of the game's scenes.
class NetScene : public Scene {
public:
    bool bFightScene = false;  // refusals that make a battle pointless leave it

    // The server wants the player to queue before logging in.
    virtual void showQueueLayer() {}
};
