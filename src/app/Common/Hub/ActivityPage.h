#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Activities/ActivityEntry.h"

struct Claim {
    std::string award_type;  // as a rule the entry's id
    Json award_id;
    bool replenish = false;  // makes up for a missed day
    Json item_id;            // the choice, where an award offers one
};

// What a hub does for its pages. A page may live in several hubs, each of which sends requests of its own; what a hub
// doesn't offer does nothing.
class ActivityHost {
public:
    virtual void requestToGetAward(const Claim&) = 0;
    virtual void requestGrowthFund() {}
    virtual void requestToSendShareDaily(const Json& /*awardId*/) {}
    virtual void requestToSendShare(const Json& /*awardId*/) {}
    virtual void requestToSendFiveStarAssess() {}

    virtual void updateActivity() = 0;  // reads its store again, and redraws list and page
    virtual void leave() = 0;           // goes unheard, with its page: the player has been sent elsewhere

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

protected:
    virtual void showEntry() {}

    void claim(const ClaimRow& row) { host_.requestToGetAward({entry_.myId, row.award_id}); }

    ActivityHost& host_;  // which owns the page
    ActivityEntry entry_;
};
