#pragma once

#include "app/Network/RequestTarget.h"
#include "engine/scene/Node.h"

// A scene's touch view: sees every finger come down, also while the scene is locked, and takes none. It draws a spark
// there, and asks the server for the new day's data at the first touch after midnight.
class TouchParticleNode final : public Layer, public RequestTarget {
private:
    void init() override;
    bool touchBegan(const Touch&) override;
    void checkNewDay();
};
