/*
 * Builds an obstacle from its table row and wears it down by a fixed amount per hit. Normal blows
 * and skills both end in takeFixedHarm, which looks only at the type of the attack.
 */
#include "app/scenes/Fight/Soldier/Hinder.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Dict/DICT.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/Damage.h"

void Hinder::init() {
    soldierType_ = SoldierType::Hinder;
    BaseSoldier::init();
    equip({});
    const Json row = the<DICT>().getBaseBarrierById(initId);
    // At least 1, so that no row can make an obstacle that starts without hit points.
    hp = curHp = std::max(1.0, row["hp"].toReal());
    unAttack_ = row["un_attack"].toReal(1);
    unMattack_ = row["un_mattack"].toReal(1);
    addHpBar();
}

void Hinder::doNormalBeaten(BaseSoldier& atker, double) {
    takeFixedHarm(atker, {.atkType = atker.getFightFactor().getAtkType()});
}

double Hinder::doBeaten(BaseSoldier& atker, const SkillHit& hit) {
    takeFixedHarm(atker, {.atkType = hit.atkType.value_or(AtkType::Physics), .bSkill = true});
    return 0;
}

// With 10 hit points and an un_attack of 2, five physical hits break it, whoever deals them. Types
// other than magic count as physical.
void Hinder::takeFixedHarm(BaseSoldier& atker, Harm harm) {
    if (bDead_) return;
    curAtker = atker;
    harm.amount = harm.atkType == AtkType::Magic ? unMattack_ : unAttack_;
    MusicDirector::playFightEffect(Damage::soundOf(harm.atkType));
    setCurrentHp(curHp - *harm.amount);
    hpDown(harm);
}

// Replaces the base's death altogether. The blast goes to the parent because this node is hidden,
// and bDead_ is set before the director rebuilds its lists of the living.
void Hinder::deadEv() {
    FightDirector& director = the<FightDirector>();
    director.checkNewbie(NewbieTPointType::DeadPointType);
    bDead_ = true;
    curHp = 0;
    auto& blast = parent()->add<ComArmature>(ArmatureFile::common("blast"));
    blast.pos = pos;
    blast.z = 100000;
    blast.playAnim("blast");
    visible = false;
    director.setAllLiveArr();
}
