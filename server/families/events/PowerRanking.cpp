// The power ranking: when its time is up, the strongest of the area are sent the awards of their ranks.

#include <algorithm>

#include "server/Events.h"
#include "server/Routes.h"
#include "server/families/social/Boards.h"
#include "server/people/People.h"

namespace {

// The first `places` of the area; empty when no real player of that strength is among them. Made-up ones are worked out
// from the highest level down, and no more of them than it takes to know.
std::vector<Ranked> strongest(const Call& call, size_t places, int64_t least) {
    std::vector<Ranked> all;
    int64_t best = -1;
    for (const Account* player : call.playersOfArea()) {
        all.push_back({player->uid, People::strengthOf(call, *player).ofBestTeam()});
        best = std::max(best, all.back().value);
    }
    if (all.empty() || best < least) return {};
    size_t ahead = 0;
    for (const Resident& one : People::ofArea(call)) {
        if (!People::isMadeUp(one.uid)) continue;
        all.push_back({one.uid, People::strengthOf(call, People::of(call, one)).ofBestTeam()});
        ahead += all.back().value > best;
        if (ahead >= places) return {};
    }
    sortRanked(all);
    all.resize(std::min(all.size(), places));
    return all;
}

// At midnight, when a window may have ended.
void endRanking(Call& call) {
    const auto window = Events::windowOf(call.content(), "card_god", call.account, call.now - 1);
    if (!window || !window->runsAt(call.now - 1) || window->end != call.now) return;

    const Json awards = call.table("cardgodawardconfig"), letter = call.own("power_ranking");
    const int64_t least = call.table("cardgodconfig")["min_total_strength"].toInt();
    const std::vector<Ranked> ranked = strongest(call, awards.size(), least);
    for (size_t i = 0; i < ranked.size(); ++i) {
        const std::string place = std::to_string(i + 1);
        if (People::isMadeUp(ranked[i].uid) || ranked[i].value < least) continue;
        std::vector<Json> won;
        for (const char* kind : {"award_card", "other_award"})
            if (awards[place][kind].size() > 0) won.push_back(awards[place][kind]);
        call.mail(ranked[i].uid, {.cause = "power ranking",
                                  .title = letter.need("title").needText(),
                                  .from = letter.need("from").needText(),
                                  .text = letter.need("text").needText() + place + ".",
                                  .award = Json::array(won),
                                  .fireworks = i == 0});
    }
    if (!ranked.empty())
        call.announce({People::nameOf(call, ranked.front().uid) + "|yellow", " is the mightiest of the realm!"},
                      Broadcast::upperBanner);
}

}  // namespace

void addPowerRanking(Routes& routes) {
    routes.areaDailyAt(0, endRanking);
}
