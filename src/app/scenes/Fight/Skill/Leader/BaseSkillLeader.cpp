/*
 * Gives a leader's BaseSkill two acts: a dash that strikes with the god weapon's skill, and a buff
 * for his living side that depends on his form.
 */
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Skill/Cast.h"
#include "app/scenes/Fight/Skill/Leader/ShenSkillAnim.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr double shapeBuffTime = 6;
constexpr std::pair<std::string_view, BuffType> shapeBuffs[] = {{"a01", BuffType::ShapeShift1},
                                                                {"a02", BuffType::ShapeShift2},
                                                                {"a04", BuffType::ShapeShift4},
                                                                {"a05", BuffType::ShapeShift5}};

}  // namespace

void BaseSkill::doSprintSkill() {
    const SkillRecord* skill = getShenSkill();
    if (!skill || skill->animPos != ShenSkillAnim::dash || !skill->bSprint) return;
    if (!the<FightDirector>().getIsFightState()) return;
    // Runs later, for an opponent the sprint reaches, and holds a bare pointer to the record,
    // which must last as long as the sprint.
    const auto strike = [this, skill](BaseSoldier& opponent) {
        Cast cast(owner_, *skill);
        cast.showHit(opponent);
        opponent.underSkAtk(owner_, {cast.value()});
        // A hindering opponent is spared the buff, but has already taken the damage.
        if (const auto& buff = skill->buff; buff && !opponent.isHinder())
            cast.lay(&opponent, {buff->buffId, buff->buffTime, buff->baseValue, buff->grow, skill->lv});
        owner_.resetAttackCD();
    };
    owner_.sprintBySkill(strike, skill->speed);
}

void BaseSkill::doShapeBuff() {
    // A leader whose id leads to none of these forms gives his side nothing.
    for (const auto& [form, buff] : shapeBuffs)
        if (form == HFunc::getDefaultLeaderIdByAnimId(owner_.id))
            for (BaseSoldier* ally : skillRangeFunc_.getAllSelfLiveArr()) ally->addBuff({buff, shapeBuffTime});
}
