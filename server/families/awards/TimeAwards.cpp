// The chain of awards for time spent in the game, once for each character. The client counts that time; here each wait
// has to have passed at least on the clock.

#include "server/Routes.h"

namespace {

constexpr std::string_view chainType = "play_time_award";
constexpr int64_t slack = 2;  // seconds: both sides count whole ones

struct TimeAwards {
    SAVED_AS("timeAwards")
    int64_t claimed = 0;
    int64_t waitingSince = 0;
    RECORD(claimed, waitingSince)
};

// Each with its wait in seconds as its key.
std::vector<Json::Member> awardsLeft(const Call& call) {
    std::vector<Json::Member> chain = call.own("rewards")["time_awards"].members();
    chain.erase(chain.begin(), chain.begin() + std::min(call.account.state<TimeAwards>().claimed, std::ssize(chain)));
    return chain;
}

void listChain(Call& call) {
    int64_t& since = call.account.state<TimeAwards>().waitingSince;
    if (since == 0) since = call.now;
    std::vector<Json> rows;
    for (const auto& [wait, award] : awardsLeft(call)) rows.push_back({{"award_id", wait}, {"award", award}});
    call.reply("time_award", Json::array({{{std::string(chainType), Json::array(rows)}}}));
}

void claimNext(Call& call) {
    const std::vector<Json::Member> left = awardsLeft(call);
    require(!left.empty() && left.front().key == call.text("award_id"), "That is not your next award.");
    TimeAwards& state = call.account.state<TimeAwards>();
    require(state.waitingSince > 0 && call.now + slack >= state.waitingSince + Json(left.front().key).toInt(),
            "Its time hasn't come yet.");
    state = {state.claimed + 1, call.now};
    call.award(left.front().value);
    listChain(call);
}

}  // namespace

void addTimeAwards(Routes& routes) {
    routes.on(Req::ActiveTimeAwardInfo, listChain);
    routes.claims[std::string(chainType)] = claimNext;
}
