#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The players of the area by the points that they have won at the lucky wheel, and what the first places win.
class WheelRankLayer final : public CLayerBase {
public:
    WheelRankLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void showAwards();

    Json ranking_;  // of the reply that opened it
    std::vector<Json> players_;
};
