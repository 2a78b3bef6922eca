/*
 * Switches a hero between its own figure and a shifted one, and sends its attacks to the skill
 * behind the form.
 */
#include "app/scenes/Fight/Skill/SkSoldierShift.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr int formRange = 2;

}  // namespace

void SkSoldierShift::playShift(int skIdx) {
    skIdx_ = skIdx;
    // A toggle: a shifted hero turns back, and outside the fight the result is always the plain
    // form.
    const bool shifted = !owner_.getBShift() && the<FightDirector>().getIsFightState();
    owner_.shape.turn(shifted, formRange);
    if (!shifted) {
        endForm();
        owner_.buffList.removeAllBuff();
    }
    // Hero "4" with index 3 shows "4C3".
    owner_.shape.show(shifted ? owner_.id + "C" + std::to_string(skIdx) : owner_.id);
}

void SkSoldierShift::shapeBack() {
    if (owner_.getBShift()) playShift(skIdx_);
}

void SkSoldierShift::shiftAttack(std::string_view events, BaseSoldier* target) {
    if (skIdx_ == 3) owner_.getBaseSkill().doMieSkill(events, target);
    if (skIdx_ == 6) owner_.getBaseSkill().doAoSkill(events, target);
}

void SkSoldierShift::endForm() {
    // Emptied before the call, so a nested endForm can't run it twice.
    if (const auto undo = std::exchange(undo_, nullptr)) undo();
}
