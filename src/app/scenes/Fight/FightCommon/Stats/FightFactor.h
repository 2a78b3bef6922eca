#pragma once

#include <map>
#include <optional>

#include "app/Data/Companions/HaremBonuses.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"
#include "app/scenes/Fight/FightCommon/Stats/FightRules.h"

// A unit's stat sheet: the values that it was made from, and all that skills, buffs and talents have added. It knows
// no unit and no battle. An add is a share (0.15 is 15 % more) unless it says otherwise; who lent one takes it back by
// adding its negative.
class FightFactor {
public:
    // `initId` is its unit's: "13_card", "m01", or a leader's figure, which decides the reach.
    FightFactor(std::string_view initId, SoldierGroupType side, CardInfo, const FightRules& = FightRules::current());

    // Attack.
    void addAtk(double f) { fAtkAdd += f; }
    double getRealAttack() const { return baseAttack * (1 + fAtkAdd); }
    void addEqAtk(double f) { fEqAtkAdd += f; }
    double getRealEquipAttack() const;  // no defence stops it
    void addSkAtkF(double f) { fAtkSkAdd += f; }
    double getRealSkAtkF() const { return 1 + fAtkSkAdd; }
    void addNorAtkF(double f) { fAtkNorAdd += f; }
    double getRealNorAtkF() const { return 1 + fAtkNorAdd; }
    void addSquirtF(double f) { fSquirtAdd += f; }
    double getRealSquirtF() const { return 1 + fSquirtAdd; }  // of what splashes from it to its neighbours
    // Each time that the unit starts to fight, but for a revival.
    void checkPvpBiggerFPAtkAdd(std::optional<SoldierGroupType> biggerFightPowerSide);

    // Hit points and defences. What an attacker ignores is the damage formula's business.
    void addHpF(double f) { fHpAdd += f; }
    void addHpI(double points) { iBaseHpAdd += points; }
    double getRealHp() const;
    void addDefence(double f) { fDefenceAdd += f; }
    double getRealDefence();  // any query uses up `setBDefIgnoredOnce`
    void addMDefence(double f) { fMdefenceAdd += f; }
    double getRealMDefence() const;
    void setBDefIgnored(bool ignored) { bDefIgnored = ignored; }  // its own physical defence counts as 0
    void setBDefIgnoredOnce() { bDefIgnoredOnce = true; }

    // Hitting and dodging.
    void addHitRight(double f) { fHitRightAdd += f; }
    void addMaHitRight(double f) { fMaHitRightAdd += f; }  // for magic attacks only
    double getRealHitRight(AtkType) const;
    void addHitVoid(double f) { fHitVoidAdd += f; }
    double getRealHitVoid() const { return base().baseHitVoid_ * (1 + fHitVoidAdd) + base().baby_.hit_void; }
    // The chance in percent that `atker` hits this unit. It uses up the attacker's sure hit, or else its set chance.
    double getFinalHitRight(FightFactor& atker, AtkType) const;
    void setBSureHitRight() { bSureHitRight = true; }
    void resetBSureHitRight() { bSureHitRight = false; }
    void setTempFinalHitRight(std::optional<double> percent) { tempFinalHitRight = percent; }
    std::optional<double> getTempFinalHitRight() const { return tempFinalHitRight; }
    void setBHitRightLimit(bool floored) { bHitRightLimit = floored; }  // it hits 40 times in 100 at least
    bool getBHitRightLimit() const { return bHitRightLimit; }

    // Critical hits. The two chances are in percent.
    void addCriticalHit(double f) { fCriticalHitAdd += f; }
    double getRealCriticalHit() const;
    void addCriticalFix(double f) { fCriticalFixAdd += f; }
    double getRealCriticalFix() const;
    double getRealCriticalDef() const { return base().baseCriticalDef_; }
    void addFLuck(double f) { fLuckAdd += f; }
    double getBaseLuck() const { return base().baseLuck_ * (1 + fLuckAdd) + base().baby_.luck; }
    double getRealCriticalVoid() const { return rules_.firstBattle ? 0 : getBaseLuck() / 2; }
    // Its next damage is critical, and so much more.
    void setBSureCriticalHit(double criticalFixAdd = 0) { sureCriticalFixAdd = criticalFixAdd; }
    void resetBSureCriticalHit() { sureCriticalFixAdd.reset(); }

