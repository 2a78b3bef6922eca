#pragma once

#include "engine/scene/Node.h"

class BaseSoldier;

// A boss's great blow, for a row of monsters with "great_blow". Now and then, while their leader stands, he stops and
// raises his weapon, and red marks lie under all of his foes. A god weapon that is let fly by then breaks it, and so
// does whatever else stops him; otherwise all who stand there fall. The boss owns it.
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
