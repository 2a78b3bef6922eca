/*
 * Derives a unit's effective stats on demand from its card's values, the shares added during the
 * battle and the rules of the mode. The constructor settles weapon mastery, a leader's reach and
 * fashion, and the harem bonuses; after that the getters work from the running sums, so an add
 * counts from the next query. Some queries also change state: a sure hit, a set hit chance and a
 * defence ignored once are cleared by the getter that reads them, so ask once per hit.
 */
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"

#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/FightData.h"

namespace {

// Far above 100 because the first battle's rating still has the defender's dodge taken off it:
// 1000 against a dodge of 60 leaves 940.
constexpr double sureHit = 1000, leastHitChance = 40;  // percent
constexpr int outclassingLevels = 10;
constexpr double defenceDivisor = 0.8;
constexpr double tutorialLeaderHpRate = 10;
constexpr double leastSpeedShare = 0.1, leastSpeed = 10;

struct Mastery {
    double atkRate = 1, hitRight = 0;
};

// Stages C, B and A pick entry 0, 1 or 2; any other stage earns nothing. Fu gains hit rating
// instead of attack: 5, 10 or 15 points.
Mastery UseWeaponRight(WeaponType weapon, std::string_view stage) {
    const int grade = stage == "C" ? 0 : stage == "B" ? 1 : stage == "A" ? 2 : -1;
    if (grade < 0) return {};
    switch (weapon) {
    case WeaponType::Jian:
    case WeaponType::Mo:
    case WeaponType::Qiang:
    case WeaponType::Gong: return {.atkRate = std::array{1.05, 1.15, 1.25}[grade]};
    case WeaponType::Fu: return {.hitRight = 5.0 * (grade + 1)};
    case WeaponType::Zhang: return {.atkRate = std::array{1.2, 1.3, 1.4}[grade]};
    default: return {};
    }
}

int reachOfLeader(std::string_view armId) {
    const std::string plain = HFunc::getDefaultLeaderIdByAnimId(armId);
    return plain == "a03" ? 3 : plain == "a04" || plain == "a05" ? 4 : 1;
}

}  // namespace

// Members are initialised in the order of their declaration: info_ has to stay ahead of
// baseAttack, which reads it through base().
FightFactor::FightFactor(std::string_view initId, SoldierGroupType side, CardInfo info, const FightRules& rules)
    : info_(std::move(info)),
      rules_(rules),
      side_(side),
      soldierType_(FightData::soldierTypeOf(initId)),
      baseAttack(base().baseAttack_) {
    const Mastery mastery = UseWeaponRight(base().weaponType_, base().baseUseWeaponStage_);
    useEquipAtkRate = mastery.atkRate;
    useEquipHitRight = mastery.hitRight;
    superSkillType_ = enumCrystalType(the<DICT>().getBaseCardByCid(initId)["super_skill_type"].toInt(-1));

    if (info_.leaderInfo) info_.base.atkRange_ = reachOfLeader(initId);
    // Fashion power enters as shares, through the same adds that buffs use: 0.1 is 10 % more. The
    // tutorial leaves it out.
    if (info_.leaderInfo && !rules_.newbie) {
        const MainStats& fashion = info_.leaderInfo->fashion_power;
        addAtk(fashion.attack);
        addDefence(fashion.defence);
        addMDefence(fashion.mdefence);
        addHpF(fashion.hp);
    }
    if (!info_.beauty.empty()) harem_ = HaremData::getOppositeADD(info_.beauty);
    // Has to follow the assignment above, which would bring the pets back.
    if (soldierType_ != SoldierType::Leader) harem_.pets.clear();
}

// Mastery scales the weapon but not the treasure: 200 points with an add of 0.1 at rate 1.25 make
// 275, and a treasure of 30 makes that 305.
double FightFactor::getRealEquipAttack() const {
    return base().eqAttack_ * (1 + fEqAtkAdd) * useEquipAtkRate + base().baby_.attack;
}

// This changes baseAttack itself and nothing takes it back, so a second call multiplies again.
// With no stronger side given, nobody gains.
void FightFactor::checkPvpBiggerFPAtkAdd(std::optional<SoldierGroupType> biggerFightPowerSide) {
    if (rules_.isDuel() && side_ == biggerFightPowerSide) baseAttack *= rules_.pvp_bigger_atk_rate;
}

