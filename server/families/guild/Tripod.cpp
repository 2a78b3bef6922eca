/*
 * Throws six dice for a guild member and lets the kind of throw pick a row of the rules, which
 * sets the score, the gifts and the news. `pray` is where a throw is made and counted, for the
 * player's request as for the made-up habits of members. The handlers read the same Tripod state
 * to show the tripod and the rankings. `turnTripods` closes the day and, on Mondays, mails the
 * week's awards before it clears the scores that they rest on.
 */
#include "server/families/guild/Tripod.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Purchases.h"
#include "server/WorkedOut.h"
#include "server/families/guild/GuildLife.h"
#include "server/people/People.h"

namespace {

constexpr char prayed[] = "pray";  // in a member's `today`
// `dice` is how many are thrown. The faces of a die are written out in `pray` and `throwKind`, so
// another value here changes only the length of a throw.
constexpr int dice = 6, monday = 2;
constexpr size_t listed = 20;

Json rules(const Call& call) {
    return call.own("tripod");
}

// What is asked for each prayer of each member.
struct PrayerRules {
    struct Throw {
        std::string name;
        int64_t score = 0, tokens = 0;
    };

    explicit PrayerRules(const Json& rules) {
        prayers = rules.need("prayers").needInt();
        exp = rules.need("exp").needInt();
        fromJson(rules.need("exp_of_levels"), expOfLevels);
        extraEachLv = rules.need("extra_each_lv").needReal();
        rareFrom = rules.need("rare_from").needInt();
        famousFrom = rules.need("famous_from").needInt();
        for (const auto& [kind, row] : rules.need("throws").members())
            throws[kind] = {row["name"].toText(), row["score"].toInt(), row["award"]["guildToken"].toInt()};
    }
    // Throws std::out_of_range for a kind without a row, so the table must cover every grouping of
    // six dice, from "6" to "111111".
    const Throw& of(const Tripod::Faces& faces) const { return throws.at(throwKind(faces)); }

