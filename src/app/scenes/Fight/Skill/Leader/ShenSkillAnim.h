#pragma once

#include <optional>
#include <string>

#include "app/scenes/Fight/Soldier/Soldiers.h"
#include "engine/base/Weak.h"

class Node;

// Shows the skill of a leader's god weapon, and says when it lands. By the weapon's position it plays on each target,
// flies along the row, or wraps the leader for his dash. The leader owns it.
class ShenSkillAnim {
public:
    enum AnimPos { onTargets = 1, alongRow, dash };

    explicit ShenSkillAnim(BaseSoldier& leader);

    void playStart();                                      // of the cast
    void playShot(const std::optional<Soldiers>& oppArr);  // a skill that chooses nobody gives no list
    void stop();

private:
    void playOnTargets(const Soldiers&);
    void playAlongRow();

    BaseSoldier& owner_;
    int animPos_ = 0;
    bool shaper_ = false;  // who has taken another shape strikes from afar, and never dashes
    std::string file_, animation_;
    Weak<Node> aura_;
};
