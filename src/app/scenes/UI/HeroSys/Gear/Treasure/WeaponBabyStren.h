#pragma once

#include "app/scenes/UI/HeroSys/Gear/ForgeDialog.h"
#include "app/scenes/UI/HeroSys/Gear/Treasure/TreasureFeed.h"

// Feeds a treasure up to five experience items or spare treasures, for one gold a point.
class WeaponBabyStren final : public ForgeDialog {
public:
    explicit WeaponBabyStren(GearShown shown) : ForgeDialog(std::move(shown)) {}

private:
    void initUI() override;
    void updateUI() override;
    void turned() override;
    void forged() override;
    void showGrowth(const WeaponBabyModule&);
    void showSlots();
    bool hasRoom() const;  // for more than is chosen; if not, a toast says why
    void choose(size_t slot);
    void autoAdd();
    void strengthen();
    void useUp();  // what is chosen

    TreasureFeed feed_;
    Weak<CLayerBase> popup_;  // about this piece
    int levelBefore_ = 1;
};

// The materials for one slot. It tells of the one that is tapped, or of an empty id to empty the slot, and closes.
class WeaponBabyChoose final : public CLayerBase {
public:
    WeaponBabyChoose(TreasureFeed, size_t slot, std::string_view fedUtid, Callback<std::string> onChosen);

private:
    void initUI() override;
    void fill(const Ui& cell, const std::string& material);

    TreasureFeed feed_;
    std::vector<std::string> entries_;
    Callback<std::string> onChosen_;
};
