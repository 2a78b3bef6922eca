/*
 * Declares the purchase dialog, which works on its own copy of the good, so the shares left are
 * reckoned from the state at opening.
 */
#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Events/SnatchData.h"

// Asks how many shares of a good to buy.
class SnatchBuyLayer final : public CLayerBase {
public:
    explicit SnatchBuyLayer(SnatchGood good)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, good_(std::move(good)) {}

private:
    void initUI() override;
    void updateUI() override;
    void numNodeCb(int64_t proposed);
    void prompt(SnatchData::Most::Limit);
    void buy();
    void cbRequest(Request, const Json&) override { deleteMe(); }

    SnatchGood good_;
    // Starts at nothing, and buying has no effect until it is raised.
    int64_t count_ = 0;
};
