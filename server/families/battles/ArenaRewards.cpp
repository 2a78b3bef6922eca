/*
 * Turns ranks and wins into titles, goods and mail, by the bands and rules in the content. A win
 * is paid in two ways: the goods go straight to the account, the diamonds for newly reached ranks
 * by letter. rewardWin measures progress as the gap between a standing's best rank and its rank,
 * so setRank has to run before it. The daily payment reads ranks from the ladders themselves and
 * sends one letter for all arenas together.
 */
#include "server/families/battles/ArenaRewards.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/people/People.h"

// The first of the bands whose "to" reaches that rank; one without reaches all.
Json bandOf(const Json& bands, int64_t rank) {
    // The order of the bands decides: with "to" at 1, 10 and none, rank 7 gets the second and rank
    // 500 the third.
    for (const Json& band : bands.items())
        if (rank <= band["to"].toInt(INT64_MAX)) return band;
    // No band reaches the rank. The callers look up their fields in this empty value as they would
    // in a band.
    return {};
}

// Those that it has earned stay, but for one that must be held.
void setRank(Account& account, const std::string& word, int64_t rank, const Content& content) {
    account.state<ArenaStandings>().of[word].rank = rank;
    for (const auto& [id, title] : content.own("arenas").need(word)["titles"].members()) {
        if (rank <= title["to"].toInt()) {
            account.titles.insert(id);
        } else if (title["while_held"].toBool()) {
            // Such a title goes as soon as the rank falls below its "to". If the player is wearing
            // it, it has to come off too, or he would go on showing a title he no longer has.
            account.titles.erase(id);
            if (account.property.use_title == id) account.property.use_title.clear();
        }
    }
}

static void mailDiamonds(Call& call, const std::string& arena, int64_t rank, int64_t count) {
    const Json letter = call.own("arenas").need("new_best_mail");
    call.mail(call.account.uid,
              {.cause = "new best rank",
               .title = letter.need("title").needText(),
               .from = letter.need("from").needText(),
               .text = letter.need("text").needText() + "\n" + arena + ": rank " + std::to_string(rank),
               .award = {{"coin", count}},
               .fireworks = true});
}

Json rewardWin(Call& call, Arena arena, ArenaStandings::Standing& standing, int64_t climbed) {
    const Json rules = call.own("arenas").need(ArenaTraits::of(arena).word);
    // Taken before the loop, which lowers bestRank until it equals rank and so closes the gap.
    const int64_t bettered = std::max<int64_t>(standing.bestRank - standing.rank, 0);
    int64_t diamonds = 0;
    // Pays for each rank passed on the way, at the band of that rank. From a best of 10 to rank 7
    // it adds the coins for 9, 8 and 7. A win that doesn't better the best rank adds nothing.
    for (; standing.bestRank > standing.rank; --standing.bestRank)
        diamonds += bandOf(rules.need("new_best"), standing.bestRank - 1)["coin"].toInt();
    const Json win = rules.need("win");
    const Json award{
        {ArenaTraits::of(arena).fightAward, win["base"].toInt() + win["each_lv"].toInt() * call.account.property.lv},
        {"coin", diamonds}};
    // The coins are left out here because mailDiamonds sends them. The reply below still shows
    // both parts.
    call.account.give(award.with("coin", {}), call.content());
    if (diamonds > 0) mailDiamonds(call, rules.need("name").needText(), standing.rank, diamonds);
    return {{"award", award},
            {"rank",
             {{"new_rank", standing.rank},
              {"up_rank", climbed},
              {"is_max_rank", bettered > 0},
              {"max_rank", standing.bestRank},
              {"max_up_rank", bettered}}}};
}

void payDailyAwards(Call& call) {
    const Json rules = call.own("arenas"), letter = rules.need("daily_mail");
    const ArenaLadders& ladders = std::as_const(call.area()).state<ArenaLadders>();
    for (const Account* player : call.playersOfArea()) {
        const int64_t daysAway = Calendar::dayOf(call.now) - Calendar::dayOf(People::lastSeen(call, player->uid));
        // With most_paydays at 3, someone last seen today, yesterday or the day before is paid,
        // and someone last seen three days ago is not.
        if (daysAway >= rules.need("most_paydays").needInt()) continue;
        std::string ranks;
        Amounts award;
        for (const auto& [word, ladder] : ladders.of) {
            const int64_t rank = ladder.rankOf(player->uid);
            if (rank == 0) continue;
            ranks += "\n" + rules[word].need("name").needText() + ": rank " + std::to_string(rank);
            // The same stuff from several arenas adds up under one id.
            for (const auto& [stuffId, count] : bandOf(rules[word]["daily"], rank)["award"].members())
                award[stuffId] += count.needInt();
        }
        // Who stands on no ladder, or at ranks without an award, gets no letter.
        if (!award.empty())
            call.mail(player->uid, {.cause = "arena",
                                    .title = letter.need("title").needText(),
                                    .from = letter.need("from").needText(),
                                    .text = letter.need("text").needText() + ranks,
                                    .award = toJson(award)});
    }
}
