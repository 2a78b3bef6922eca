#include "app/scenes/Fight/Skill/SkSoldierShift.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr int formRange = 2;

}  // namespace

void SkSoldierShift::playShift(int skIdx) {
    skIdx_ = skIdx;
    owner_.bShift = !owner_.bShift && the<FightDirector>().getIsFightState();
    owner_.atkRange = owner_.bShift ? formRange : owner_.getFightFactor().getAtkRange();
    if (!owner_.bShift) {
        endForm();
        owner_.buffList.removeAllBuff();
    }
    owner_.replaceArmature(owner_.bShift ? owner_.id + "C" + std::to_string(skIdx) : owner_.id);
    owner_.playShiftArAnim();
}

void SkSoldierShift::shapeBack() {
    if (owner_.bShift) playShift(skIdx_);
}

void SkSoldierShift::shiftAttack(std::string_view events, BaseSoldier* target) {
    if (skIdx_ == 3) owner_.getBaseSkill().doMieSkill(events, target);
    if (skIdx_ == 6) owner_.getBaseSkill().doAoSkill(events, target);
}

void SkSoldierShift::endForm() {
    if (const auto undo = std::exchange(undo_, nullptr)) undo();
}
