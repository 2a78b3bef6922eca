/*
 * Runs the hub for players who have come back, on top of the common hub. Opening it asks the
 * server for its state; after that it picks the page for each entry's id and sends the claims
 * those pages hand it.
 */
#include "app/scenes/UI/MainCity/BackAward/BackAwardLayer.h"

#include "app/Data/Activities/ActivityAwardData.h"
#include "app/scenes/UI/MainCity/Activity/Pages/NewActiveMainLayer.h"
#include "app/scenes/UI/MainCity/BackAward/LuxuryBackAwardLayer.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

CLayerBase* FromCity::comebackAwards(Node& city) {
    return &open<BackAwardLayer>(city);
}

BackAwardLayer::BackAwardLayer(std::string select)
    : HubLayer(the<BackAwardData>(), "CSB/MainCity/Activity/BackAwardLayer.csb", std::move(select)) {}

void BackAwardLayer::initUI() {
    HubLayer::initUI();
    send(Req::ActiveGetReturnInfo);
}

// Finds an entry's page by its id. An id that isn't in the table gets an empty body and no error,
// so a new kind of entry needs a row here.
const HubBody& BackAwardLayer::bodyOf(std::string_view id) const {
    using enum HubBody::Title;
    // Both are static because a reference to them is returned.
    static constexpr HubBody unknown{};
    static constexpr HubBody bodies[]{
        {"return_award", {}, none, HubBody::page<LuxuryBackAwardLayer>},
        {"login_award", {}, none, HubBody::page<NewActiveMainLayer>},
        {"charge_award", {}, none, HubBody::page<NewActiveMainLayer>},
    };
    const auto body = std::ranges::find(bodies, id, &HubBody::id);
    return body == std::end(bodies) ? unknown : *body;
}

void BackAwardLayer::requestToGetAward(const Claim& claim) {
    send(Req::ActiveGetReturnAward,
         {{"award_type", claim.award_type}, {"award_id", claim.award_id}, {"item_id", claim.item_id}}, claim.shown);
}
