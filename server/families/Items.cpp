// What the player owns by count: items, shards and god items.

#include <algorithm>

#include "server/families/Families.h"

namespace {

// The view runs after this function has returned, so it holds its own copy of the vector; the
// words in it are still only views, so pass literals. Ids whose count is zero or less are left
// out.
Routes::View inventoryOf(std::vector<std::string_view> typeWords) {
    return [=](const Account& account, const Content&) {
        std::vector<Json::Member> counts;
        for (const auto& [id, count] : account.stuff)
            if (count > 0 && std::ranges::count(typeWords, typeWordOf(id))) counts.push_back({id, count});
        return Json::object(counts);
    };
}

}  // namespace

void addItems(Routes& routes) {
    routes.blocks["item"] = inventoryOf({"item", "box", "ore", "gem", "fashion", "ititle"});
    routes.blocks["card_patch"] = inventoryOf({"card_patch"});
    routes.blocks["weapon_patch"] = inventoryOf({"weapon_patch"});
    routes.blocks["gitem"] = inventoryOf({"gitem"});
}
