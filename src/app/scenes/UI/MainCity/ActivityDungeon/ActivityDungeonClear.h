#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Offers to sweep all the tries that are left in a daily trial, for diamonds. It closes once that is done; the trials'
// screen shows the spoils.
class ActivityDungeonClear final : public CLayerBase {
public:
    explicit ActivityDungeonClear(int trialIndex)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, trialIndex_(trialIndex) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(); }
    int bestDifficulty() const;  // the hardest that was won with all stars; 0: none
    void start();

    const int trialIndex_;
    int64_t shownPrice_ = 0;
};
