#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Shops/ChargeData.h"

// One product of the top-up screen: a pack of diamonds, or a card.
class ChargeCellNode final : public UiNode {
public:
    ChargeCellNode() : UiNode("CSB/MainCity/Charge/ChargeCellNode.csb") {}

    static std::string priceOf(const ChargeData::Product&, std::string_view channel);  // in its currency

    void updateUI(const ChargeData::Product&, std::string_view channel, Callback<> onTap);
};
