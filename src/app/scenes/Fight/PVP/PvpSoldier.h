#pragma once

#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Soldier/LeaderPilot.h"

// A unit of a battle that nobody steers. A hero gains no anger, and releases its super skill when the crystal schedule
// pays for it. A leader has his pilot.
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
    void checkReleaseAngerSkill() override {}

private:
    void spendMie();
    void startMieTick();
    void updateMie();

    LeaderPilot pilot_{*this, {.shen = 240, .hu = 280}};
    Handle mieTick_;
};
