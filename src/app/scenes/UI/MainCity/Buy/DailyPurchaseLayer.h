#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "rules/trade/Prices.h"

class NumAddNodeEasy;

// The base of the dialogs in which the player picks a number of today's purchases of one kind. The number stops at
// the VIP level's limit and at what the diamonds pay for; a further press says why.
class DailyPurchaseLayer : public CLayerBase {
protected:
    DailyPurchaseLayer(std::string_view kind, Request request)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
          kind_(PurchaseKind::of(kind)),
          request_(request) {}

    void addPicker(std::string_view holder);
    void buy();
    void updateUI() final;
    void cbRequest(Request, const Json&) override;

private:
    virtual void showQuote(const Quote&, int64_t count) = 0;  // the count is 1 also when none is left

    Quote quote() const;
    int64_t canBuyNum() const;
    void propose(int64_t count);

    PurchaseKind kind_;
    Request request_;
    NumAddNodeEasy* picker_ = nullptr;
    int64_t num_ = 0, price_ = 0;
};

// "Left today: 3", with the number in the highlight colour.
void showCountLine(const Ui&, std::string_view holder, std::string_view before, int64_t count);
