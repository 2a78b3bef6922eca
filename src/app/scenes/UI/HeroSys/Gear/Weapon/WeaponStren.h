/*
 * Fits a weapon into the level purchase of `LevelForge`: `ladder()` gives prices and bounds,
 * `showLevel()` previews a level, `buy()` asks for levels and `forged()` reports the outcome.
 */
#pragma once

#include "app/scenes/UI/HeroSys/Gear/ForgeDialog.h"

// Sells a weapon's levels, up to the player's own.
class WeaponStren final : public LevelForge {
public:
    explicit WeaponStren(GearShown shown) : LevelForge(std::move(shown)) {}

private:
    void initUI() override { loadDialog("CSB/HeroSys/WeaponStren.csb", Outside::tap); }
    void updateUI() override;
    void cbEnterAnim() override;
    std::optional<Ladder> ladder() const override;
    void showLevel(int level) override;
    void buy(int levels) override;
    void forged() override;
    bool leadsToStrengthening() const;
};
