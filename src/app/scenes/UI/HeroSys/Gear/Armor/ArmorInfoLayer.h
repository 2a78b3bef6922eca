#pragma once

#include "app/scenes/UI/HeroSys/Gear/ForgeDialog.h"

// The page of a piece of armour, and the door to strengthening and merging it. The armour tab and the smithy open it.
class ArmorInfoLayer final : public GearPopup {
public:
    explicit ArmorInfoLayer(GearShown shown) : GearPopup(std::move(shown)) {}

    Callback<> onStageUp;  // the merging opens, which no arrows turn

private:
    void initUI() override;
    void updateUI() override;
    void openStageUp();
};

// Sells the levels of a piece of armour.
class ArmorStren final : public LevelForge {
public:
    ArmorStren(GearShown shown, Callback<> openStageUp)
        : LevelForge(std::move(shown)), openStageUp_(std::move(openStageUp)) {}

private:
    void initUI() override;
    void updateUI() override;
    std::optional<Ladder> ladder() const override;
    void showLevel(int level) override;
    void buy(int levels) override;
    void forged() override;

    Callback<> openStageUp_;
};
