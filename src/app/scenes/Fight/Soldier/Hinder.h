#pragma once

#include "app/scenes/Fight/Soldier/BaseSoldier.h"

// An obstacle in the middle columns. It stops the enemy; the army knocks it down, and every hit takes the same from it
// however strong the attacker is. Broken, it stays hidden until the wave is cleared, and the layer isn't told.
class Hinder final : public BaseSoldier {
public:
    explicit Hinder(std::string obstacleId) : BaseSoldier(std::move(obstacleId), SoldierGroupType::Hinder) {}

    void doNormalBeaten(BaseSoldier& atker, double segRate) override;
    double doBeaten(BaseSoldier& atker, const SkillHit&) override;

    void addBuff(const BuffParams&) override {}
    void addAnger(double, EvenDead) override {}
    void searchTarget() override {}

private:
    void init() override;
    void stopEv() override {}
    void deadEv() override;
    void takeFixedHarm(BaseSoldier& atker, Harm);

    double unAttack_ = 0, unMattack_ = 0;  // what a physical and a magic hit take
};
