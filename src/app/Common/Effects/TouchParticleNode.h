#pragma once

#include "app/Network/RequestTarget.h"
#include "engine/scene/Node.h"

// A scene's touch view: sees every finger come down, also while the scene is locked, and takes none. It draws a spark
// there. The first touch after midnight asks the server for the new day's data; until it has come, so does the first in
// each scene.
class TouchParticleNode final : public Layer, public RequestTarget {
private:
    void init() override;
    bool touchBegan(const Touch&) override;
    void onExit() override;
    void checkNewDay();
    void cbRequest(Request, const Json&) override { dayBefore_.clear(); }

    std::string dayBefore_;  // while the new day's data hasn't come
};
