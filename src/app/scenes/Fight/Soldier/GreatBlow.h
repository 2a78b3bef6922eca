#pragma once

#include "engine/scene/Node.h"

class BaseSoldier;

// A boss's great blow, for a row of monsters with "great_blow". Now and then, when his foes could let their god weapon
// fly at once, he stops and raises his own weapon, and red marks lie under all of them. The god weapon breaks the blow,
// and so does whatever else stops him. If they still could and didn't, all who stand there fall. The boss owns it.
class GreatBlow final : public Node {
public:
    explicit GreatBlow(BaseSoldier& boss) : boss_(boss) {}

    static GreatBlow* ofTheWave();  // of the boss who lives, if he has one

    void begin();  // with the boss's fight
    void breakOff();
    bool isRaised() const { return isRaised_; }

private:
    void waitToRaise(double seconds);
    void raise();
    void mark();
    bool lower();  // whether it was raised
    void strike();

    BaseSoldier& boss_;
    Handle next_, marks_;
    bool isRaised_ = false;
};
