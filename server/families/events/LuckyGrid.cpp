// The lucky grid: nine prizes, of which each roll wins one that is left.

#include "server/families/events/Chance.h"
#include "server/families/events/Wins.h"

namespace {

// One name for the event's window, its prizes, the made-up players' habit, the deed and the entry
// among the activities.
constexpr char event[] = "lucky_grid";

struct LuckyGrid {
    SAVED_AS("lucky_grid")
    Chance::Board board;
    RECORD(board)
};

struct GridOfArea {
    SAVED_AS("lucky_grid_of_area")
    Wins wins;
    RECORD(wins)
};

Json rulesOf(const Call& call) {
    return call.own("luck").need("grid");
}

// Returns a copy. What roll() and refresh() do to the board counts only once they put it back into
// the account.
Chance::Board boardOf(const Call& call, const Events::Window& window) {
    return call.account.state<LuckyGrid>().board.in(window);
}

std::vector<Json> prizesOn(const Call& call, const Chance::Board& board) {
    return board.prizes(call.account, event, rulesOf(call).need("tiers"));
}

void roll(Call& call) {
    Chance::Board board = boardOf(call, Activities::windowOf(call, event));
    // Taken once, before the win, and used to the end: the place drawn is an index into this very
    // list.
    const std::vector<Json> prizes = prizesOn(call, board);
    // Marks the win on the copy alone. The account's board is replaced only after the payment.
    const size_t place = board.win(call.world.random, prizes);
    call.pay("coin", rulesOf(call).need("cost_coin").needInt());
    call.account.state<LuckyGrid>().board = board;
    call.reply("award_idx", place);
    call.award(prizes[place]["award"]);
    noteWin(call.area().state<GridOfArea>().wins, call, prizes[place]["award"]);
    Chance::announceGrand(call, prizes[place], " on the lucky grid!");
    call.deed(event);
}

void refresh(Call& call) {
    const Chance::Board board = boardOf(call, Activities::windowOf(call, event));
    // A board with all its prizes won is renewed free of charge: with nine prizes, nine wins cost
    // nothing and eight still cost the fee.
    const bool isSpent = board.won.size() >= prizesOn(call, board).size();
    if (!isSpent) call.pay("coin", rulesOf(call).need("refresh_cost").needInt());
    call.account.state<LuckyGrid>().board = board.next();
}

// Wins for the list alone, worked out from each doing's seed: first a tier by its weight, then one
// of its awards. They come from no board and use up nobody's prizes.
Wins winsOfOthers(const Call& call, const Events::Window& window) {
    const Json rules = rulesOf(call), tiers = rules.need("tiers");
    Wins wins;
    for (const Doing& doing : latestDoings(call, {.name = event, .aDay = rules["visits"].toReal()}, window)) {
        Random dice(doing.seed);
        const Json tier = tiers.items()[Chance::Lots(tiers.items()).draw(dice)];
        wins.push_back(winOf(call, doing, dice.pick(tier.need("awards").items())));
    }
    return wins;
}

Json tell(Call& call, const Events::Window& window) {
    const Chance::Board board = boardOf(call, window);
    std::vector<Json> cells;
    for (const Json& prize : prizesOn(call, board)) {
        // The number of cells so far is the place of this one, starting at 0. It is the same
        // numbering as the award_idx that roll() replies, so the two must keep the same order.
        const bool left = board.has(cells.size());
        cells.push_back({{"award_id", cells.size()}, {"award", prize["award"]}, {"can_get", left}, {"has_got", !left}});
    }
    return {{"end_time", window.end},
            {"cost_coin", rulesOf(call)["cost_coin"]},
            {"refresh_cost", rulesOf(call)["refresh_cost"]},
            {"award", Json::array(cells)},
            {"tips", latestOf(std::as_const(call.area()).state<GridOfArea>().wins, winsOfOthers(call, window))}};
}

}  // namespace

void addLuckyGrid(Routes& routes) {
    routes.on(Req::Active_RollLuckyGrid, roll);
    routes.on(Req::Active_RefreshLuckyGrid, refresh);
    routes.activities[event] = {.entry = tell};
}
