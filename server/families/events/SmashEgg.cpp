// The golden eggs: six of them, six prizes in an order that nobody knows, and the points that they bring.

#include <algorithm>

#include "server/families/events/Chance.h"

namespace {

constexpr char event[] = "smash_egg", exchange[] = "smash_egg_exchange";
constexpr char hammer[] = "95_item", points[] = "smashToken";
constexpr int64_t eggs = 6, all = 10;  // what "pos" says for all eggs

// Board and broken eggs are separate records. A prize is drawn without regard to which egg was
// hit, so a place in broken says nothing about what it held.
struct Eggs {
    SAVED_AS("smash_egg")
    Chance::Board board;
    std::set<std::string> broken;  // from "0" on
    RECORD(board, broken)
};

Json rulesOf(const Content& content) {
    return content.own("luck").need("eggs");
}

Eggs eggsOf(const Account& account, const Events::Window& window) {
    // A batch counts only for the window it was begun in. When the starts differ, the saved board
    // is carried into the new window and all six eggs are whole again. Nothing is saved here;
    // callers that change the batch write it back themselves.
    const Eggs& saved = account.state<Eggs>();
    return saved.board.start == window.start ? saved : Eggs{.board = saved.board.in(window), .broken = {}};
}

void smash(Call& call) {
    Eggs batch = eggsOf(call.account, Activities::windowOf(call, event));
    const int64_t asked = call.count("pos", 1, all);
    // The range check above lets 7, 8 and 9 through, which name neither an egg nor all of them.
    require(asked <= eggs || asked == all, "There is no such egg.");
    std::vector<std::string> chosen;
    for (int64_t egg = 1; egg <= eggs; ++egg)
        if ((asked == egg || asked == all) && !batch.broken.contains(std::to_string(egg - 1)))
            chosen.push_back(std::to_string(egg - 1));
    require(!chosen.empty(), asked == all ? "All eggs are broken." : "That egg is broken.");
    // Fewer hammers than eggs means that only the first ones are smashed: with "0" and "3" broken,
    // asking for all chooses 1, 2, 4 and 5, and three hammers leave 1, 2 and 4. The lower bound of
    // 1 keeps one egg to be paid for even without a hammer. The clamp needs a choice that isn't
    // empty, which the check above ensures.
    chosen.resize(std::clamp<size_t>(size_t(call.account.countOf(hammer)), 1, chosen.size()));
    call.pay(hammer, std::ssize(chosen));

    const Json rules = rulesOf(call.content());
    const std::vector<Json> prizes = batch.board.prizes(call.account, event, rules.need("tiers"));
    for (const std::string& egg : chosen) {
        // The board answers with an index into this same list, so the list is made once, before
        // the loop, and must keep its order.
        const Json& prize = prizes[batch.board.win(call.world.random, prizes)];
        batch.broken.insert(egg);
        call.award(prize["award"]);
        Chance::announceGrand(call, prize, " in a golden egg!");
    }
    call.account.amountOf(points) += rules.need("points").needInt() * std::ssize(chosen);
    // The batch has been a copy until now; without this line the eggs would be whole again at the
    // next request.
    call.account.state<Eggs>() = batch;
    call.deed(event, std::ssize(chosen));
}

Json renewalCost(const Eggs& batch, const Json& rules) {
    // An empty price once all six are broken; with even one left, the renewal costs the full
    // refresh_cost.
    return batch.broken.size() < eggs ? rules.need("refresh_cost") : Json::object();
}

void renew(Call& call) {
    const Eggs batch = eggsOf(call.account, Activities::windowOf(call, event));
    // The price depends on how many eggs are broken, so it is taken from the old batch before the
    // new one replaces it.
    call.payAll(renewalCost(batch, rulesOf(call.content())));
    call.account.state<Eggs>() = {.board = batch.board.next(), .broken = {}};
}

void buyHammers(Call& call) {
    Activities::windowOf(call, event);
    const int64_t count = call.count("cnt", 1, 99'999);
    call.payAll(rulesOf(call.content()).need("hammer_cost"), count);
    call.award({{hammer, count}});
}

void preview(Call& call) {
    std::vector<std::string> ids;
    for (const Json& tier : rulesOf(call.content()).need("tiers").items())
        for (const Json& award : tier.need("awards").items())
            for (const auto& [id, count] : award.members())
                if (!std::ranges::count(ids, id)) ids.push_back(id);
    call.reply("smash_egg_award_preview", toJson(ids));
}

Offers exchangeOf(const Account& account, const Content& content, const Events::Window&) {
    Offers offers;
    for (const Json& row : rulesOf(content).need("exchange").items()) {
        const std::string id = row.need("award_id").needText();
        const int64_t left = row["limit_cnt"].toInt(1) - Chance::counted(account, event, id);
        // The offer counts as reached by the points in hand alone; how many exchanges are left is
        // only told to the client.
        offers.push_back({.id = id,
                          .award = row.need("award"),
                          .reached = account.countOf(points) >= row["cost"][points].toInt(),
                          .row = row,
                          .state = [left] {
                              return Json{{"left_cnt", left}};
                          }});
    }
    return offers;
}

Json tell(Call& call, const Events::Window& window) {
    const Json rules = rulesOf(call.content());
    const Eggs batch = eggsOf(call.account, window);
    std::vector<Json> prizes, won, broken;
    for (const Json& prize : batch.board.prizes(call.account, event, rules.need("tiers"))) {
        // The size of prizes is the index of the prize at hand only until that prize is appended,
        // so these two lines must keep their order. A 1 marks a prize that the board doesn't have.
        won.push_back(batch.board.has(prizes.size()) ? 0 : 1);
        prizes.push_back(prize["award"]);
    }
    // This list goes by the egg's place, while the one above goes by the prize's index; the two
    // don't match up entry by entry.
    for (int64_t egg = 0; egg < eggs; ++egg) broken.push_back(batch.broken.contains(std::to_string(egg)) ? 1 : 0);
    return {{"end_time", window.end},
            {"exchange_award", rowsOf(Activities::offersOf(call.account, call.content(), event))},
            {"award_preview", Json::array(prizes)},
            {"has_got", Json::array(won)},
            {"smashed", Json::array(broken)},
            {"hammer_cost", rules.need("hammer_cost")},
            {"refresh_cost", renewalCost(batch, rules)},
            {"smashToken", call.account.countOf(points)}};
}

bool canSmash(const Account& account, const Content&, const Area&) {
    return account.countOf(hammer) > 0;
}

}  // namespace

void addSmashEgg(Routes& routes) {
    routes.on(Req::ActiveSmashEgg, smash);
    routes.on(Req::ActiveRefreshSmashEgg, renew);
    routes.on(Req::ActiveBuySmashHammer, buyHammers);
    routes.on(Req::ActiveSmashEggAwardPreview, preview);
    routes.activities[event] = {.entry = tell, .offers = exchangeOf, .redPoint = canSmash};
    // Claims come in under the exchange's own name, but the offers are registered under the
    // event's, so they are passed on to that.
    routes.claims[exchange] = [](Call& call) { Activities::claimInHub(call, event); };
    // Accounts that are older than the eggs have no place for the points.
    routes.asTimePasses([](const TimePassed& passed) { passed.account.purse.try_emplace(points, 0); });
    routes.whenFull([](Account& account, const Content&) { account.amountOf(points) = 500; });
}
