/*
 * A cell that is filled by goods id and marked as selected separately, so its owner has to call
 * both after each change of the choice.
 */
#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Shops/ShopData.h"

// One of a shop's goods in a list.
class ShopCellNode final : public UiNode {
public:
    static constexpr GridShape shape{386, 260};

    ShopCellNode() : UiNode("CSB/MainCity/Shop/ShopCellNode.csb") {}

    void updateUI(const ShopPage&, ShopList, std::string_view goodsId, Callback<> onTap);
    void setSelected(bool selected) { ui_.show("selected", selected); }

private:
    void showPrice(const ShopPage&, const ShopModule&);
};
