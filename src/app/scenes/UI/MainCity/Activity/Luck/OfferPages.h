#pragma once

#include "app/scenes/UI/MainCity/Activity/Luck/LivelyPage.h"

// A page of offers beside what others have had of them. After a purchase it stays where it is, as long as that offer
// can be had again; else it goes on to the next.
class OfferPage : public LivelyPage {
protected:
    OfferPage(ActivityHost& host, std::string_view layout, std::string_view rowLayout)
        : LivelyPage(host, layout), rowLayout_(rowLayout) {}

    void initUI() override;
    void showEntry() override;
    virtual void fill(const Ui& row, const ClaimRow&) = 0;
    virtual bool buy(const ClaimRow&) = 0;
    void choose(const ClaimRow&);

private:
    std::string_view rowLayout_;
    GridView* list_ = nullptr;
    Json selected_;        // the "award_id" that was last bought; at first, that of the first row
    bool looksOn_ = true;  // for the next offer, at first and after a purchase
};

// What the points of the lucky wheel buy.
class LuckyWheelScoreMain final : public OfferPage {
public:
    explicit LuckyWheelScoreMain(ActivityHost& host)
        : OfferPage(host, "CSB/MainCity/Activity/LuckyWheelScoreMain.csb",
                    "CSB/MainCity/Activity/LuckyWheelScoreRow.csb") {}

private:
    void showEntry() override;
    void fill(const Ui& row, const ClaimRow&) override;
    bool buy(const ClaimRow& offer) override { return host_.requestExchangeLuckyWheel(offer.award_id); }
};

// The flash sale: bargains of which the area has only so many.
class ServiceBuysMain final : public OfferPage {
public:
    explicit ServiceBuysMain(ActivityHost& host)
        : OfferPage(host, "CSB/MainCity/Activity/ServiceBuysMain.csb", "CSB/MainCity/Activity/ServiceBuysRow.csb") {}

private:
    void initUI() override;
    void fill(const Ui& row, const ClaimRow&) override;
    bool buy(const ClaimRow& offer) override {
        return host_.requestBuyFlashSale(offer.award_id, {offer["cost"].toInt()});
    }
};
