// The leaderboards of the expedition's last stand: who has beaten how many waves today, and who had yesterday.

#include "rules/Calendar.h"
#include "server/families/battles/SpecialDungeons.h"
#include "server/families/social/Boards.h"
#include "server/people/People.h"

namespace {

// Ranks an area's lords by the waves they beat in the last stand. `noteLastStand` stores the best
// of each real player under `today`, and at midnight that map becomes `yesterday`. When a board is
// opened, `ranking` adds the made-up lords, whose results are worked out from their doings in the
// same span of time and are never stored.
struct LastStands {
    SAVED_AS("lastStands")
    Amounts today, yesterday;  // of real players, by uid
    RECORD(today, yesterday)
};

// Armies of level 30 beat some 15 waves, and one more with each level.
int64_t wavesOf(const Call& call, const Doing& doing) {
    constexpr int64_t mostWaves = 61;
    const int64_t level = People::of(call, doing).property.lv;
    // At level 30 this gives 15 plus or minus 6, so 9 to 21 waves. The dice are seeded by the
    // doing, so a lord's result stays the same each time the board is opened.
    return std::clamp<int64_t>(level - 15 + Random(doing.seed).between(-6, 6), 1, mostWaves);
}

Json ranking(Call& call, const Amounts& ofPlayers, int64_t since, int64_t until) {
    Amounts best = ofPlayers;
    const int firstLevel = int(call.table("sepcialdungeonworldconfig")["who"]["need_lv"].toInt());
    // A lord with several doings in the span counts with his best one.
    for (const Doing& doing : People::doings(call, {.name = "last_stand", .lowestLv = firstLevel}, since, until))
        best[doing.uid] = std::max(best[doing.uid], wavesOf(call, doing));
    std::vector<Ranked> all;
    for (const auto& [uid, waves] : best) all.push_back({uid, waves});
    sortRanked(all);
    return Boards::page(call, all);
}

int64_t startOfToday(const Call& call) {
    return Calendar::startOf(Calendar::dayOf(call.now));
}

}  // namespace

void noteLastStand(Call& call, int64_t waves) {
    int64_t& best = call.area().state<LastStands>().today[call.account.uid];
    best = std::max(best, waves);
}

void addLastStands(Routes& routes) {
    routes.areaDailyAt(0, [](Call& call) {
        LastStands& stands = call.area().state<LastStands>();
        // The exchange also leaves `today` empty for the new day.
        stands.yesterday = std::exchange(stands.today, {});
    });
    routes.boards.push_back({"who", "who_dungeon", [](Call& call) {
                                 const LastStands& stands = std::as_const(call.area()).state<LastStands>();
                                 return ranking(call, stands.today, startOfToday(call), call.now);
                             }});
    routes.boards.push_back({"who", "who_yesterday", [](Call& call) {
                                 const LastStands& stands = std::as_const(call.area()).state<LastStands>();
                                 const int64_t today = startOfToday(call);
                                 return ranking(call, stands.yesterday, today - Calendar::day, today);
                             }});
}
