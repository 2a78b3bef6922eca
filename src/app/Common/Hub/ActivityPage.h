#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Activities/ActivityEntry.h"
#include "app/Network/RequestTarget.h"
#include "rules/Requests.h"

struct Claim {
    std::string award_type;  // as a rule the entry's id
    Json award_id;
    bool replenish = false;  // makes up for a missed day
    Json item_id;            // the choice, where an award offers one
    Shown shown{};           // most are free
};

// What a hub does for its pages. A page may live in several hubs, each of which sends requests of its own; what a hub
// doesn't offer does nothing.
class ActivityHost {
public:
    virtual void requestToGetAward(const Claim&) = 0;
    virtual void requestGrowthFund(Shown) {}
    virtual void requestToSendShareDaily(const Json& /*awardId*/) {}
    virtual void requestToSendShare(const Json& /*awardId*/) {}
    virtual void requestToSendFiveStarAssess() {}

    // These spend: each answers whether it has gone out, which it doesn't while one of its kind is under way. If it is
    // refused, the page's `requestRefused` is called.
    static constexpr int allEggs = 10;
    virtual bool requestSmashEgg(int /*pos*/) { return false; }  // 1 to 6, or `allEggs`
    virtual bool requestRefreshEgg(Shown) { return false; }
    virtual bool requestBuyHammer(int64_t /*count*/, Shown) { return false; }
    virtual bool requestLuckyWheel(int64_t /*spins*/, Shown) { return false; }
    virtual bool requestExchangeLuckyWheel(const Json& /*awardId*/) { return false; }
    virtual bool requestBuyFlashSale(const Json& /*awardId*/, Shown) { return false; }
    enum class Grid { roll, refresh };
    virtual bool requestRollLuckyGrid(Grid, Shown) { return false; }

    virtual void enableTableView(bool) {}                    // off: no other entry can be selected
    virtual void showActivity(const std::string& /*id*/) {}  // another of the hub's entries
    virtual void updateActivity() = 0;                       // reads its store again, and redraws list and page
    virtual void closeHub() {}                               // as by its cross
    virtual void leave() = 0;  // goes unheard, with its page: the player has been sent elsewhere

protected:
    ~ActivityHost() = default;
};

// The page of one entry of a hub, with its origin at the lower left corner of a room of 720 x 530 points. It is given
// its entry 0.1 s after it is made, and again after each of the hub's replies.
class ActivityPage : public UiNode {
public:
    ActivityPage(ActivityHost& host, std::string_view layout) : UiNode(layout), host_(host) {}

    void updateUI(const ActivityEntry& entry) {
        entry_ = entry;
        showEntry();
    }
    virtual void requestRefused(Request) {}  // one of the hub's, for this page: put back what was locked

    // What was won is known; the page plays its run, and then calls `done`, which shows the awards and redraws the
    // page.
    virtual void smashEggAnim(Callback<> done) { done(); }
    virtual void rotateAnim(Callback<> done) { done(); }
    virtual void runRollAction(Callback<> done) { done(); }

protected:
    virtual void showEntry() {}

    void claim(const ClaimRow& row, const Json& choice = {}) {
        lastClaimed_ = row.award_id;
        host_.requestToGetAward({.award_type = entry_.myId,
                                 .award_id = row.award_id,
                                 .item_id = choice,
                                 .shown = {row["cost"]["coin"].toInt()}});
    }

    ActivityHost& host_;  // which owns the page
    ActivityEntry entry_;
    Json lastClaimed_;  // the row's "award_id"
};
