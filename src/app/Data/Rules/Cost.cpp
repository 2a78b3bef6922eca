/*
 * Checks a cost entry by entry and stops at the first that exceeds what is there; an empty cost is
 * covered.
 */
#include "app/Data/Rules/Cost.h"

#include <algorithm>

#include "app/Data/Rules/StuffInfo.h"

bool isCovered(const Cost& cost, std::string_view word, const std::function<int64_t(std::string_view)>& countOf) {
    return std::ranges::all_of(cost, [&](const auto& entry) {
        const auto& [id, count] = entry;
        return count <= (id.find(word) != id.npos ? countOf(id) : ComFunc::getStuffInfoById(id).myNum_);
    });
}