// The duel rate scales everything, the tutorial rate only the unit's own part. 1000 points with an
// add of 0.2, a treasure of 100 and 50 flat points give 1350; a duel at rate 2 gives 2700, while
// the tutorial's leader gets 12000.
double FightFactor::getRealHp() const {
    const double own = base().baseHp_ * (1 + fHpAdd), whole = own + base().baby_.hp + iBaseHpAdd;
    if (rules_.isDuel()) return whole * rules_.pvp_hp_rate;
    return rules_.newbie && soldierType_ == SoldierType::Leader ? own * tutorialLeaderHpRate : whole;
}

double FightFactor::getRealDefence() {
    // The exchange stands first so that the one-shot flag is used up even while the lasting one is
    // set; the other way round, it would survive to a later hit.
    if (std::exchange(bDefIgnoredOnce, false) || bDefIgnored) return 0;
    // A base of 80 counts as 100 after the division, and as 150 with an add of 0.5; the treasure
    // comes on top, unscaled.
    return base().baseDefence_ / defenceDivisor * (1 + fDefenceAdd) + base().baby_.defence;
}

double FightFactor::getRealMDefence() const {
    return base().baseMdefence_ / defenceDivisor * (1 + fMdefenceAdd) + base().baby_.mdefence;
}

double FightFactor::getRealHitRight(AtkType type) const {
    if (rules_.firstBattle) return sureHit;
    const double rating = base().baseHitRight_ + base().eqHitRight_ + useEquipHitRight + base().baby_.hit_right;
    return rating * (1 + fHitRightAdd + (type == AtkType::Magic ? fMaHitRightAdd : 0));
}

// The order matters: a sure hit returns before the set chance is touched, which therefore waits
// for the next query. At the end, a rating of 70 against a dodge of 50 leaves 20, which the limit
// lifts to 40; without the limit the result can even be negative.
double FightFactor::getFinalHitRight(FightFactor& atker, AtkType type) const {
    if (std::exchange(atker.bSureHitRight, false)) return sureHit;
    if (const auto set = std::exchange(atker.tempFinalHitRight, std::nullopt)) return *set;
    if (getLv() - atker.getLv() >= outclassingLevels) return 100;
    return std::max(atker.getRealHitRight(type) - getRealHitVoid(), atker.bHitRightLimit ? leastHitChance : 0);
}

// Reading does not use up a sure critical hit; resetBSureCriticalHit() has to do that. The
// treasure's points are divided by 4 too: 60 with an add of 0.5, plus 10, gives 25 percent.
double FightFactor::getRealCriticalHit() const {
    if (sureCriticalFixAdd) return 100;
    return (base().baseCriticalHit_ * (1 + fCriticalHitAdd) + base().baby_.critical_hit) / 4;
}

double FightFactor::getRealCriticalFix() const {
    return base().baseCriticalFix_ * (1 + fCriticalFixAdd + sureCriticalFixAdd.value_or(0));
}

// Two floors apply: slowed by 0.95, a base of 200 keeps a tenth, 20, while a base of 50 would fall
// to 5 and is held at 10.
double FightFactor::getRealSpeed() const {
    return std::max(base().baseSpeed_ * std::max(1 + fSpeedAdd, leastSpeedShare), leastSpeed);
}

// The floor also keeps getRealAtkCD() from dividing by zero: a cooldown of 3 seconds grows to 30
// at most.
double FightFactor::getRealAtkSpeed() const {
    return std::max(1 + atkSpeedAdd, leastSpeedShare);
}

double FightFactor::getFPetKezhiAdd(enumCrystalType colour) const {
    const auto add = petKezhiAddDic.find(colour);
    return add == petKezhiAddDic.end() ? 0 : add->second;
}

std::string FightFactor::getLeaderId() const {
    return info_.leaderInfo ? info_.leaderInfo->leader_id : "";
}

std::string FightFactor::getShaper() const {
    return info_.leaderInfo ? info_.leaderInfo->shaper : "";
}

std::string FightFactor::getUseTitle() const {
    return info_.leaderInfo ? info_.leaderInfo->use_title : "";
}

std::optional<FightFactor::Fashion> FightFactor::getLeaderFashionData() const {
    const LeaderInfo* leader = getLeaderInfo();
    if (!leader || rules_.firstBattle) return std::nullopt;
    const ItemModule* fashion = the<ItemData>().getAllUserItemsByItemId(leader->leader_fashion);
    if (!fashion) return std::nullopt;
    return Fashion{HFunc::getLeaderArmId(leader->leader_id, fashion->type_), leader->use_fashion_lgw};
}
