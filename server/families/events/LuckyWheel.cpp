// The lucky wheel: spins for diamonds, the exchange of the points that they earn, and the ranking of the area, whose
// first ones are sent their awards when the wheel comes to rest.

#include <algorithm>

#include "rules/Calendar.h"
#include "rules/trade/DrawTable.h"
#include "server/Routes.h"
#include "server/families/events/Chance.h"
#include "server/families/events/Wins.h"
#include "server/families/social/Boards.h"

namespace {

// The wheel and the exchange are two activities, each with its own window and counters, but they
// share the points and the rules.
constexpr char wheel[] = "lucky_wheel", sale[] = "lucky_wheel_sale";
constexpr int lowestLv = 20;  // of the made-up players who take part
constexpr int64_t mostSpinsAtOnce = 10'000;

struct WheelOfArea {
    SAVED_AS("lucky_wheel_of_area")
    int64_t start = 0, end = 0;  // the ranking's window; 0 while there is none
    Amounts points;              // earned in it, by uid; by made-up players up to a midnight
    int64_t countedUpTo = 0;     // that midnight
    Wins wins, exchanges;
    RECORD(start, end, points, countedUpTo, wins, exchanges)
};

struct WheelPoints {
    SAVED_AS("lucky_wheel")
    int64_t left = 0;  // to spend, also at a later event
    RECORD(left)
};

Json rulesOf(const Call& call) {
    return call.own("luck").need("wheel");
}

const WheelOfArea& areaOf(Call& call) {
    return std::as_const(call.area()).state<WheelOfArea>();
}

int64_t pointsLeft(const Call& call) {
    return call.account.state<WheelPoints>().left;
}

// ---- The ranking ----

int64_t spinsOf(const Json& rules, const Doing& doing) {
    // The seed alone decides, so countOthers() and tellWheel() agree on how often the same visit
    // spun. With five entries, a seed of 17 picks the one at index 2.
    const Json spins = rules["spins"];
    return spins[size_t(doing.seed % spins.size())].toInt(1);
}

// Adds what the made-up players have earned from then on.
void countOthers(const Call& call, Amounts& points, int64_t since, int64_t until) {
    const Json rules = rulesOf(call);
    const Habit habit{.name = wheel, .aDay = rules["visits"].toReal(), .lowestLv = lowestLv};
    // Each spin earns the entry under "0", however many were made before, unlike the steps that
    // spin() follows for real players. At 10 points, a visit of 5 spins adds 50.
    for (const Doing& doing : allDoings(call, habit, since, until))
        points[doing.uid] += spinsOf(rules, doing) * rules["get_point"]["0"].toInt();
}

// Whole days are counted once, and then saved. A ranking that has begun goes on to its own end, though a player may
// come whose window is another: the events may have moved since his began.
void countWholeDays(Call& call, const Events::Window& window) {
    const bool isNew = areaOf(call).end == 0;
    const int64_t end = isNew ? window.end : areaOf(call).end;
    // The start of the current day, or of the ranking's last day once that is over. At three in
    // the afternoon it is last midnight, so today's visits stay out of what is saved.
    const int64_t midnight = Calendar::startOf(Calendar::dayOf(std::min(call.now, end - 1)));
    // Most calls on a day end here, with nothing written.
    if (!isNew && areaOf(call).countedUpTo >= midnight) return;
    WheelOfArea& area = call.area().state<WheelOfArea>();
    if (isNew) {
        area.start = window.start;
        area.end = end;
        // The mark left by the last ranking still counts: if the new window began before it, that
        // stretch isn't counted a second time.
        area.countedUpTo = std::max(area.countedUpTo, window.start);
    }
    countOthers(call, area.points, area.countedUpTo, midnight);
    // On the first day midnight can lie before the start of the window. The mark must not go back,
    // or the same hours would be counted again.
    area.countedUpTo = std::max(area.countedUpTo, midnight);
}

// The saved points and, on top, what made-up players have earned since the mark. That last part
// goes into a copy and is worked out anew each time, so it never ends up in the saved points
// twice.
Amounts pointsOfAll(Call& call, const Events::Window& window) {
    countWholeDays(call, window);
    Amounts points = areaOf(call).points;
    countOthers(call, points, areaOf(call).countedUpTo, std::min(call.now, areaOf(call).end - 1));
    return points;
}

std::vector<Ranked> firstOf(const Amounts& points, size_t places) {
    std::vector<Ranked> ranking;
    for (const auto& [uid, earned] : points) ranking.push_back({uid, earned});
    sortRanked(ranking);
    // Without the minimum, a short ranking would be filled up with empty entries.
    ranking.resize(std::min(ranking.size(), places));
    return ranking;
}

void tellRanking(Call& call) {
    const Events::Window window = Activities::windowOf(call, wheel);
    const Json ranks = rulesOf(call).need("ranks");
    std::vector<Json> rows;
    for (const Ranked& ranked : firstOf(pointsOfAll(call, window), ranks.size()))
        if (const Account* player = People::find(call, ranked.uid))
            rows.push_back(People::headOf(call, *player).with({{"rank", rows.size() + 1}, {"point", ranked.value}}));
    call.result({{"rank_info", Json::array(rows)}, {"top_award", ranks[0]}, {"award_info", ranks}});
}

void payRanks(Call& call) {
    const Json ranks = rulesOf(call).need("ranks"), letter = rulesOf(call).need("mail");
    // Built from the saved ranking, as the event's own window may have moved or gone by now. The
    // number isn't used on this path.
    const Events::Window window{areaOf(call).start, areaOf(call).end, 0};
    size_t rank = 0;
    // Runs when the end has come, so the points are counted up to the last second before it.
    for (const Ranked& ranked : firstOf(pointsOfAll(call, window), ranks.size())) {
        ++rank;
        call.mail(ranked.uid, {.cause = wheel,
                               .title = letter.need("title").needText(),
                               .from = letter.need("from").needText(),
                               .text = letter.need("text").needText() + std::to_string(rank) + ".",
                               .award = ranks[rank - 1],
                               .fireworks = rank == 1});
    }
    WheelOfArea& area = call.area().state<WheelOfArea>();
    // Everything up to here has been counted. The next ranking starts from this mark if its window
    // reaches further back.
    area.countedUpTo = window.end - 1;
    // An end of 0 takes away the due time, and lets the next call to countWholeDays() begin a new
    // ranking.
    area.start = area.end = 0;
    area.points.clear();
}

// ---- Spinning ----

// A prize that is a list takes turns, from one event to the next.
std::vector<Json> prizesOf(const Call& call, const Events::Window& window) {
    std::vector<Json> prizes = rulesOf(call).need("prizes").items();
    for (Json& prize : prizes)
        if (const Json turns = prize["award"]; turns.isArray())
            prize = prize.with("award", turns[size_t(window.number) % turns.size()]);
    return prizes;
}

// The outcome of one batch of spins, for real and made-up players alike. It only draws: paying and
// awarding are left to the caller.
struct Spins {
    std::vector<size_t> slots;   // one for each
    std::vector<int64_t> times;  // how often each prize was won
    size_t rarest = 0;

