#pragma once

#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Weak.h"

class BaseSoldier;
class Figure;
class Node;

// Shows the god that a leader has just released, and the god's work. The events of that work are the skill's, for as
// long as the leader goes on with his invocation; what walks along his row strikes each cell by itself. The leader
// owns it.
class TempleSkillAnim {
public:
    explicit TempleSkillAnim(BaseSoldier& leader) : owner_(leader) {}

    void play();

private:
    void removeAnim();
    Figure& addArmature(Node& parent, Point at, int z);
    void show(Figure& effect, bool strikes = true);
    void sendAlongRow(int direction);
    void buryRear();
    void fallOnWeakest();

    BaseSoldier& owner_;
    std::string name_;  // of the god's figure
    std::vector<Weak<Node>> shown_;
};
