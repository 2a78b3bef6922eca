#pragma once

#include "app/scenes/Fight/Soldier/BaseSoldier.h"

// A unit of a battle that nobody steers. A hero gains no anger, and releases its super skill when the crystal schedule
// pays for it. A leader runs his god weapon's and his gods' skills by cooldown and chance, and changes shape when his
// anger is full and his side has heroes of all three colours.
class PvpSoldier : public BaseSoldier {
public:
    static constexpr double maxMieTime = 15;

    bool getBLeader() const override { return soldierType_ == SoldierType::Leader; }
    void setHeaderArrow() override {}
    void doEvent(SoldierEvent) override;
    void startFight(Start = Start::fresh) override;
    void addAnger(double points, EvenDead = EvenDead::no) override;

    bool getMieTimeUp() const override { return getCurMieCDTime() >= maxMieTime; }
    // True: it has released, and a crystal is due. A hero who begins to sing pays at once, and answers false.
    bool checkReleaseMieSkill();

protected:
    PvpSoldier(std::string unitId, SoldierGroupType side, int statisticsTag)
        : BaseSoldier(std::move(unitId), side, statisticsTag) {}

    void init() override;
    void deadEv() override;
    void checkReleaseAngerSkill() override {}

private:
    struct TimedSkill {
        SkillSlot slot;
        int cooldown, gathered = cooldown;
    };

    void setB3Color();
    void startSkCD();
    void cdUpdate();
    bool judgeLeaderSkill(SkillSlot) const;
    void triggerSkill(SkillSlot);
    void dealReleaseSk(SkillSlot) const;
    void checkLeaderKongSkill();

    void spendMie();
    void startMieTick();
    void updateMie();

    std::array<TimedSkill, 2> timedSkills_{{{SkillSlot::Shen, FightData::shenCD}, {SkillSlot::Hu, FightData::huCD}}};
    Handle skCDTick_, mieTick_;
    bool b3Color_ = false;
};
