#pragma once

#include <string>

#include "engine/base/Callback.h"
#include "engine/scene/Action.h"

class BaseSoldier;

// The other form that a unit takes for a while: a leader by his anger skill, a hero by the super skill that his
// `SkSoldierShift` knows. The unit owns it.
class ShapeShift {
public:
    explicit ShapeShift(BaseSoldier& owner) : owner_(owner) {}

    bool getBShift() const { return bShift_; }

    void shapePassAnim();                // a leader's picture passes over the field
    void startShift();                   // a leader changes shape in a moment, or back
    void leaveForm();                    // a leader's, after his one attack
    void shapeBack(Callback<> onBack);   // whoever it is; `onBack` when it stands there in its own form
    void turn(bool shifted, int range);  // then, once the old form's work is undone:
    void show(const std::string& figure);

    void shown();  // its figure has changed: it fights on
    void ownerDied();
    void ownerRevived();

private:
    void shapeShift();

    BaseSoldier& owner_;
    Handle formEnd_, start_;
    bool bShift_ = false;
    Callback<> onBack_;
};