    Spins(const std::vector<Json>& prizes, int64_t count, Random& dice) : times(prizes.size()) {
        const Chance::Lots lots(prizes);
        // Each slot drawn is noted in order, and is at the same time the index of the prize whose
        // count goes up.
        for (; count > 0; --count) ++times[slots.emplace_back(lots.draw(dice))];
        rarest = lots.rarest(slots);
    }
    // One entry stands for the whole batch: if the rarest prize came up three times, it is its
    // award times three.
    Json best(const std::vector<Json>& prizes) const { return Chance::times(prizes[rarest]["award"], times[rarest]); }
};

void spin(Call& call) {
    const Events::Window window = Activities::windowOf(call, wheel);
    const Json rules = rulesOf(call);
    const int64_t count = call.count("num", 1, mostSpinsAtOnce);
    // A reference into the saved counter. Price and points both depend on the spins made before,
    // so it may only be raised after both are worked out: after 4 spins, a batch of 10 is priced
    // as the 5th to the 14th.
    int64_t& made = Chance::counter(call, wheel, "spins");
    call.pay("coin", DrawTable(rules["cost_coin"]).ofNext(count, made));
    const int64_t points = DrawTable(rules["get_point"]).ofNext(count, made);
    made += count;
    // Begins a ranking if there is none, so that the points added next belong to one with an end
    // at which it is paid.
    countWholeDays(call, window);
    call.area().state<WheelOfArea>().points[call.account.uid] += points;
    // The same points are booked twice: for the ranking above and to spend here. Exchanging them
    // later lowers only these, so nobody loses his rank by it.
    call.account.state<WheelPoints>().left += points;

    const std::vector<Json> prizes = prizesOf(call, window);
    const Spins spins(prizes, count, call.world.random);
    call.reply("award_idx", toJson(spins.slots));
    // Awards are handed out by prize and not by spin, so even thousands of spins give at most one
    // award for each slot.
    for (size_t slot = 0; slot < prizes.size(); ++slot)
        if (spins.times[slot] > 0) call.award(Chance::times(prizes[slot]["award"], spins.times[slot]));
    noteWin(call.area().state<WheelOfArea>().wins, call, spins.best(prizes));
    Chance::announceGrand(call, prizes[spins.rarest], " on the lucky wheel!");
    call.deed(wheel, count);
}

Json tellWheel(Call& call, const Events::Window& window) {
    const Json rules = rulesOf(call);
    const std::vector<Json> prizes = prizesOf(call, window);
    std::vector<Json> awards;
    for (const Json& prize : prizes) awards.push_back(prize["award"]);

    Wins others;
    const Habit habit{.name = wheel, .aDay = rules["visits"].toReal(), .lowestLv = lowestLv};
    for (const Doing& doing : latestDoings(call, habit, window)) {
        Random dice(doing.seed);
        // The number of spins comes from the seed as in countOthers(), so a win shown here fits
        // the points that the same visit earned.
        others.push_back(winOf(call, doing, Spins(prizes, spinsOf(rules, doing), dice).best(prizes)));
    }

    const Amounts points = pointsOfAll(call, window);
    const int64_t mine = amountIn(points, call.account.uid);
    // The full ranking, not just the places with an award, so that a player further down learns
    // his rank too.
    const std::vector<Ranked> ranking = firstOf(points, points.size());
    // For a player who isn't in the ranking this is the position past its end. It isn't sent, as
    // his points are 0 and the rank then goes out as 0.
    const auto place = std::ranges::find(ranking, call.account.uid, &Ranked::uid) - ranking.begin();
    return {{"end_time", window.end},
            {"award", Json::array(awards)},
            {"cost_coin", rules["cost_coin"]},
            {"get_point", rules["get_point"]},
            {"now_cnt", Chance::counted(call.account, wheel, "spins")},
            {"point", pointsLeft(call)},
            {"rank_point", mine},
            {"rank", mine > 0 ? place + 1 : 0},
            {"tips", latestOf(areaOf(call).wins, others)}};
}

bool hasFreeSpin(const Account& account, const Content& content, const Area&) {
    const DrawTable prices(content.own("luck")["wheel"]["cost_coin"]);
    // Asks for the price of the next spin: with none made, that of the first.
    return prices.of(Chance::counted(account, wheel, "spins") + 1) == 0;
}

// ---- The exchange of points ----

Json tellExchange(Call& call, const Events::Window& window) {
    const Json rules = rulesOf(call), offers = rules.need("sale");
    std::vector<Json> rows;
    for (const Json& offer : offers.items()) {
        const int64_t left =
            offer["limit_cnt"].toInt() - Chance::counted(call.account, sale, offer["award_id"].toText());
        const bool enough = pointsLeft(call) >= offer["cost_point"].toInt();
        rows.push_back(offer.with({{"left_cnt", left}, {"can_get", left > 0 && enough}, {"has_got", left <= 0}}));
    }
    Wins others;
    const Habit habit{.name = sale, .aDay = rules["exchanges"].toReal(), .lowestLv = lowestLv};
    for (const Doing& doing : latestDoings(call, habit, window))
        others.push_back(winOf(call, doing, offers[size_t(doing.seed % offers.size())]["award"]));
    return {{"end_time", window.end},
            {"point", pointsLeft(call)},
            {"award", Json::array(rows)},
            {"tips", latestOf(areaOf(call).exchanges, others)}};
}

void exchange(Call& call) {
    const std::string id = call.text("award_id");
    const Json offer = Chance::offerNamed(id, rulesOf(call).need("sale"));
    require(Chance::counter(call, sale, id)++ < offer["limit_cnt"].toInt(), "You have had all of these.");
    int64_t& points = call.account.state<WheelPoints>().left;
    require(points >= offer.need("cost_point").needInt(), "You have too few points.");
    points -= offer["cost_point"].toInt();
    call.award(offer.need("award"));
    // Kept apart from the wins of the wheel, as each of the two pages has its own list.
    noteWin(call.area().state<WheelOfArea>().exchanges, call, offer["award"]);
}

}  // namespace

void addLuckyWheel(Routes& routes) {
    routes.on(Req::ActiveRollLuckyWheel, spin);
    routes.on(Req::ActiveLuckyWheelRank, tellRanking);
    routes.on(Req::KREQ_ActiveExchange_LuckyWheel, exchange);
    routes.activities[wheel] = {.entry = tellWheel, .redPoint = hasFreeSpin};
    routes.activities[sale] = {.entry = tellExchange};
    routes.areaWhenDue(
        [](const Area& area, int64_t) {
            // The end saved with the ranking decides, and not the event's window of today.
            // payRanks() sets it to 0, so each ranking is paid once.
            const WheelOfArea& fair = area.state<WheelOfArea>();
            return fair.end > 0 ? std::optional(fair.end) : std::nullopt;
        },
        payRanks);
    routes.whenFull([](Account& account, const Content&) { account.state<WheelPoints>().left = 2000; });
}