    // Speeds. No slowing stops a unit altogether.
    void addSpeed(double f) { fSpeedAdd += f; }
    double getRealSpeed() const;
    void addAtkSpeed(double f) { atkSpeedAdd += f; }
    double getRealAtkSpeed() const;
    double getRealAtkCD() const { return base().atkCD_ / getRealAtkSpeed(); }

    // Damage that it takes, and that it deals: of any kind, physical, magic.
    void addHurt(double f) { taken_.any += f; }
    void addPhHurt(double f) { taken_.physical += f; }
    void addMaHurt(double f) { taken_.magic += f; }
    double getHurtTakenF(AtkType type) const { return taken_.factor(type); }
    void addAtkHurt(double f) { dealt_.any += f; }
    void addAtkPhHurt(double f) { dealt_.physical += f; }
    void addAtkMaHurt(double f) { dealt_.magic += f; }
    double getHurtDealtF(AtkType type) const { return dealt_.factor(type); }

    // From companions: points added to each hit, and a change of the factor of a country that restrains it.
    void addIPetHurtAdd(double points) { iPetHurtAdd += points; }
    double getIPetHurtAdd() const { return iPetHurtAdd; }
    void addFPetKezhiAdd(enumCrystalType colour, double f) { petKezhiAddDic[colour] += f; }
    double getFPetKezhiAdd(enumCrystalType) const;
    const auto& beautyBuffData() const { return harem_.companions; }
    const auto& petSkillData() const { return harem_.pets; }  // only a leader's has any

    // Who it is.
    const CardInfo& getCardInfo() const { return info_; }
    const FightFactorModule& getModuleData() const { return info_.base; }
    const LeaderInfo* getLeaderInfo() const { return info_.leaderInfo.get(); }
    const FightRules& rules() const { return rules_; }
    SoldierGroupType side() const { return side_; }
    enumCrystalType getSuperSkillType() const { return superSkillType_; }  // that of its unit's card, if any
    AtkType getAtkType() const { return base().atkType_; }
    WeaponType getWeaponType() const { return base().weaponType_; }
    CountryType getCountryType() const { return base().countryType_; }
    SexType getSexType() const { return base().sexType_; }
    const std::vector<FeatureType>& getFeature() const { return info_.feature; }
    int getLv() const { return base().lv_; }
    int getOfficeLv() const { return info_.officeLv; }
    int getStage() const { return info_.stage; }
    int getStar() const { return info_.star; }
    int getAtkRange() const { return base().atkRange_; }
    int64_t getFightPower() const { return base().fightPower_; }
    const std::string& getWid() const { return base().wid_; }
    const std::string& getName() const { return info_.name; }
    // Empty but for a leader.
    std::string getLeaderId() const;
    std::string getShaper() const;
    std::string getUseTitle() const;

    struct Fashion {
        std::string armId;
        bool use_fashion_lgw = true;  // the god weapon is shown, not the fashion's own
    };
    std::optional<Fashion> getLeaderFashionData() const;

private:
    struct HurtAdds {
        double any = 0, physical = 0, magic = 0;
        double factor(AtkType type) const { return (1 + (type == AtkType::Magic ? magic : physical)) * (1 + any); }
    };

    const FightFactorModule& base() const { return info_.base; }

    CardInfo info_;
    FightRules rules_;
    SoldierGroupType side_;
    SoldierType soldierType_;
    enumCrystalType superSkillType_ = enumCrystalType::none;
    HaremBonuses harem_;
    double baseAttack;
    double useEquipAtkRate = 1, useEquipHitRight = 0;  // by its mastery of the weapon

    double fAtkAdd = 0, fEqAtkAdd = 0, fAtkSkAdd = 0, fAtkNorAdd = 0, fSquirtAdd = 0;
    double fHpAdd = 0, iBaseHpAdd = 0, fDefenceAdd = 0, fMdefenceAdd = 0;
    double fHitRightAdd = 0, fMaHitRightAdd = 0, fHitVoidAdd = 0;
    double fCriticalHitAdd = 0, fCriticalFixAdd = 0, fLuckAdd = 0;
    double fSpeedAdd = 0, atkSpeedAdd = 0;
    HurtAdds taken_, dealt_;
    double iPetHurtAdd = 0;
    std::map<enumCrystalType, double> petKezhiAddDic;

    bool bHitRightLimit = true, bSureHitRight = false, bDefIgnored = false, bDefIgnoredOnce = false;
    std::optional<double> tempFinalHitRight, sureCriticalFixAdd;
};