    int64_t prayers, exp, rareFrom, famousFrom;
    std::vector<int64_t> expOfLevels;
    double extraEachLv;
    std::map<std::string, Throw> throws;
};

const PrayerRules& prayerRules(const Call& call) {
    return workedOut<PrayerRules>(rules(call));
}

Json rowOf(const Call& call, const Tripod::Faces& faces) {
    return rules(call).need("throws").need(throwKind(faces));
}

// Bought prayers are known only for the caller's own account; other members get the plain daily
// number. With 3 a day, 2 bought and 4 said, 1 is left.
int64_t prayersLeft(const Call& call, const Guild& guild, std::string_view uid) {
    const Guild::Member* member = guild.find(uid);
    const int64_t bought = uid == call.account.uid ? amountIn(call.account.today, "buy_pray_times") : 0;
    return prayerRules(call).prayers + bought - (member ? amountIn(member->today, prayed) : 0);
}

// A share, not a percentage: none at level 1, and 0.2 at level 5 with 0.05 for each level.
double extraOf(const Call& call, const Tripod& tripod) {
    return prayerRules(call).extraEachLv * (tripod.lv - 1);
}

// Adding a half before the cut rounds to the nearest whole: 10 with an extra of 0.25 is 12.5, and
// gives 13. This holds for counts that aren't negative.
int64_t withExtra(int64_t count, double extra) {
    return int64_t(double(count) * (1 + extra) + 0.5);
}

Json withExtra(const Json& award, double extra) {
    std::vector<Json::Member> more;
    for (const auto& [stuffId, count] : award.members()) more.push_back({stuffId, withExtra(count.toInt(), extra)});
    return Json::object(more);
}

// Level 1 reads the first span. A level beyond the list reads the last one again, so a tripod at
// its top still has a number to show.
int64_t nextExp(const Call& call, const Tripod& tripod) {
    const std::vector<int64_t>& spans = prayerRules(call).expOfLevels;
    return spans.at(std::min(size_t(tripod.lv), spans.size()) - 1);
}

// A full span raises the level and carries the rest over: 95 of 100 with 10 more becomes 5 in the
// next level. With three spans the top is level 4, where the experience stops at the last span.
// One prayer raises at most one level.
void gainExp(const Call& call, Tripod& tripod) {
    tripod.exp += prayerRules(call).exp;
    const int64_t span = nextExp(call, tripod);
    if (tripod.exp < span) return;
    const bool atTop = tripod.lv > std::ssize(prayerRules(call).expOfLevels);
    tripod.exp = atTop ? span : tripod.exp - span;
    if (!atTop) ++tripod.lv;
}

Json shown(const Call& call, const Tripod::Faces& faces) {
    return {{"pray_name", rowOf(call, faces)["name"]}, {"pray_list", toJson(faces)}};
}

void tellTripod(Call& call) {
    const Guild& guild = ownGuild(call);
    const auto& tripod = guild.state<Tripod>();
    Json week;
    if (!tripod.best.faces.empty())
        week = shown(call, tripod.best.faces)
                   .with({{"name", People::nameOf(call, tripod.best.uid)},
                          {"box", rowOf(call, tripod.best.faces)["box"]}});
    addToGuild(call, "tripod_system",
               {{"lv", tripod.lv},
                {"current_exp", tripod.exp},
                {"next_exp", nextExp(call, tripod)},
                {"extra_food_rate", extraOf(call, tripod)},
                {"pray_times", std::max<int64_t>(prayersLeft(call, guild, call.account.uid), 0)},
                {"week_best_pray", week}});
}

void handlePrayer(Call& call) {
    Guild& guild = ownGuildForEvents(call);
    const Tripod::Faces faces = pray(call, guild, call.account.uid, call.world.random);
    call.result(shown(call, faces));
    tellTripod(call);
}

// The guilds that have prayed this week, the best first.
std::vector<const Guild*> ranking(Call& call) {
    std::vector<const Guild*> guilds;
    for (const auto& [guid, guild] : guildsOf(call))
        if (std::as_const(guild).state<Tripod>().score > 0) guilds.push_back(&guild);
    // Stable, so that guilds of equal score stay in the order of `guildsOf`, and the places shown
    // agree with the places paid.
    std::ranges::stable_sort(guilds, std::greater{}, [](const Guild* one) { return one->state<Tripod>().score; });
    return guilds;
}

void tellGuildRanking(Call& call) {
    const Guild& own = ownGuild(call);
    const std::vector<const Guild*> guilds = ranking(call);
    const Json awards = rules(call).need("guild_awards");
    std::vector<Json> rows;
    for (size_t place = 0; place < std::min(guilds.size(), listed); ++place)
        rows.push_back({{"guid", guilds[place]->guid},
                        {"name", guilds[place]->name},
                        {"pray_score", guilds[place]->state<Tripod>().score},
                        {"award", awards[place].orElse(Json::object())}});
    // The rank counts all guilds that have prayed, not only the listed ones; 0 means that the
    // caller's guild has no score this week. The search goes by address, so `ranking` must answer
    // the guilds themselves and not copies.
    const auto mine = std::ranges::find(guilds, &own);
    call.result({{"guilds", Json::array(rows)},
                 {"my_guild_rank", mine == guilds.end() ? 0 : mine - guilds.begin() + 1},
                 {"my_guild_score", std::as_const(own).state<Tripod>().score}});
}

void tellMembersOfToday(Call& call) {
    const Guild& guild = ownGuild(call);
    std::vector<std::pair<int64_t, Json>> ranked;
    Json mine = Json::object();
    for (const auto& [uid, faces] : guild.state<Tripod>().bestToday) {
        if (!guild.find(uid)) continue;
        const Json entry{{"uid", uid}, {"name", People::nameOf(call, uid)}, {"day_best_pay", shown(call, faces)}};
        ranked.push_back({rowOf(call, faces)["score"].toInt(), entry});
        if (uid == call.account.uid) mine = entry;
    }
    std::ranges::stable_sort(ranked, std::greater{}, [](const auto& one) { return one.first; });
    std::vector<Json> rows;
    for (const auto& [score, entry] : ranked) rows.push_back(entry);
    call.result({{"total", Json::array(rows)}, {"my", mine}});
}

// Has to run while last week's scores and throws still stand. A ranked guild has a score, so
// `pray` has set its best throw too, and the box can be looked up without a check.
void payWeek(Call& call) {
    const std::vector<const Guild*> guilds = ranking(call);
    const Json awards = rules(call).need("guild_awards");
    for (size_t place = 0; place < guilds.size(); ++place) {
        const auto& best = guilds[place]->state<Tripod>().best;
        const Json row = rowOf(call, best.faces);
        for (const auto& [uid, member] : guilds[place]->members) {
            call.mail(uid, {.cause = "tripodBest",
                            .title = "The tripod's blessing",
                            .from = guilds[place]->name,
                            .text = People::nameOf(call, best.uid) + " has thrown \"" + row["name"].toText() +
                                    "\", the guild's best prayer of the week. All members share in its luck.",
                            .award = row["box"]});
            // The box goes to the members of all ranked guilds, the second letter only where the
            // place has an award: with 10 awards, the 11th guild gets none.
            if (place >= awards.size()) continue;
            call.mail(
                uid, {.cause = "tripodRank",
                      .title = "A pious guild",
                      .from = "Keeper of the tripods",
                      .text = "Last week your guild held rank " + std::to_string(place + 1) + " among those that pray.",
                      .award = awards[place]});
        }
    }
}

}  // namespace

