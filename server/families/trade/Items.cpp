// What the player owns by count: items, shards and god items.

#include <algorithm>

#include "rules/StuffId.h"
#include "server/Routes.h"

namespace {

// The view is kept in the routes and runs long after this call, so it captures the words by value.
// They are string views, so callers must pass literals or other text that lives as long.
Routes::View inventoryOf(std::vector<std::string_view> typeWords) {
    return [=](const Account& account, const Content&) {
        std::vector<Json::Member> counts;
        // An id whose count has dropped to zero may still be in `stuff`; the client isn't told of
        // it.
        for (const auto& [id, count] : account.stuff)
            if (count > 0 && std::ranges::count(typeWords, StuffId::typeWordOf(id))) counts.push_back({id, count});
        return Json::object(counts);
    };
}

// Sets the amounts instead of adding to them. Plain items get ten times the count, so 200 where a
// box gets 20.
void fillInventories(Account& account, const Content& content) {
    const auto giveEach = [&](std::string_view table, const std::string& ending, int64_t count) {
        for (const auto& [id, row] : content.table(table).members())
            account.amountOf(id + ending) = StuffId::typeWordOf(id) == "item" ? 10 * count : count;
    };
    giveEach("itemconfig", "", 20);
    giveEach("gostitem", "", 30);
    giveEach("starconfig", "", 5);
    giveEach("cardconfig", "_patch", 25);
    giveEach("weaponconfig", "_patch", 25);
}

}  // namespace

void addItems(Routes& routes) {
    routes.blocks["item"] = inventoryOf({"item", "box", "ore", "gem", "fashion", "ititle"});
    routes.blocks["card_patch"] = inventoryOf({"card_patch"});
    routes.blocks["weapon_patch"] = inventoryOf({"weapon_patch"});
    routes.blocks["gitem"] = inventoryOf({"gitem"});
    routes.whenFull(fillInventories);
}
