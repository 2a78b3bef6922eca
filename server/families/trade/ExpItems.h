#pragma once

#include <ranges>

#include "server/Call.h"

// Experience as the items that give it, the largest first; what the smallest can't hold is lost. `itemIds` rise in
// worth, and `offer` is the word for that experience in their rows.
Amounts expAsItems(const Call& call, int64_t exp, std::ranges::bidirectional_range auto&& itemIds,
                   std::string_view offer) {
    Amounts items;
    for (const std::string_view id : itemIds | std::views::reverse) {
        const int64_t worth = call.table("itemconfig")[id]["offer"][offer].needInt();
        if (worth <= 0 || exp < worth) continue;
        items[std::string(id)] = exp / worth;
        exp %= worth;
    }
    return items;
}
