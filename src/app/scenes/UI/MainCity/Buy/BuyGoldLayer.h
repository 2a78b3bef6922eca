#pragma once

#include "app/scenes/UI/MainCity/Buy/DailyPurchaseLayer.h"

// Turns diamonds into gold. Tells its opener whether any was bought.
class BuyGoldLayer final : public DailyPurchaseLayer {
public:
    BuyGoldLayer() : DailyPurchaseLayer("gold", Req::BuyBuyGold) {}

private:
    void initUI() override;
    void showQuote(const Quote&, int64_t count) override;
    void cbRequest(Request, const Json& reply) override;
};
