/*
 * Keeps the draws with a value of their own apart from the common one, so that sums and budgets
 * step over the exceptions instead of each draw.
 */
#include "rules/trade/DrawTable.h"

#include <algorithm>

DrawTable::DrawTable(const Json& table) : others_(table["0"].toInt()) {
    for (const auto& [number, value] : table.members())
        if (const int64_t draw = Json(number).toInt(); draw > 0) own_[draw] = value.toInt();
}

int64_t DrawTable::of(int64_t number) const {
    const auto own = own_.find(number);
    return own == own_.end() ? others_ : own->second;
}

int64_t DrawTable::ofNext(int64_t count, int64_t made) const {
    // Takes the common value for all, then corrects the exceptions: with {"1": 0, "2": 50, "0":
    // 100}, three draws from the start give 300 - 100 - 50 = 150.
    int64_t sum = count * others_;
    for (auto own = own_.upper_bound(made); own != own_.end() && own->first <= made + count; ++own)
        sum += own->second - others_;
    return sum;
}

int64_t DrawTable::affordable(int64_t money, int64_t made) const {
    constexpr int64_t mostAtOnce = 9999;  // where they are free
    int64_t count = 0;
    // From one draw with a price of its own to the next, and then on without end.
    for (auto own = own_.upper_bound(made); own != own_.end(); ++own) {
        // The draws at the common price before this exception; `made + count` is the last draw
        // already paid for.
        const int64_t between = own->first - 1 - (made + count);
        const int64_t paid = others_ > 0 ? std::min(between, money / others_) : between;
        count += paid;
        money -= paid * others_;
        // The money ran out before the exception, or doesn't cover it.
        if (paid < between || own->second > money) return count;
        money -= own->second;
        ++count;
    }
    return others_ > 0 ? count + money / others_ : std::max(count, mostAtOnce);
}
