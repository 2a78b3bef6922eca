/*
 * Raffles goods in numbered cycles among real and made-up players, all in the area's Lottery
 * state. Each request builds a Raffle, whose constructor first brings that state up to now: it
 * closes a window that is over, opens the next, lets the made-up players buy for the time that has
 * passed and foretells the next draw. Only then do the handler's steps buy or tell. Shares are
 * consecutive numbers, so a full cycle draws one number and the purchase that covers it wins. The
 * same constructor also runs when the foretold time comes, without any request.
 */
#include "server/families/events/Lottery.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "rules/Calendar.h"
#include "server/Events.h"
#include "server/Purchases.h"
#include "server/Routes.h"
#include "server/people/People.h"

namespace {

// What a made-up player would buy, if it is to be had.
struct Wish {
    std::string uid, good;
    int64_t at = 0, count = 0;
};

// The lottery as one request, or what falls due, finds it: brought up to `call.now`.
class Raffle {
public:
    explicit Raffle(Call& call) : call_(call), lottery_(call.area().state<Lottery>()) {
        const auto window = Events::windowOf(call.content(), "lottery", call.account, call.now);
        const bool runs = window && window->runsAt(call.now);
        // Closing sets the window to -1, so the same pass can go on to open the next one. It has
        // to come before the return below, or a lottery whose event is over would never be
        // settled.
        if (lottery_.window >= 0 && !(runs && window->number == lottery_.window)) close();
        if (!runs) return;
        if (lottery_.window < 0) open(*window);
        // Renewed at each look, because close() needs the end at a time when the window itself may
        // no longer be found.
        lottery_.closesAt = window->end;
        letOthersBuy(call.now);
        foresee();
    }

    bool isOpen() const { return lottery_.window >= 0; }

    void buy() {
        const std::string good = call_.text("good_id");
        const Json row = call_.rowNamedBy("good_id", goods_);
        const int64_t count = call_.count("cnt", 1, row["goal"].needInt());
        // The constructor has already let the others buy up to now, so this is the cycle as it
        // stands at this moment.
        const Lottery::Cycle& open = openCycleOf(good);
        // A cycle may have filled since the player's last look. Without this check he would pay
        // for shares in one that he hasn't seen.
        if (call_.fields["cycle"].toInt() != open.number)
            return sayTooLate(call_, "That one has been drawn. The next has begun.");
        // With a goal of 100 and 97 taken, 3 shares pass and 4 are refused. This must come before
        // the payment: take() cuts a purchase down to what is left, while the price is for the
        // full count.
        if (count > row["goal"].toInt() - open.taken) return sayTooLate(call_, "Others were quicker: fewer are left.");
        call_.pay("lotteryToken", count * row["token"].needInt());
        call_.pay("coin", count * row["coin"].needInt());
        take({call_.account.uid, good, call_.now, count});
        // The forecast from the constructor is out of date now: this may be the first real share
        // in the cycle, or the one that filled it.
        foresee();
        call_.deed("lottery", count);
    }

    void tell() {
        std::vector<Json> goods, results;
        // Asking for the open cycle begins one if the last was drawn, so even telling can change
        // the state.
        for (const auto& [good, row] : goods_.members()) goods.push_back(recordOf(openCycleOf(good)));
        for (const Lottery::Cycle* cycle : drawn())
            results.push_back({{"cycle", cycle->number},
                               {"good_name", goods_[cycle->good]["name"]},
                               {"end_time", cycle->ended},
                               {"username", People::nameOf(call_, cycle->winner()->uid)},
                               {"award", prizeOf(cycle->good)}});
        call_.reply("lottery_info", {{"award", Json::array(goods)}, {"tips", Json::array(results)}});
    }

