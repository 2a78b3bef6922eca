#pragma once

#include "app/Common/Hub/HubLayer.h"

// The award hub: the player's standing rewards. Opened from the city, perhaps on the entry of that id.
class AwardLayer final : public HubLayer {
public:
    explicit AwardLayer(std::string select = {});

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;
    const HubBody& bodyOf(std::string_view id) const override;
    TabList::Tab tabOf(const ActivityEntry&) const override;

    void requestToGetAward(const Claim&) override;
    void requestGrowthFund(Shown shown) override { send(Req::ActiveBuyGrowthFund, {}, shown); }
    void requestToSendShareDaily(const Json& awardId) override { send(Req::ActiveShareTag, {{"award_id", awardId}}); }
    void requestToSendShare(const Json& awardId) override { send(Req::ActiveShareHonorTag, {{"award_id", awardId}}); }
    void requestToSendFiveStarAssess() override { send(Req::ActiveFiveStarAssessSign); }
};