// The day's throws go at each call, the week's score and best throw only on a Monday. Paying comes
// first because `payWeek` reads what the loop clears. A second call on that Monday finds no scores
// and pays nobody, unless someone has prayed in between.
void turnTripods(Call& call) {
    const bool newWeek = Calendar::dateOf(call.now).wday == monday;
    if (newWeek) payWeek(call);
    for (auto& [guid, guild] : guildsOf(call)) {
        auto& tripod = guild.state<Tripod>();
        tripod.bestToday.clear();
        if (!newWeek) continue;
        tripod.score = 0;
        tripod.best = {};
    }
}

// Counts how often each face fell and sorts the counts from high to low, so the faces themselves
// don't matter: 5 2 5 5 2 1 gives "321". Each count is written as one digit and must stay below
// 10.
std::string throwKind(const Tripod::Faces& faces) {
    std::string kind;
    for (int face = 1; face <= 6; ++face)
        if (const auto equal = std::ranges::count(faces, face)) kind += char('0' + equal);
    std::ranges::sort(kind, std::greater{});
    return kind;
}

Tripod::Faces pray(Call& call, Guild& guild, const std::string& uid, Random& random) {
    require(prayersLeft(call, guild, uid) > 0, "You have said all your prayers for today.");
    ++guild.members[uid].today[prayed];

    Tripod::Faces faces;
    while (std::ssize(faces) < dice) faces.push_back(int(random.between(1, 6)));
    const PrayerRules& rules = prayerRules(call);
    const auto& [name, score, tokens] = rules.of(faces);
    // Only a higher score beats: on a tie the earlier throw keeps its place.
    const auto beats = [&](const Tripod::Faces& other) { return other.empty() || score > rules.of(other).score; };
    auto& tripod = guild.state<Tripod>();
    // Taken before `gainExp`, so a prayer that raises the tripod's level is still paid at the old
    // level.
    const double extra = extraOf(call, tripod);
    tripod.score += score;
    if (beats(tripod.best.faces)) tripod.best = {uid, faces};
    if (Tripod::Faces& best = tripod.bestToday[uid]; beats(best)) best = faces;
    gainExp(call, tripod);
    guild.members[uid].contribution += withExtra(tokens, extra);
    const std::string deed = " has thrown \"" + name + "\" before the tripod";
    if (score >= rules.rareFrom) guild.write(call.now, People::nameOf(call, uid) + deed + ".");
    if (score >= rules.famousFrom) call.announce({People::nameOf(call, uid) + "|yellow", deed + "!"});

    // Only the caller's account is at hand. Another member's prayer counts for the guild and for
    // his contribution, but hands out no award.
    if (uid == call.account.uid) {
        call.award(withExtra(rowOf(call, faces)["award"], extra));
        call.deed("guild_pray");
    }
    return faces;
}

void addTripod(Routes& routes) {
    routes.on(Req::GuildMyGuildTripod, tellTripod);
    routes.on(Req::GuildPray, handlePrayer);
    routes.on(Req::GuildBuyPrayTimes, [](Call& call) {
        ownGuildForEvents(call);
        buyDaily(call, PurchaseKind::of("TripodBuy"));
        tellTripod(call);
    });
    routes.on(Req::GuildAllPrayTop, tellGuildRanking);
    routes.on(Req::GuildDayPrayTop, tellMembersOfToday);
    for (const Request request : tellsWholeGuild) routes.on(request, tellTripod);
    routes.guildHabit({.name = "guild_pray", .aDay = 1.6}, [](Call& call, const Doing& doing) {
        // The seed fixes the luck, so the same doing throws the same faces again. The daily limit
        // in `pray` holds here too.
        Random luck(doing.seed);
        if (Guild* guild = guildOf(call, doing.uid)) pray(call, *guild, doing.uid, luck);
    });
}