    // The latest first.
    void tellMine() {
        std::vector<const Lottery::Cycle*> mine;
        for (const auto& [id, cycle] : std::as_const(lottery_.cycles))
            if (cycle.sharesOf(call_.account.uid) > 0) mine.push_back(&cycle);
        // Open cycles sort before ended ones, as true is greater than false. Within each group the
        // latest purchase comes first, and ties keep the order of the rows.
        std::ranges::stable_sort(mine, std::greater{}, [](const Lottery::Cycle* cycle) {
            return std::pair(cycle->ended == 0, lastBoughtAt(*cycle));
        });
        std::vector<Json> entries;
        for (const Lottery::Cycle* cycle : mine) entries.push_back(recordOf(*cycle));
        call_.reply("my_lottery_info", Json::array(entries));
    }

    void tellDetails() {
        const std::string good = call_.text("good_id");
        call_.rowNamedBy("good_id", goods_);
        // Bounds the cycle that may be asked for. Numbers start at 1, since openCycleOf() counts
        // up from 0.
        const int64_t latest = openCycleOf(good).number;
        const Lottery::Cycle* cycle = lottery_.cycles.find(Lottery::idOf(good, call_.count("cycle", 1, latest)));
        require(cycle, "Nothing is known of that cycle.");
        std::vector<Json> buyers;
        std::vector<int64_t> mine;
        for (const Lottery::Purchase& purchase : cycle->purchases) {
            const std::vector<int64_t> numbers = numbersOf(purchase);
            if (purchase.uid == call_.account.uid) mine.insert(mine.end(), numbers.begin(), numbers.end());
            // The first number stands in for the parts of a second: it tells purchases of one second apart.
            buyers.push_back({{"username", People::nameOf(call_, purchase.uid)},
                              {"pledged", purchase.count},
                              {"time", formatText("%d.%03d", purchase.at, purchase.first * 37 % 1000)},
                              {"buy_nums", toJson(numbers)}});
        }
        const Lottery::Purchase* winner = cycle->winner();
        call_.reply("lottery_details",
                    recordOf(*cycle).with({{"my_pledged", mine.size()},
                                           {"my_nums", toJson(mine)},
                                           {"tips", Json::array(buyers)},
                                           {"hit_num", cycle->hit},
                                           {"hit_username", winner ? People::nameOf(call_, winner->uid) : ""},
                                           {"hit_pledged", winner ? cycle->sharesOf(winner->uid) : 0},
                                           {"latest_cycle", latest}}));
    }

    void tellWins() {
        std::vector<Json> log;
        if (const Lottery::Wins* wins = lottery_.wins.find(call_.account.uid))
            for (const Lottery::Win& win : wins->latest)
                if (goods_[win.good].exists())
                    log.push_back({{"cycle", win.cycle},
                                   {"name", goods_[win.good]["name"]},
                                   {"award", prizeOf(win.good)},
                                   {"end_time", win.at}});
        call_.reply("lottery_hit_log", Json::array(log));
    }

private:
    void open(const Events::Window& window) {
        lottery_.window = window.number;
        // At most a week is caught up: if the window began ten days ago, the made-up players'
        // purchases start seven days back.
        lottery_.caughtUpTo = std::max(window.start, call_.now - Calendar::day * 7);
        // The cycles and the newest numbers go together, since openCycleOf() counts on from the
        // latter. The wins stay.
        lottery_.cycles = {};
        lottery_.latest.clear();
    }

    // The last purchases, and the money for what can't be drawn any more. The cycles stay until the next window.
    void close() {
        // With the end set back to the last catch-up, the call below has no time left to buy in,
        // and the letters are dated to that moment.
        if (call_.now < lottery_.closesAt) lottery_.closesAt = lottery_.caughtUpTo;  // an update has moved its days
        // Must run before anything is paid back: these last purchases can still fill a cycle,
        // which is then drawn and not refunded.
        letOthersBuy(lottery_.closesAt);
        for (const auto& [id, cycle] : std::as_const(lottery_.cycles))
            if (cycle.ended == 0) payBack(id, cycle);
        lottery_.window = -1;
        lottery_.nextDraw = 0;
    }

