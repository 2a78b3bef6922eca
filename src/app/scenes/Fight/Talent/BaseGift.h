#pragma once

#include <memory>
#include <vector>

#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/Skill/TypedId.h"

class BaseBuff;
class BaseSoldier;
struct Gift;
struct SkillRecord;

// The talents of one unit, and the moments at which the battle runs them. Every unit owns one for its whole life, made
// after its stat sheet; that of a soldier, leader or obstacle stays empty.
class BaseGift {
public:
    explicit BaseGift(BaseSoldier& owner);
    ~BaseGift();

    bool containId(GiftId) const;
    void addGiftByTeam(GiftId);  // unless it is held already, or unknown
    void removeGiftById(GiftId);
    std::vector<GiftId> ids() const;

    // Its life.
    void checkInit();
    void checkStartFight();
    void checkHpChange();
    void checkRecover();
    void checkDead();
    bool getCanRevive();
    bool doRevive();  // whether a talent has revived it

    // As the attacker.
    void checkAttack(BaseSoldier& target);
    bool getIgnoreDefence();
    bool getIgnoreMDefence();
    double getAttackAdd(BaseSoldier& target);
    void checkNorAtkHitHurt(double hurt, BaseSoldier& target);
    void checkCritical(BaseSoldier& target, double hurt);
    void checkKillOne();

    // As the target.
    double getHurtReduce(BaseSoldier& atker, AtkType);
    void checkVoid();
    bool getImmuneBuff(BaseBuff&);
    void checkBuffTrigger(BaseBuff&);
    bool getImmuneDemension();

    // As an onlooker.
    void checkBuffHarm(BaseBuff&, double harm);
    void checkSoldierDead(BaseSoldier& dead);
    void checkCallSoldierDead(BaseSoldier& dead);

    // For the talents that a skill of their hero sets off; nothing unless it is held.
    void runBySkill(GiftId, const SkillRecord&, BaseSoldier* target = nullptr);

private:
    enum class Until { last, yes };
    template <class Hook, class... Told>
    void tell(Told&&...);
    template <class Hook, class... Told>
    double ask(Until, Told&&...);
    void reorgHeroGift();
    void addPosGift();

    BaseSoldier& owner_;
    std::vector<std::unique_ptr<Gift>> usrGiftArr_;
};
