/*
 * Reads the lottery's replies into typed goods, details and logs, and works out how many shares
 * the player can afford. Buying a share refreshes two lists from one reply, the goods on offer and
 * the player's own entries. The token count comes with the player's counters instead, and the
 * coins are read from the user data at the moment of asking.
 */
#include "app/Data/Events/SnatchData.h"

#include <algorithm>

#include "app/Data/Module/Fields.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

void SnatchGood::update(const Json& record) {
    take(award_value, record["award_value"]);
    take(cycle, record["cycle"]);
    take(good_id, record["good_id"]);
    take(name, record["name"]);
    take(desc, record["desc"]);
    take(now_pledged, record["now_pledged"]);
    take(pledge_goal, record["pledge_goal"]);
    take(cost_coin, record["cost_coin"]);
    take(cost_token, record["cost_token"]);
    take(end_time, record["end_time"]);
    take(my_hit, record["my_hit"]);
    // Without an award id the prize stays as it was, while the fields above are already updated.
    if (!record["award_id"].exists()) return;
    // The amount is award_value, so that field must be taken before this line. The loop copes with
    // an empty list, which leaves the prize alone; of several entries the last would stay.
    for (const StuffInfo& prize : ComFunc::TidyAwardData({{record["award_id"].toText(), award_value}})) award = prize;
}

void SnatchDetails::update(const Json& record) {
    SnatchGood::update(record);
    take(my_pledged, record["my_pledged"]);
    take(my_nums, record["my_nums"]);
    take(tips, record["tips"]);
    take(hit_num, record["hit_num"]);
    take(hit_username, record["hit_username"]);
    take(hit_pledged, record["hit_pledged"]);
    take(latest_cycle, record["latest_cycle"]);
}

SnatchData::SnatchData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::Active_LotteryInfo, Req::Active_BuyLottery},
               [this](const Json& data) { setLotteryInfo(data["lottery_info"]); });
    replies.on(*this, {Req::Active_MyLotteryInfo, Req::Active_BuyLottery},
               [this](const Json& data) { setMyLotteryInfo(data["my_lottery_info"]); });
    replies.on(*this, {Req::Active_LotteryDetail},
               [this](const Json& data) { setLotteryDetails(data["lottery_details"]); });
    replies.on(*this, {Req::Active_MyHitLog}, [this](const Json& data) { setMyHitLog(data["lottery_hit_log"]); });
    replies.take(*this, Merge::counters,
                 [this](const Json& property) { setLotteryToken(property["lotteryToken"].toInt()); });
}

void SnatchData::setLotteryInfo(const Json& info) {
    records_ = info["tips"].items();
    goods_ = taken<std::vector<SnatchGood>>(info["award"]);
}

void SnatchData::setLotteryDetails(const Json& details) {
    details_ = taken<SnatchDetails>(details);
}

void SnatchData::setMyLotteryInfo(const Json& entries) {
    mine_ = taken<std::vector<SnatchGood>>(entries);
}

SnatchData::Most SnatchData::getMaxSnatchNumber(int64_t tokenCost, int64_t coinCost, int64_t cap) const {
    // A cost of 0 yields the cap itself, which avoids a division by zero and can't lower the
    // minimum. With 25 tokens at 10 a share, 900 coins at 100 and a cap of 5, the candidates are
    // 2, 9 and 5, so the result is 2, limited by tokens.
    const int64_t byTokens = tokenCost > 0 ? tokens_ / tokenCost : cap;
    const int64_t byCoins = coinCost > 0 ? the<UserData>().getUserInfo().coin_ / coinCost : cap;
    const int64_t shares = std::min({byTokens, byCoins, cap});
    // The order of the tests settles ties: reaching the cap counts as max even if the money runs
    // out there too, and coins come before tokens.
    return {shares, shares == cap ? Most::Limit::max : shares == byCoins ? Most::Limit::coin : Most::Limit::token};
}
