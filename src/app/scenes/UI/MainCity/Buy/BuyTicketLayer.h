#pragma once

#include "app/scenes/UI/MainCity/Buy/DailyPurchaseLayer.h"

// Buys sweep tickets for diamonds, and counts down to the next free one. Tells its opener whether any were bought.
class BuyTicketLayer final : public DailyPurchaseLayer {
public:
    BuyTicketLayer() : DailyPurchaseLayer("ticket", Req::BuyBuyTicket) {}

private:
    void initUI() override;
    void showQuote(const Quote&, int64_t count) override;
    void showTime();
};