    void payBack(const std::string& id, const Lottery::Cycle& cycle) {
        std::map<std::string, int64_t> shares;
        // Shares are added up by buyer, so someone who bought 2 and then 3 gets a single letter
        // with the price of 5. Made-up players are passed over.
        for (const Lottery::Purchase& purchase : cycle.purchases)
            if (!People::isMadeUp(purchase.uid)) shares[purchase.uid] += purchase.count;
        const Json row = goods_[cycle.good], letter = rules_.need("mail");
        for (const auto& [uid, count] : shares)
            call_.mail(
                uid, {.cause = "lottery/back/" + id,
                      .title = letter.need("back").needText(),
                      .from = letter.need("from").needText(),
                      .text = formatText(letter.need("back_text").needText(), row["name"].toText()),
                      .award = {{"lotteryToken", count * row["token"].toInt()}, {"coin", count * row["coin"].toInt()}},
                      .due = lottery_.closesAt});
        // The hit stays 0, which is how a cycle that was paid back is told from a drawn one. The
        // row exists already, so none is added while close() walks over them.
        lottery_.cycles[id].ended = lottery_.closesAt;
    }

    // What made-up players want to buy in a span of time. foresee() asks for a span ahead and
    // letOthersBuy() later takes it, so both must get the same answer: choices here come from each
    // doing's seed, and never from the world's random.
    std::vector<Wish> wishes(int64_t since, int64_t until) const {
        const Habit habit{.name = "lottery", .aDay = rules_.need("buys_a_day").needReal()};
        const double largest = rules_.need("largest_buy").needReal();
        std::vector<std::pair<std::string, int64_t>> goods;  // with the most that anybody buys at once
        for (const auto& [good, row] : goods_.members())
            goods.push_back({good, std::max<int64_t>(int64_t(row["goal"].toReal() * largest), 1)});
        std::vector<Wish> all;
        // With no goods there would be nothing to pick from below.
        if (goods.empty()) return all;
        for (const Doing& doing : People::doings(call_, habit, since, until)) {
            Random luck(doing.seed);
            const auto& [good, most] = goods[size_t(luck.between(0, std::ssize(goods) - 1))];
            all.push_back({doing.uid, good, doing.at, luck.between(1, most)});
        }
        return all;
    }

    void letOthersBuy(int64_t until) {
        // The mark only moves forward. Each span is bought once, and a second look at the same
        // moment adds nothing.
        if (until <= lottery_.caughtUpTo) return;
        for (const Wish& wish : wishes(lottery_.caughtUpTo, until)) take(wish);
        lottery_.caughtUpTo = until;
    }

    // So that a real player's prize is drawn when it is due, although nobody looks.
    void foresee() {
        std::map<std::string, int64_t> missing;
        for (const auto& [good, number] : lottery_.latest) {
            const Lottery::Cycle* cycle = lottery_.cycles.find(Lottery::idOf(good, number));
            const auto isReal = [](const Lottery::Purchase& one) { return !People::isMadeUp(one.uid); };
            // Cycles with only made-up buyers can wait until somebody looks. For the others this
            // holds how many shares are still to be sold.
            if (cycle && std::ranges::any_of(cycle->purchases, isReal))
                missing[good] = goods_[good]["goal"].toInt() - cycle->taken;
        }
        constexpr int64_t horizon = 2 * Calendar::day;  // then it looks again
        const int64_t until = std::min(lottery_.closesAt, lottery_.caughtUpTo + horizon);
        // Stands if no wish below fills a cycle. The next look is then two days on or at the
        // closing time, whichever is sooner.
        lottery_.nextDraw = missing.empty() ? 0 : until;
        if (missing.empty()) return;
        for (const Wish& wish : wishes(lottery_.caughtUpTo, until)) {
            const auto good = missing.find(wish.good);
            // Counts down the shares that are missing: with 7 to go, wishes for 4, 2 and 3 leave
            // 3, 1 and -2, so the third one fills the cycle. Its time is when the draw is due.
            if (good == missing.end() || (good->second -= wish.count) > 0) continue;
            lottery_.nextDraw = wish.at;
            return;
        }
    }

