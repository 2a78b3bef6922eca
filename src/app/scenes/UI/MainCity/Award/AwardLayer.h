#pragma once

#include "app/Common/Hub/ActivityPage.h"
#include "app/Common/Screens/CLayerBase.h"

class AwardList;

// The award hub: the player's standing rewards on the left, and the page of the selected one. Opened from the city,
// perhaps on the entry of that id. Its opener doesn't hear when a page sends the player elsewhere.
class AwardLayer final : public CLayerBase, public ActivityHost {
public:
    explicit AwardLayer(std::string select = {}) : CLayerBase{{.bDark = true}}, select_(std::move(select)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;
    void showEntry(const ActivityEntry&);

    void requestToGetAward(const Claim&) override;
    void requestGrowthFund() override { send(Req::ActiveBuyGrowthFund); }
    void requestToSendShareDaily(const Json& awardId) override { send(Req::ActiveShareTag, {{"award_id", awardId}}); }
    void requestToSendShare(const Json& awardId) override { send(Req::ActiveShareHonorTag, {{"award_id", awardId}}); }
    void requestToSendFiveStarAssess() override { send(Req::ActiveFiveStarAssessSign); }
    void updateActivity() override;
    void leave() override;

    std::string select_;  // until the first refresh
    std::string keyid_;   // of the page that shows
    AwardList* list_ = nullptr;
    Weak<ActivityPage> page_;
};
