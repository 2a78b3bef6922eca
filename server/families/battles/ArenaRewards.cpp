#include "server/families/battles/ArenaRewards.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Routes.h"

// The first of the bands whose "to" reaches that rank; one without reaches all.
Json bandOf(const Json& bands, int64_t rank) {
    for (const Json& band : bands.items())
        if (rank <= band["to"].toInt(INT64_MAX)) return band;
    return {};
}

// Those that it has earned stay, but for one that must be held.
void setRank(Account& account, const std::string& word, int64_t rank, const Content& content) {
    account.state<ArenaStandings>().of[word].rank = rank;
    for (const auto& [id, title] : content.own("arenas").need(word)["titles"].members()) {
        if (rank <= title["to"].toInt()) {
            account.titles.insert(id);
        } else if (title["while_held"].toBool()) {
            account.titles.erase(id);
            if (account.property.use_title == id) account.property.use_title.clear();
        }
    }
}

Json rewardWin(Call& call, Arena arena, ArenaStandings::Standing& standing, int64_t climbed) {
    const Json rules = call.own("arenas").need(ArenaTraits::of(arena).word);
    const int64_t bettered = std::max<int64_t>(standing.bestRank - standing.rank, 0);
    int64_t diamonds = 0;
    for (; standing.bestRank > standing.rank; --standing.bestRank)
        diamonds += bandOf(rules.need("new_best"), standing.bestRank - 1)["coin"].toInt();
    const Json win = rules.need("win");
    const Json award{
        {ArenaTraits::of(arena).fightAward, win["base"].toInt() + win["each_lv"].toInt() * call.account.property.lv},
        {"coin", diamonds}};
    call.account.give(award, call.content());
    return {{"award", award},
            {"rank",
             {{"new_rank", standing.rank},
              {"up_rank", climbed},
              {"is_max_rank", bettered > 0},
              {"max_rank", standing.bestRank},
              {"max_up_rank", bettered}}}};
}

// An account is brought up to now before its rank changes, so it has held this one at each of the hours that have
// passed.
void payDailyAwards(const TimePassed& passed) {
    const auto& [account, content, since, now] = passed;
    if (std::as_const(account).state<ArenaStandings>().of.empty()) return;
    const Json rules = content.own("arenas");
    const int hour = int(rules.need("payday_hour").needInt());
    const int64_t days =
        std::min(Calendar::dayOf(now, hour) - Calendar::dayOf(since, hour), rules.need("most_paydays").needInt());
    if (days <= 0) return;
    for (auto& [word, standing] : account.state<ArenaStandings>().of)
        for (const auto& [stuffId, count] : bandOf(rules[word]["daily"], standing.rank)["award"].members()) {
            account.give({{stuffId, count.needInt() * days}}, content);
            standing.untoldAward[stuffId] += count.needInt() * days;
        }
}
