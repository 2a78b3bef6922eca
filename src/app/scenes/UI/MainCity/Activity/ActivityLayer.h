#pragma once

#include "app/Common/Hub/HubLayer.h"

// The event hub: what the server runs just now. Opened from the city, perhaps on the entry of that id. It asks for the
// list once, tells the server which entry is looked at, and sends whatever its pages ask for.
class ActivityLayer final : public HubLayer {
public:
    explicit ActivityLayer(const std::string& pending = {});

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;
    void tellOpener() override;
    const HubBody& bodyOf(std::string_view id) const override;
    TabList::Tab tabOf(const ActivityEntry&) const override;
    void pageLeaves() override { endRun(); }

    void lookAt(const std::string& id);
    void rowTapped(int row);
    void looked();

    bool ask(Request, const Json& fields = {}, Shown = {});
    void holdTabs();
    void requestToGetAward(const Claim&) override;
    void requestGrowthFund(Shown shown) override { ask(Req::ActiveBuyGrowthFund, {}, shown); }
    bool requestSmashEgg(int pos) override { return ask(Req::ActiveSmashEgg, {{"pos", pos}}); }
    bool requestRefreshEgg(Shown shown) override { return ask(Req::ActiveRefreshSmashEgg, {}, shown); }
    bool requestBuyHammer(int64_t count, Shown shown) override {
        return ask(Req::ActiveBuySmashHammer, {{"cnt", count}}, shown);
    }
    bool requestLuckyWheel(int64_t spins, Shown shown) override {
        return ask(Req::ActiveRollLuckyWheel, {{"num", spins}}, shown);
    }
    bool requestExchangeLuckyWheel(const Json& awardId) override {
        return ask(Req::KREQ_ActiveExchange_LuckyWheel, {{"award_id", awardId}});
    }
    bool requestBuyFlashSale(const Json& awardId, Shown shown) override {
        return ask(Req::KREQ_ActiveBuy_FlashSale, {{"award_id", awardId}}, shown);
    }
    bool requestRollLuckyGrid(Grid, Shown) override;

    // A draw's result waits while the page plays its run. It is shown all the same when the page or the hub goes first.
    void startRun(void (ActivityPage::*run)(Callback<>), Callback<> result);
    void endRun() { std::exchange(result_, {})(); }
    void showWon(const Json& awards);

    std::string pending_;   // named by the first look
    std::string tappedId_;  // until the server has heard of the look
    Lock::Token tapped_, drawing_;
    Callback<> result_;
};
