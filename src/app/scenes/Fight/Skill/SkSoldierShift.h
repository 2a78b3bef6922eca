#pragma once

#include <functional>
#include <string_view>

class BaseSoldier;

// The form that a hero takes by its super skill: while it lasts, its normal attacks are events of that skill. The unit
// owns it.
class SkSoldierShift {
public:
    explicit SkSoldierShift(BaseSoldier& owner) : owner_(owner) {}

    // Into the form of the skill with that `skIdx`; back, and rid of all buffs, when it is shifted or the fight is
    // over.
    void playShift(int skIdx);
    void shapeBack();
    void shiftAttack(std::string_view events, BaseSoldier* target);

    // Runs once when the present form ends, be it by the hero's death.
    void atFormEnd(std::function<void()> undo) { undo_ = std::move(undo); }
    void endForm();

private:
    BaseSoldier& owner_;
    int skIdx_ = 0;
    std::function<void()> undo_;
};
