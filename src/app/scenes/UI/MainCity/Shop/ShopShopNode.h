#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Shops/ShopData.h"

class ShopFashionNode;
class ShopLayer;

// One shop on the shop screen: its tabs, its goods and its refresh button.
class ShopShopNode final : public UiNode {
public:
    ShopShopNode(ShopLayer& screen, std::string shopType)
        : UiNode("CSB/MainCity/Shop/ShopShopNode.csb"), screen_(screen), shopType_(std::move(shopType)) {}

    void updateUI();  // from the store; the tab and the list's place stay

private:
    void initUI() override;
    void addTabs();
    void showTab(ShopList);
    void updateRefreshBtn();
    const ShopPage& page() const;

    ShopLayer& screen_;
    std::string shopType_;
    ShopList tab_ = ShopList::goods;
    int64_t refreshPrice_ = 0;  // as it is drawn
    std::vector<std::string> goodsIds_;
    GridView* list_ = nullptr;
    Weak<ShopFashionNode> fashions_;
};
