#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/scenes/Fight/Crystals/ComCrystalData.h"

class ProgressBar;

// The tray of the player's crystals, with their number and a bar for the time until the next. It animates what its
// store does; a word that rises from it says where each new crystal came from.
class CrystalBoard final : public CrystalTarget {
public:
    Callback<const ComCrystalData&> onChange;  // after each crystal that has come or gone

    void watch(ComCrystalData&);  // it becomes that store's target, and shows what is there
    void setProgress(double share);

    void addEnergyAnim(enumCrystalType, enumEnergyAddType cause, Callback<> done) override;
    void removeEnergyAnim(size_t index, Callback<> done) override;

private:
    void init() override;
    Node& putCrystal(size_t index, enumCrystalType);
    void showAddType(enumCrystalType, enumEnergyAddType cause);
    void reorderEnergyPos(size_t emptied);
    void refreshEnergyBoard();

    Weak<ComCrystalData> store_;
    Ui ui_;
    ProgressBar* time_ = nullptr;
    std::vector<Node*> slots_;  // from the left
    Weak<Node> popup_;
};
