/*
 * Stores the guild's group buy from its replies, with the award rows kept apart from the rest, and
 * shows awards when they are collected.
 */
#include "app/Data/Guild/GroupBuyData.h"

#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"
#include "app/Openers/Awards.h"

void GroupBuyData::Row::update(const Json& record) {
    take(award_id, record["award_id"]);
    take(need_cnt, record["need_cnt"]);
    take(now_cnt, record["now_cnt"]);
    take(can_get, record["can_get"]);
    take(has_got, record["has_got"]);
    awardList = ComFunc::TidyAwardData(record["award"]);
}

GroupBuyData::GroupBuyData() {
    // The award request is in both registrations: its reply refreshes the rows here and shows the
    // awards below.
    the<Replies>().on(*this, {Req::guild_guild_groupon_info, Req::guild_get_groupon_award},
                      [this](const Json& data) { setGroupBuyInfo(data["groupon_info"]); });
    the<Replies>().on(*this, {Req::guild_get_groupon_award},
                      [](const Json& data) { showAwardsAtOnce(data["award_show"]); });
}

void GroupBuyData::setGroupBuyInfo(const Json& groupon_info) {
    info_ = groupon_info.with("award", {});
    // The list is built anew, so no earlier row survives.
    rows_ = taken<std::vector<Row>>(groupon_info["award"]);
}
