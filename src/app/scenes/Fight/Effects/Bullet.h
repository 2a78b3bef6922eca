#pragma once

#include "app/scenes/Fight/Effects/Projectile.h"

// A ranged unit's normal attack on its way. It follows its target and lands a normal hit, unless the target dies or
// the fighting ends first. Its shooter places it.
class Bullet final : public Projectile {
public:
    Bullet(BaseSoldier& atker, BaseSoldier& underAtker) : Projectile(atker, &underAtker) {}

private:
    void init() override;
    void tick(BaseSoldier& atker) override;
};
