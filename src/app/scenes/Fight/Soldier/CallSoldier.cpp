/*
 * Brings summoned fighters and totems onto the field and takes them off again. showSoldier creates
 * one and enterField equips, places and starts it, with an optional timer that kills it. Its death
 * is reported to the caller's skill and to the gifts of living fighters, and after the death
 * animation it leaves the caller's list. A totem also passes its attack frames to the caller's
 * skill.
 */
#include "app/scenes/Fight/Soldier/CallSoldier.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

namespace {

constexpr int shaIdx = 2;

// The speed cut comes with atkF: a factor of 1.5 turns attack 200 into 300 and speed 100 into 90,
// while without one both stay. Defence and hp are always scaled.
FightFactorModule statsOf(const Summon& summon) {
    FightFactorModule stats = summon.cardInfo;
    if (summon.atkF) {
        stats.baseAttack_ *= *summon.atkF;
        stats.baseSpeed_ *= 0.9;
    }
    stats.baseDefence_ *= summon.defF;
    stats.baseMdefence_ *= summon.defF;
    stats.baseHp_ *= summon.hpF;
    if (!summon.wid.empty()) stats.wid_ = summon.wid;
    return stats;
}

// For a caller that is off the grid, the nearest cell of its row counts as its own.
Cell cellBefore(const BaseSoldier& caller) {
    const float x = std::clamp(caller.pos.x, FightData::getRealPos({1, 3}).x, FightData::getRealPos({9, 3}).x);
    const Cell own = caller.cell().value_or(FightData::getFTPos({x, caller.pos.y}).value_or(Cell{5, 2}));
    // The clamp keeps the summon on the grid: a caller in column 1 with forward -1 gets column 1
    // itself.
    return {std::clamp(own.x + caller.forward(), 1, Cell::columns), own.y};
}

}  // namespace

CallSoldier::CallSoldier(const Summon& summon)
    : BaseSoldier(summon.cid.empty() ? summon.caller.initId : summon.cid, summon.caller.getSoldierGroupType()) {
    bCallSoldier = true;
    caller = summon.caller;
}

CallSoldier& CallSoldier::showSoldier(const Summon& summon) {
    auto& soldier = layer().fightNode().add<CallSoldier>(summon);
    soldier.enterField(summon);
    return soldier;
}

// The order matters: stats and place are set before it joins the team and starts to fight.
void CallSoldier::enterField(const Summon& summon, Callback<> onExpiry) {
    FightDirector& director = the<FightDirector>();
    director.getFightScene()->dropAtExit({figureFile(), ArmatureFile::skill(id)});
    summon.caller.addCallSoldier(*this);
    initCardInfo(CardInfo::ofSummon(statsOf(summon)));
    armature->scaleX = summon.caller.armature->scaleX;
    if (summon.bColor) setMyColor();
    layer().place(*this, FightData::getRealPos(cellBefore(summon.caller)));
    director.setSoldierInTeam(*this);
    startFight();
    checkCallCombo();
    // It may have died already in the calls above, and then needs no timer.
    if (!summon.delayTime || bDead_) return;
    after(*summon.delayTime, [this, onExpiry] {
        kill();
        onExpiry();
    });
}

// Stops at the first opponent whose skill is released and makes this summon its target; the rest
// are not asked.
void CallSoldier::checkCallCombo() {
    for (BaseSoldier* opponent : the<FightDirector>().getOpponnetArr(*this))
        if (opponent->checkKongSkRelease(KongSkillType::CallCombo))
            return opponent->getBaseSkill().setCurChosenUnAtker(this);
}

void CallSoldier::deadEv() {
    BaseSoldier::deadEv();
    if (caller) caller->getBaseSkill().callSoldierDeadCallback();
    for (BaseSoldier* unit : the<FightDirector>().getLiveSoldierArr()) unit->getBaseGift().checkCallSoldierDead(*this);
}

void CallSoldier::deadAnimEnd() {
    BaseSoldier::deadAnimEnd();
    if (caller) caller->removeCallSoldier(*this);
    if (!isArmy()) return;
    // Done before judge, so that the battle is judged with the army list up to date.
    the<FightDirector>().resetArmyArr(*this);
    layer().judge();
}

// skillCallback gets true once the totem has entered and false when its time runs out; without a
// delayTime the false does not come from here.
Totem& Totem::showSoldier(const Summon& summon, int skIdx, Callback<bool> skillCallback) {
    auto& totem = layer().fightNode().add<Totem>(summon, skIdx);
    totem.enterField(summon, [skillCallback] { skillCallback(false); });
    skillCallback(true);
    return totem;
}

void Totem::onFrameEvent(std::string_view text) {
    if (!caller || skIdx_ != shaIdx || armature->animation() != "attack") return;
    // Compares the part before the first _ or ~, so ATTACK_1 passes, as does plain ATTACK. The
    // skill still receives the whole text.
    if (text.substr(0, text.find_first_of("_~")) != "ATTACK") return;
    // Set first, so that the skill already has its totem when it runs.
    caller->getBaseSkill().setCurSkillTotem(this);
    caller->getBaseSkill().doShaSkill(text);
}
