#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Network/RequestTarget.h"

class ShopLayer;
struct ShopModule;

// The normal shop's third tab: fashions for the leader, for the city and as gifts, beside a preview of the chosen one.
class ShopFashionNode final : public UiNode, public RequestTarget {
public:
    explicit ShopFashionNode(ShopLayer& screen) : UiNode("CSB/MainCity/Shop/ShopFashionNode.csb"), screen_(screen) {}

    void updateUI();

private:
    enum Tab { leader = 1, city, gift };

    void initUI() override;
    void cbRequest(Request, const Json& reply) override;
    void showTab(Tab);
    void select(const std::string& goodsId);
    void showHero(const std::string& armature);
    const ShopModule* selection() const;
    void buyOrGive();

    ShopLayer& screen_;
    Tab tab_ = leader;
    std::vector<std::string> goodsIds_;
    std::string selected_, gift_;
    GridView* list_ = nullptr;
};
