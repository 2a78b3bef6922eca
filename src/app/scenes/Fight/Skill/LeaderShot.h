#pragma once

#include "engine/scene/Node.h"

class BaseSoldier;

// The normal attack of a leader who shoots. It plays on the target's `armNode`, deals one segment of the hit at each of
// its frame events, and removes itself.
class LeaderShot final : public Node {
public:
    LeaderShot(BaseSoldier& owner, BaseSoldier& underAtker);

private:
    void init() override;
    void strike();

    Weak<BaseSoldier> owner_, underAtker_;
    int segment_ = 0;
};
