#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Events/SnatchData.h"

// The lottery: its goods, the player's tokens and diamonds, and the latest results.
class SnatchMianLayer final : public CLayerBase {
public:
    SnatchMianLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;

    std::vector<SnatchGood> goods_;
    GridView* list_ = nullptr;
};
