// The fortune jackpot: a few rolls for diamonds while it runs, each dearer and richer than the one before.

#include <algorithm>

#include "server/Routes.h"
#include "server/families/events/Chance.h"
#include "server/families/events/Wins.h"

namespace {

// Made-up players' rolls, for the list of wins alone: they are worked out for each reply and touch
// neither the roll counters nor the kept wins.
constexpr Habit rolling{.name = "jackpot", .aDay = 1.2};

struct JackpotRolls {
    SAVED_AS("jackpot")
    int64_t window = 0, made = 0;  // the event's last window in which he has looked, and the rolls in it
    RECORD(window, made)
};

// Kept by the area and not by the account, so that all its players see the same real wins. Only
// roll() adds to it.
struct JackpotWins {
    SAVED_AS("jackpot_wins")
    Wins latest;
    RECORD(latest)
};

// A window that is known but not running counts as none, so callers need just one check for
// closed.
std::optional<Events::Window> windowFor(const Account& account, const Content& content, int64_t now) {
    const auto window = Events::windowOf(content, "jackpot", account, now);
    return window && window->runsAt(now) ? window : std::nullopt;
}

// The count holds only for the window saved beside it. Under any other number it reads as 0, so
// nothing has to be reset when a new window begins.
int64_t rollsMade(const Account& account, const Events::Window& window) {
    const auto& rolls = account.state<JackpotRolls>();
    return rolls.window == window.number ? rolls.made : 0;
}

// The VIP allowance is capped by the number of costs: with 5 allowed, 8 costs and 3 rolls made, 2
// are left. The cap also ensures that a cost exists at the index that roll() reads.
int64_t rollsLeft(const Account& account, const Content& content, const Events::Window& window) {
    const int64_t offered = std::ssize(content.own("jackpot").need("costs").items());
    const int64_t allowed = content.table("vipconfig")[std::to_string(account.vipLv)]["jackpot_cnt"].toInt();
    return std::max<int64_t>(std::min(allowed, offered) - rollsMade(account, window), 0);
}

// Draws a lot by its weight, then a percentage between the lot's two bounds. A cost of 50 at 130
// percent gives 65. The division rounds down, so a cost of 1 at 50 percent would give 0, and the
// floor of 1 keeps a win from being empty.
int64_t coinsOf(const Json& rules, int64_t cost, Random& luck) {
    const std::vector<Json> lots = rules.need("wins").items();
    const Json percent = lots[Chance::Lots(lots).draw(luck)].need("percent");
    return std::max<int64_t>(cost * luck.between(percent[0].needInt(), percent[1].needInt()) / 100, 1);
}

// Pairs of a name and the diamonds, the latest first.
Json latestWins(Call& call, const Events::Window& window) {
    const Json rules = call.own("jackpot");
    const std::vector<Json> costs = rules.need("costs").items();
    Wins others, ours = std::as_const(call.area()).state<JackpotWins>().latest;
    // The kept wins outlast a window, so older ones are dropped here, from the copy alone.
    std::erase_if(ours, [&](const Win& win) { return win.at < window.start; });
    for (const Doing& doing : latestDoings(call, rolling, window)) {
        Random luck(doing.seed);
        // The lower of two draws favours the early, cheap rolls. With 8 costs there are 48 pairs:
        // 13 give index 0 and only 3 give index 5, the highest possible.
        const int64_t roll = std::min(luck.between(0, 5), luck.between(0, std::ssize(costs) - 1));
        others.push_back(winOf(call, doing, {{"coin", coinsOf(rules, costs[size_t(roll)].toInt(), luck)}}));
    }
    std::vector<Json> tips;
    for (const Json& win : latestOf(std::move(ours), others).items())
        tips.insert(tips.begin(), Json::array({win["name"], win["award"]["coin"]}));
    return Json::array(tips);
}

void tellJackpot(Call& call) {
    const auto window = windowFor(call.account, call.content(), call.now);
    require(window.has_value(), "The jackpot is closed.");
    // Looking is what puts out the red point. The count goes through rollsMade() again, so it
    // stays within the same window and starts at 0 in a new one.
    call.account.state<JackpotRolls>() = {window->number, rollsMade(call.account, *window)};
    // After the last roll no cost stands at this index, and show_max then goes out as -1.
    const Json rules = call.own("jackpot"), cost = rules["costs"][size_t(rollsMade(call.account, *window))];
    // Takes the upper bound of the last lot as the highest, so the lots must be listed with the
    // richest at the end.
    const int64_t most = cost.toInt() * rules.need("wins").items().back().need("percent")[1].needInt() / 100;
    call.reply("jackpot", {{"show_max", cost.exists() ? most : -1},
                           {"cost_coin", cost.toInt()},
                           {"left_cnt", rollsLeft(call.account, call.content(), *window)},
                           {"tips", latestWins(call, *window)}});
}

void roll(Call& call) {
    const auto window = windowFor(call.account, call.content(), call.now);
    require(window.has_value(), "The jackpot is closed.");
    require(rollsLeft(call.account, call.content(), *window) > 0, "You have no rolls left.");
    const Json rules = call.own("jackpot");
    const int64_t made = rollsMade(call.account, *window), cost = rules["costs"][size_t(made)].needInt();
    call.pay("coin", cost);
    const int64_t won = coinsOf(rules, cost, call.world.random);
    call.award({{"coin", won}});
    // The window's number is written together with the count, as rollsMade() trusts the one only
    // if the other matches.
    call.account.state<JackpotRolls>() = {window->number, made + 1};

    noteWin(call.area().state<JackpotWins>().latest, call, {{"coin", won}});
    // The threshold is a percentage of the cost: at 150, a roll that cost 200 is announced from
    // 300 diamonds on.
    if (won >= cost * rules.need("announced_from").needInt() / 100)
        call.announce({call.account.property.username + "|yellow", " has won ", std::to_string(won) + "|yellow",
                       " diamonds from the jackpot!"});
    call.deed("jackpot");
    // Comes after the count is saved, so the reply already shows the next cost and the rolls that
    // remain.
    tellJackpot(call);
}

}  // namespace

void addJackpot(Routes& routes) {
    routes.on(Req::ActiveGetJackpotInfo, tellJackpot);
    routes.on(Req::ActiveRollJackpot, roll);
    // Until he has looked: a roll costs diamonds.
    routes.redPoints["jackpot"] = [](const Account& account, const Content& content) {
        // No request is at hand here, so the account's own time stands in for now.
        const auto window = windowFor(account, content, account.caughtUpTo);
        return window && account.state<JackpotRolls>().window != window->number &&
               rollsLeft(account, content, *window) > 0;
    };
}