    // Finds the cycle in which a good is on sale now, or begins it. Each path that buys or shows
    // goods goes through here, so a new cycle starts at the first need after a draw and not in
    // draw() itself.
    Lottery::Cycle& openCycleOf(const std::string& good) {
        int64_t& number = lottery_.latest[good];
        const Lottery::Cycle* newest = lottery_.cycles.find(Lottery::idOf(good, number));
        // A good not seen in this window starts from 0, for which there is no cycle, so its first
        // becomes 1. After that the number rises only when the newest cycle has ended.
        if (!newest || newest->ended > 0) ++number;
        Lottery::Cycle& cycle = lottery_.cycles[Lottery::idOf(good, number)];
        cycle.good = good;
        cycle.number = number;
        return cycle;
    }

    // As many of the shares as are left.
    void take(const Wish& wish) {
        Lottery::Cycle& cycle = openCycleOf(wish.good);
        const int64_t goal = goods_[wish.good]["goal"].needInt();
        // With a goal of 100 and 98 taken, a wish for 5 gets 2, numbered 10'099 and 10'100. Each
        // purchase starts where the one before ended, and winner() relies on there being no gaps.
        const int64_t count = std::min(wish.count, goal - cycle.taken);
        if (count > 0) cycle.purchases.push_back({wish.uid, wish.at, Lottery::firstNumber + cycle.taken, count});
        // If the rules have lowered the goal below what is taken, the count is negative: nothing
        // is added or taken away, and the cycle is drawn at once among the shares already sold.
        cycle.taken += std::max<int64_t>(count, 0);
        if (cycle.taken >= goal) draw(cycle, wish.at);
    }

    void draw(Lottery::Cycle& cycle, int64_t at) {
        cycle.ended = at;
        // Every share sold has the same chance, those of made-up players included. The number
        // always falls within a purchase, so the winner on the next line is found.
        cycle.hit = Lottery::firstNumber + call_.world.random.between(0, cycle.taken - 1);
        const std::string uid = cycle.winner()->uid;
        // The cycle is over all the same, but a made-up winner gets no entry, letter or
        // announcement.
        if (People::isMadeUp(uid)) return;
        auto& wins = lottery_.wins[uid].latest;
        wins.insert(wins.begin(), {cycle.good, cycle.number, at});
        // The newest stands in front, so the one dropped is the oldest.
        if (std::ssize(wins) > rules_.need("wins").needInt()) wins.pop_back();
        const Json row = goods_[cycle.good], letter = rules_.need("mail");
        call_.mail(uid, {.cause = "lottery/" + Lottery::idOf(cycle.good, cycle.number),
                         .title = letter.need("won").needText(),
                         .from = letter.need("from").needText(),
                         .text = formatText(letter.need("won_text").needText(), cycle.hit, row["name"].toText()),
                         .award = prizeOf(cycle.good),
                         .due = at,
                         .fireworks = true});
        call_.announce(
            {People::nameOf(call_, uid) + "|yellow", " has won the lottery's ", row["name"].toText() + "|yellow", "!"});
    }

    // The latest last.
    std::vector<const Lottery::Cycle*> drawn() const {
        std::vector<const Lottery::Cycle*> cycles;
        for (const auto& [id, cycle] : std::as_const(lottery_.cycles))
            if (cycle.hit > 0 && goods_[cycle.good].exists()) cycles.push_back(&cycle);
        std::ranges::stable_sort(cycles, {}, &Lottery::Cycle::ended);
        const int64_t most = rules_.need("results").needInt();
        // Sorted by their end, so cutting from the front keeps the most recent.
        if (std::ssize(cycles) > most) cycles.erase(cycles.begin(), cycles.end() - most);
        return cycles;
    }

