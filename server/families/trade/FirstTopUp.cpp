// The reward of a player's first top-up.

#include "server/Routes.h"

namespace {

// credit() in TopUp.cpp raises the state with std::max, from 0 to rewardWaits at most. A top-up
// after the claim therefore leaves rewardClaimed as it is, and the reward can't be had a second
// time.
constexpr int rewardWaits = 1, rewardClaimed = 2;  // of "has_charged"

void claim(Call& call) {
    int& state = call.account.property.has_charged;
    require(state != rewardClaimed, "You have claimed this reward already.");
    require(state == rewardWaits, "Top up first.");
    state = rewardClaimed;
    for (const Json& entry : call.own("first_charge").items()) call.award(entry["award"]);
}

}  // namespace

void addFirstTopUp(Routes& routes) {
    routes.on(Req::MainGetFirstChargeAwardInfo,
              [](Call& call) { call.reply("first_charge_award", call.own("first_charge")); });
    routes.on(Req::MainGetFirstChargeAward, claim);
}
