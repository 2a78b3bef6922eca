#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Shops/ShopModule.h"

// The friends and guild members who can wear a fashion; a tap makes it a gift to one. It stays open for more gifts.
class SendFashionNode final : public CLayerBase {
public:
    SendFashionNode(ShopModule fashion, const Json& players, Callback<> onSent);

private:
    struct Receiver {
        Json player;
        std::string relation;
    };

    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void askToSend(const Json& player);

    ShopModule fashion_;
    std::vector<Receiver> receivers_;
    Callback<> onSent_;
};
