#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The guild's group buy: the more its members top up together, the more of it each gets back, and the more awards.
class GroupBuyLayer final : public CLayerBase {
public:
    GroupBuyLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override { updateUI(); }

    void claim(int row);

    GridView* list_ = nullptr;
};
