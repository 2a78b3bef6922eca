#pragma once

#include "engine/scene/Node.h"

class BaseSoldier;
class Figure;

// What flies from a unit across the battlefield: an animation of the unit's skill figure, a child of the fight node.
// It moves in ticks of 0.02 s, and goes without effect when its shooter has left the field.
class Projectile : public Node {
public:
    void update();  // one tick

protected:
    explicit Projectile(BaseSoldier& atker, BaseSoldier* target);

    // `facing` is the figure's horizontal scale: it is drawn flying left.
    void launch(std::string_view animation, float facing, double speed);
    virtual void tick(BaseSoldier& atker) = 0;
    // One step towards the target's body; true when that has reached or passed the column `goalX`.
    bool flyAt(const BaseSoldier& target, float goalX);
    bool stepBy(Point step, float goalX);
    double stepLength() const;

    Weak<BaseSoldier> atker_, underAtker_;
    Figure* bulletSp = nullptr;

private:
    double speed_ = 0;
};
