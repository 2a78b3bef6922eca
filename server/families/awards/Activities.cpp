// The worship of an area's three greatest.

#include <algorithm>

#include "server/Routes.h"
#include "server/people/People.h"

namespace {

constexpr size_t worshipped = 3;

Json greatestThree(const Call& call) {
    std::vector<const Account*> players = call.playersOfArea();
    // Highest level first. The sort is stable, so players of equal level keep the order in which
    // the area lists them.
    std::ranges::stable_sort(players, std::greater(), [](const Account* one) { return one->property.lv; });
    // An area with fewer than three players gives a shorter list, without padding.
    players.resize(std::min(players.size(), worshipped));

    std::vector<Json::Member> ranks;
    for (const Account* player : players)
        ranks.push_back({std::to_string(ranks.size() + 1), {{player->uid, People::lookOf(*player, call.content())}}});
    return Json::object(ranks);
}

void worshipInfo(Call& call) {
    constexpr int64_t mondayToDayZero = 3;
    // Monday is 1 and Sunday 7. Day 0 gives (0 + 3) % 7 + 1 = 4, a Thursday, and day 4 gives 1.
    Json week{{"today_week_num", (call.account.day + mondayToDayZero) % 7 + 1}};
    for (int day = 1; day <= 7; ++day)
        week = week.with(std::to_string(day), {{"box_level", "copper"}, {"has_set", false}});
    call.reply("worship_info", {{"has_worship", amountIn(call.account.today, "worship") > 0},
                                {"worship_config", call.own("worship")},
                                {"week_message", week},
                                {"top_uids", greatestThree(call)}});
}

}  // namespace

void addActivities(Routes& routes) {
    routes.on(Req::WorshipWorshipInfo, worshipInfo);
}
