/*
 * Turns the server's record of the featured draw into typed fields and keeps the latest one. The
 * constructor ties three kinds of reply to setInfo, so looking at the draw, drawing and claiming a
 * points award all replace the whole record. The red dot arrives on its own and is kept apart from
 * the record.
 */
#include "app/Data/Draws/PrayGodOrderData.h"

#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"
#include "app/Openers/Awards.h"
#include "engine/base/Services.h"

void FeaturedDraw::Ranked::update(const Json& row) {
    take(username, row["username"]);
    take(score, row["score"]);
    record = row;
}

void FeaturedDraw::Box::update(const Json& row) {
    take(jifen_id, row["jifen_id"]);
    take(has_got, row["has_got"]);
    take(can_get, row["can_get"]);
    take(award, row["award"]);
}

void FeaturedDraw::update(const Json& info) {
    take(current_card, info["current_card"]);
    take(single_cost, info["single_cost"]);
    take(ten_cost, info["ten_cost"]);
    take(rank, info["me_info"]["rank"]);
    take(jifen, info["me_info"]["jifen"]);
    take(award_top_6, info["award_top_6"]);
    take(limit_gacha_top, info["limit_gacha_top"]);
    take(awardBox7Data, info["jifen_award"]);
    // The server numbers the bands from 1 and the array counts from 0: slot 0 reads key "1" and
    // slot 9 reads key "10".
    for (size_t band = 0; band < awardTop30Data.size(); ++band)
        awardTop30Data[band] =
            ComFunc::TidyAwardData(info["award_top_30"][std::to_string(band + 1)], AwardOrder::bestFirst);
}

PrayGodOrderData::PrayGodOrderData() {
    the<Replies>().on(*this, {Req::gachaLimitGachaInfo, Req::gachaLimitGacha, Req::gachaGetjifenAward},
                      [this](const Json& data) { setInfo(data["limit_gacha_info"]); });
    // A second handler for the claim, beside the one that refreshes the record.
    the<Replies>().on(*this, {Req::gachaGetjifenAward}, [](const Json& data) { showAwardsAtOnce(data["award_show"]); });
    the<Replies>().onRedPoint(*this, "limit_gacha", [this](const Json& on) { setRedTip(on.toBool()); });
}

void PrayGodOrderData::setInfo(const Json& info) {
    if (info.exists()) info_ = taken<FeaturedDraw>(info);
}
