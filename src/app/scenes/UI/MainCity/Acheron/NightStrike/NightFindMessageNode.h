#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Campaign/NightStrike.h"

// What has become of the player's caravans and robberies, the latest first, with the cards of those whom he has met.
class NightFindMessageNode final : public CLayerBase {
public:
    NightFindMessageNode() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void fill(const Ui& row, const GrabRecord&);

    std::vector<GrabRecord> records_;
};
