// A week of popularity: what made-up players give each other, the board, and the awards at the end.

#include "server/families/social/Popularity.h"

#include <algorithm>

#include "rules/social/Gifts.h"
#include "server/families/guild/Guilds.h"
#include "server/families/social/Boards.h"
#include "server/people/People.h"

namespace {

constexpr int lowestLv = 20;  // of made-up players who give something

// Each week others are in fashion, from the most popular down.
std::vector<std::string> byCharm(const Call& call, int64_t week) {
    // The dice are seeded with the resident's own seed plus the week, so asking again for the same
    // week gives the same order and nothing has to be saved for it. The uid beside the number
    // settles ties.
    std::vector<std::pair<uint64_t, std::string>> charms;
    for (const Resident& resident : call.world.inhabitants.of(call.account.areaId, call.content()))
        charms.push_back({uint64_t(Random(resident.seed + uint64_t(week)).between(0, INT64_MAX)), resident.uid});
    std::ranges::sort(charms);
    std::vector<std::string> uids;
    for (auto& [charm, uid] : charms) uids.push_back(std::move(uid));
    return uids;
}

// An area has lived before anybody came: its last week had a favourite, and this one has begun.
void begin(const Call& call, Popularity& popularity) {
    const int64_t week = weekOf(call.now);
    // How much of the week has gone by, counted from the start of day 7 * week - 3. Three and a
    // half days in, it is 0.5.
    const double share = double(call.now - Calendar::startOf(7 * week - 3)) / double(7 * Calendar::day);
    popularity.king = byCharm(call, week - 1).front();
    for (const Resident& resident : call.world.inhabitants.of(call.account.areaId, call.content()))
        popularity.received[resident.uid] = Random(resident.seed).between(0, 2 * resident.lv);
    // The favourite's popularity over a whole week. Each next resident has nine tenths of the one
    // before, in whole numbers: 1000 would give 900, 810, 729. With half the week gone they stand
    // at 500, 450, 405 and 364, and whoever comes to 0 gets no entry.
    int64_t most = call.own("gifts").need("week").need("usual_most").needInt();
    for (const std::string& uid : byCharm(call, week)) {
        if (const auto popular = int64_t(double(most) * share); popular > 0) popularity.of[uid] = popular;
        most = most * 9 / 10;
    }
}

void count(Call& call) {
    Popularity& popularity = call.area().state<Popularity>();
    // The mark moves to now in the same step that reads it, so the next count starts where this
    // one ends and no gift counts twice. A mark of 0 means that the area has not been counted yet;
    // begin then sets up the week instead of going through all the gifts since time 0.
    const int64_t since = std::exchange(popularity.countedUpTo, call.now);
    if (since == 0) return begin(call, popularity);
    const Json rows = call.table("giftsconfig");
    for (const GiftGiven& gift : giftsAmongMadeUp(call, since, call.now)) {
        const SocialGift kind(gift.id, rows[std::to_string(gift.id)]);
        // Somebody who has no entry yet starts at 0. The new popularity is worked out from the old
        // one, so the reference is both read and written. Eggs change popularity too, but are not
        // added to received.
        int64_t& popular = popularity.of[gift.to];
        popular = kind.popularityAfter(popular);
        if (!kind.isEgg()) ++popularity.received[gift.to];
    }
}

// From the most popular down, without those whom nobody likes.
std::vector<Ranked> ranking(Call& call) {
    // A copy, so it outlives the clearing of popularity.of in endWeek. Uids without a name are
    // left out as well.
    std::vector<Ranked> all;
    for (const auto& [uid, popular] : popularityIn(call).of)
        if (popular > 0 && !People::nameOf(call, uid).empty()) all.push_back({uid, popular});
    sortRanked(all);
    return all;
}

// Takes the first band that reaches as far as the place, so the bands must stand in rising order
// of "to". If they end at 1, 3 and 10, place 2 gets the second band's award and place 11 an empty
// Json, which award takes as no mail.
Json awardOf(const Call& call, int64_t place) {
    for (const Json& band : call.own("gifts").need("week")["awards"].items())
        if (place <= band["to"].toInt()) return band["award"];
    return {};
}

Json board(Call& call) {
    updatePopularity(call);
    std::vector<Ranked> all = ranking(call);
    const Json week = call.own("gifts").need("week");
    // Awards are looked up for the rows that the board shows. Places count from 1, the index from
    // 0.
    for (size_t i = 0; i < std::min(all.size(), Boards::shown); ++i)
        all[i].more = {{"award", awardOf(call, int64_t(i) + 1)}};
    // The box goes on the first row beside the award set above, so this has to follow the loop.
    if (!all.empty())
        all.front().more =
            all.front().more.with("box", {{"sepcial_award", week["special"]}, {"guild_award", week["guild"]}});
    return Boards::page(call, all);
}

void award(Call& call, const Ranked& winner, int64_t place) {
    const Json week = call.own("gifts").need("week");
    const Json award = awardOf(call, place);
    if (!award.exists()) return;
    call.mail(winner.uid, {.cause = "popularity",
                           .title = "Popular with the people",
                           .from = "The People's Council",
                           .text = "With a popularity of " + std::to_string(winner.value) + " you held rank " +
                                   std::to_string(place) + " last week. Here is your award.",
                           .award = place == 1 ? Json::array({award, week["special"]}) : award,
                           .fireworks = place == 1});
}

void awardGuildOf(Call& call, const Account& king) {
    if (!std::as_const(call.area()).state<GuildsOfArea>().concernPlayers()) return;
    const Guild* guild = guildOf(call, king.uid);
    if (!guild) return;
    for (const auto& [uid, member] : guild->members)
        call.mail(uid, {.cause = "popularity of the guild",
                        .title = "The people's favourite",
                        .from = "The People's Council",
                        .text = king.property.username + " of your guild was the most popular lord of the "
                                                         "week. The people thank you all.",
                        .award = call.own("gifts").need("week")["guild"]});
}

// Runs each midnight. The count comes first, so that the gifts given since the last one still go
// into the week that is ending.
void endWeek(Call& call) {
    count(call);
    // One tick earlier belongs to another week just at the midnight that begins a week, so on the
    // other nights it ends here. This relies on call.now being that midnight itself.
    if (weekOf(call.now) == weekOf(call.now - 1)) return;
    const std::vector<Ranked> all = ranking(call);
    for (size_t i = 0; i < all.size(); ++i) award(call, all[i], int64_t(i) + 1);
    Popularity& popularity = call.area().state<Popularity>();
    // Popularity starts again from nothing, while received is kept from week to week. The ranking
    // above had to be taken before this.
    popularity.of.clear();
    popularity.king = all.empty() ? "" : all.front().uid;
    const Account* king = People::find(call, popularity.king);
    if (!king) return;
    awardGuildOf(call, *king);
    call.announce({king->property.username + "|yellow", " is the people's favourite of the week!"},
                  Broadcast::upperBanner);
}

}  // namespace

