#pragma once

#include "app/Common/Screens/Ui.h"

// The player's wood, stone, iron and herbs. A tap buys more.
class ResourceBar final : public UiNode {
public:
    ResourceBar() : UiNode("CSB/SLG/ResourceBar.csb") {}

    Callback<> onBought;

private:
    void initUI() override;
    void showAmounts();
};
