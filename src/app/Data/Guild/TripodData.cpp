/*
 * Stores the guild tripod's state, the outcome of the player's last prayer and a ranking. Handlers
 * set up in the constructor cut the needed part out of each reply and give it to a setter.
 */
#include "app/Data/Guild/TripodData.h"

#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"

void TripodData::Tripod::update(const Json& record) {
    take(lv, record["lv"]);
    take(current_exp, record["current_exp"]);
    take(next_exp, record["next_exp"]);
    take(pray_times, record["pray_times"]);
    take(extra_food_rate, record["extra_food_rate"]);
    week_best_pray = record["week_best_pray"];
}

TripodData::TripodData() {
    Replies& replies = the<Replies>();
    replies.on(*this,
               {Req::GuildEnterGuild, Req::EditGuildNotice, Req::GuildEditApplyCondition, Req::GuildMyGuildTripod,
                Req::GuildBuyPrayTimes, Req::GuildPray},
               [this](const Json& data) { setMyDingInfo(data["guild"]); });
    // A prayer's reply is also in the list above, which refreshes the tripod and with it the
    // prayers left.
    replies.on(*this, {Req::GuildPray},
               [this](const Json& data) { setMyPrayInfo(data["api_return"], data["award_show"]); });
    // Both rankings share one field, so the getter returns whichever arrived last.
    replies.on(*this, {Req::GuildDayPrayTop, Req::GuildAllPrayTop},
               [this](const Json& data) { setMyUnOrderInfo(data["api_return"]); });
}

void TripodData::setMyDingInfo(const Json& guild) {
    // Replies without "tripod_system" leave the tripod unchanged.
    if (guild["tripod_system"].exists()) tripod_ = taken<Tripod>(guild["tripod_system"]);
}

void TripodData::setMyPrayInfo(const Json& result, const Json& award_show) {
    lastPray_ = result;
    lastAward_ = ComFunc::awardText(award_show);
}
