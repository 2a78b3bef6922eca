#pragma once

#include "app/Common/Screens/CLayerBase.h"

class ComPageView;

// The star chests of one floor, a page for each, opened from the floor's chest button.
class FullStarAward final : public CLayerBase {
public:
    explicit FullStarAward(int floor)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, floorIndex(floor) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
    void showState(int page);
    void myNewBie();

    int floorIndex;
    ComPageView* awardView = nullptr;
};
