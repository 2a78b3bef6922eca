#pragma once

#include "app/scenes/Fight/Soldier/Enemy.h"

class FakeBigBoss;

// A boss that never walks, and fills the column before him too: three proxies stand there, which pass on whatever
// reaches them. They die, rise and leave with him. Distances to any of the four count columns only.
class BigBoss final : public Enemy {
public:
    using Enemy::Enemy;

    Soldiers setFakeBigBoss();  // once he stands on his cell; the proxies are enemies like any other

    bool getBBigBoss() const override { return true; }
    Point getBShotPos() const override { return pos; }
    void searchTarget() override {}

private:
    void deadEv() override;
    void reviveEv() override;
    void leaveField() override;

    std::vector<Weak<FakeBigBoss>> proxies_;
};

// One cell of a big boss. It shows nothing and does nothing.
class FakeBigBoss final : public BaseSoldier {
public:
    explicit FakeBigBoss(BigBoss&);

    void setBDead(bool dead) { bDead_ = dead; }

    bool getBBigBoss() const override { return true; }
    Point getBShotPos() const override { return parentBoss_->getBShotPos(); }
    bool getCanRevive() const override { return parentBoss_->getCanRevive(); }

    void doNormalBeaten(BaseSoldier& atker, double segRate) override { parentBoss_->doNormalBeaten(atker, segRate); }
    double underSkAtk(BaseSoldier& atker, const SkillHit&) override;
    double doBeaten(BaseSoldier& atker, const SkillHit& hit) override { return parentBoss_->doBeaten(atker, hit); }
    double doSquirtedHurt(double harm, BaseSoldier* atker) override { return parentBoss_->doSquirtedHurt(harm, atker); }
    double doSecKilled(BaseSoldier& atker) override { return parentBoss_->doSecKilled(atker); }
    void underBuffAtk(double harm, BaseSoldier* atker) override { parentBoss_->underBuffAtk(harm, atker); }
    void underSpecialSkAtk(const SpecialSkEffect::Params& params) override { parentBoss_->underSpecialSkAtk(params); }
    void recoverHp(double amount) override { parentBoss_->recoverHp(amount); }
    void addBuff(const BuffParams& buff) override { parentBoss_->addBuff(buff); }
    void interrupt(Interrupt how) override { parentBoss_->interrupt(how); }

    void allInit() override {}
    void doEvent(SoldierEvent) override {}
    void startFight(Start) override {}
    void searchTarget() override {}
    void addAnger(double, EvenDead) override {}
    bool checkKongSkRelease(KongSkillType, double) override { return false; }

private:
    void init() override;
    std::string figureFile() const override { return {}; }
};