    static int64_t lastBoughtAt(const Lottery::Cycle& cycle) {
        return cycle.purchases.empty() ? 0 : cycle.purchases.back().at;
    }

    static std::vector<int64_t> numbersOf(const Lottery::Purchase& purchase) {
        std::vector<int64_t> numbers;
        // A purchase of 3 from 10'004 on holds 10'004, 10'005 and 10'006.
        for (int64_t i = 0; i < purchase.count; ++i) numbers.push_back(purchase.first + i);
        return numbers;
    }

    Json prizeOf(const std::string& good) const {
        return {{goods_[good]["award_id"].toText(), goods_[good]["award_value"].toInt()}};
    }

    Json recordOf(const Lottery::Cycle& cycle) const {
        const Json row = goods_[cycle.good];
        const Lottery::Purchase* winner = cycle.winner();
        return {{"good_id", Json(cycle.good).toInt()},
                {"cycle", cycle.number},
                {"name", row["name"]},
                {"desc", row["desc"]},
                {"award_id", row["award_id"]},
                {"award_value", row["award_value"]},
                {"pledge_goal", row["goal"]},
                {"now_pledged", cycle.taken},
                {"cost_token", row["token"]},
                {"cost_coin", row["coin"]},
                {"end_time", cycle.ended > 0 ? std::to_string(cycle.ended) : ""},
                {"my_hit", winner && winner->uid == call_.account.uid}};
    }

    Call& call_;
    Lottery& lottery_;
    // Members are set up in the order they are declared: the rules need call_ and the goods need
    // the rules. All are ready before the constructor's body uses them.
    const Json rules_ = call_.own("lottery"), goods_ = rules_.need("goods");
};

// Makes a handler that runs its steps in order on one Raffle, built anew for each request so that
// every step sees the lottery as of now.
Routes::Handler handler(std::vector<void (Raffle::*)()> steps) {
    return [steps](Call& call) {
        Raffle raffle(call);
        require(raffle.isOpen(), "The lottery is closed.");
        for (const auto step : steps) (raffle.*step)();
    };
}

}  // namespace

std::string Lottery::idOf(std::string_view good, int64_t cycle) {
    return std::string(good) + "-" + std::to_string(cycle);
}

// Finds the purchase whose numbers cover the hit. With 3 shares from 10'001 and 2 from 10'004, a
// hit of 10'004 belongs to the second. While the hit is 0 none matches, as numbers start at
// 10'001, and the result is null. The pointer leads into purchases and holds only until that list
// changes.
const Lottery::Purchase* Lottery::Cycle::winner() const {
    const auto found = std::ranges::find_if(purchases, [this](const Purchase& purchase) {
        return purchase.first <= hit && hit < purchase.first + purchase.count;
    });
    return found == purchases.end() ? nullptr : &*found;
}

int64_t Lottery::Cycle::sharesOf(std::string_view uid) const {
    int64_t shares = 0;
    for (const Purchase& purchase : purchases)
        if (purchase.uid == uid) shares += purchase.count;
    return shares;
}

void addLottery(Routes& routes) {
    routes.on(Req::Active_LotteryInfo, handler({&Raffle::tell}));
    routes.on(Req::Active_LotteryDetail, handler({&Raffle::tellDetails}));
    routes.on(Req::Active_MyLotteryInfo, handler({&Raffle::tellMine}));
    // The purchase comes first, so both lists that follow already include it.
    routes.on(Req::Active_BuyLottery, handler({&Raffle::buy, &Raffle::tell, &Raffle::tellMine}));
    routes.on(Req::Active_MyHitLog, handler({&Raffle::tellWins}));
    routes.areaWhenDue(
        [](const Area& area, int64_t) {
            // 0 means that no draw is awaited. When the time comes, building the Raffle is enough,
            // since its constructor buys, draws and closes.
            const int64_t next = area.state<Lottery>().nextDraw;
            return next > 0 ? std::optional(next) : std::nullopt;
        },
        [](Call& call) { Raffle{call}; });
}
