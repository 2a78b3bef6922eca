#pragma once

#include "engine/scene/Node.h"

// The flowers and eggs that other players have sent, `the<FlowersAndEggs>()`: replies add them up until they are
// shown. The session owns it.
class FlowersAndEggs final : public virtual Mortal {
public:
    FlowersAndEggs();

    void doShowFlowerAndEgg();  // toasts and plays what has arrived since the last call
    // Each does nothing while its effect plays.
    void showFlower();
    void showEgg();

private:
    int64_t flowerNum = 0, eggNum = 0;
    Weak<Node> flowerNode, comUIArmature;
};
