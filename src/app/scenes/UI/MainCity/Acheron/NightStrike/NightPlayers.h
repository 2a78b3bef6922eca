#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Campaign/NightStrike.h"

// Another player with his four strongest heroes: one who offers himself as a guard or accomplice, or who travels with a
// caravan.
class NightCellNode final : public UiNode {
public:
    NightCellNode();

    void updateUI(const StrikePlayer&, Callback<> onTap = {});
    void showHelpTip(bool show) { ui_.show("NTip", show); }  // he is the guard

private:
    void initUI() override { showHelpTip(false); }
};

// Those who would travel or rob with the player. He chooses one, or closes it.
class NightSelectHelpNode final : public CLayerBase {
public:
    NightSelectHelpNode() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

    Callback<const StrikePlayer&> onChosen;

private:
    void initUI() override;

    std::vector<StrikePlayer> candidates_;
};

// The box of a popup that shows the chosen companion, or asks for one. `onTap` is to fetch the candidates.
void showCompanion(const Ui& box, const StrikePlayer&, Callback<> onTap);

// The chest as something to be won: "X5", or "X5(2x)" while awards are doubled.
void showChestAward(const Ui&, std::string_view node, std::string_view chest, int64_t count);