void updatePopularity(Call& call) {
    // Counted at 10:00:00, it is due again from 11:00:01. An area that has not been counted has 0
    // here and is due at once.
    if (popularityIn(call).countedUpTo + Calendar::hour < call.now) count(call);
}

std::vector<GiftGiven> giftsAmongMadeUp(const Call& call, int64_t since, int64_t until) {
    const Json rules = call.own("gifts").need("a_day");
    // byCharm goes through all residents and sorts them, so each week's order is made once and
    // kept for this call. A span that runs over a week's end uses both orders.
    std::map<int64_t, std::vector<std::string>> charms;  // by week
    std::vector<GiftGiven> gifts;
    const Habit habit{.name = "gift", .aDay = rules.need("gift").needReal(), .lowestLv = lowestLv};
    for (const Doing& doing : People::doings(call, habit, since, until)) {
        const auto [order, isNew] = charms.try_emplace(weekOf(doing.at));
        if (isNew) order->second = byCharm(call, order->first);
        Random dice(doing.seed);
        // Two throws from the doing's own seed, so the same doing gives the same gift whenever it
        // is asked for. Cubing luck favours the front of the order: 0.5 becomes 0.125, so half of
        // the gifts go to the first eighth of the residents. By kind, 10 in 100 are eggs, 70 have
        // id 1, 18.5 have id 2 and 1.5 are flowers.
        const double luck = dice.real(), kind = dice.real();
        const std::string& to = order->second[size_t(luck * luck * luck * double(order->second.size()))];
        // One in ten is an egg; the rest are mostly wildflowers.
        const int id = kind < 0.1 ? SocialGift::firstEgg : kind < 0.8 ? 1 : kind < 0.985 ? 2 : SocialGift::flower;
        // The throw can hit the giver himself; that gift is dropped, not thrown again.
        if (to != doing.uid) gifts.push_back({doing.uid, to, id, doing.at});
    }
    return gifts;
}

void addPopularity(Routes& routes) {
    routes.areaDailyAt(0, endWeek);
    routes.property["popular_king"] = [](const Account&, const Content&, const Area& area) -> Json {
        return area.state<Popularity>().king;
    };
    routes.boards.push_back({"popular", "popular", board});
}
