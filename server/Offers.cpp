/*
 * Makes offers out of milestone tables, and turns lists of offers into what others need: the
 * awards still to be given, or rows for the client. Nothing is marked as claimed here.
 */
#include "server/Offers.h"

Offers milestonesOf(const Json& awards, int64_t reached) {
    Offers offers;
    // With 30 reached, ids 10 and 30 count and 50 doesn't. std::stoll throws for an id that
    // doesn't begin with a number.
    for (const auto& [id, award] : awards.members())
        offers.push_back({id, award, reached >= std::stoll(id), {}, [=] { return Json{{"now_process", reached}}; }});
    return offers;
}

std::vector<Json> unclaimed(const Offers& offers) {
    std::vector<Json> awards;
    for (const Offer& offer : offers) {
        if (!offer.isGift()) continue;
        // Where the player may choose, the first is as good as any.
        const bool isChoice = offer.row["get_type"].toInt() == 2 && !offer.award.empty();
        awards.push_back(isChoice ? Json::object({offer.award.members().front()}) : offer.award);
    }
    return awards;
}

Json rowsOf(const Offers& offers) {
    std::vector<Json> rows;
    for (const Offer& offer : offers) {
        // Claimed goes before reached, and reached before missed: an offer that is both reached
        // and missed is still 1.
        const int state = offer.claimed ? -1 : offer.reached ? 1 : offer.missed ? 2 : 0;
        rows.push_back(offer.row.with(offer.state ? offer.state() : Json::object())
                           .with({{"award_id", offer.id},
                                  {"award", offer.award},
                                  {"can_get", offer.due()},
                                  {"has_got", offer.claimed},
                                  {"state", state}}));
    }
    return Json::array(rows);
}
