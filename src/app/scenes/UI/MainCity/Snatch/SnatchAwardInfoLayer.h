#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Events/SnatchData.h"

// A good of the lottery in one of its cycles: who has bought which numbers, and which has won. Arrows lead to the
// cycles before and after it, up to the newest of when it was opened.
class SnatchAwardInfoLayer final : public CLayerBase {
public:
    SnatchAwardInfoLayer() : CLayerBase{{.bDark = true}} {}

    // The place of the winner among the buyers, from 1; 0: he isn't there.
    static int isHitPledged(const SnatchDetails&);

private:
    void initUI() override;
    void updateUI() override;
    void fillBuyer(const Ui& row, const Json& buyer) const;
    void cbArrowBtn(int step);
    void cbRequest(Request, const Json&) override { updateUI(); }
    void cbRefused(Request) override { cycle_ = details_.cycle; }
    void showSnatchNumber(std::vector<int64_t> numbers);
    void setPineMove();

    int64_t cycle_ = 0, newest_ = 0;
    SnatchDetails details_;
    GridView* buyers_ = nullptr;
};
