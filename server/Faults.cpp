/*
 * Chooses the fault a request meets: the earliest plan that fits it, or else, by chance, one of
 * the shared faults.
 */
#include "server/Faults.h"

#include <algorithm>

void Faults::share(double share, uint64_t seed, std::vector<Fault> faults) {
    share_ = share;
    random_.seed(seed);
    shared_ = std::move(faults);
}

std::optional<Fault> Faults::draw(std::optional<Request> request) {
    // Used-up plans go before the search, or the first of them would match again.
    std::erase_if(planned_, [](const Planned& plan) { return plan.times <= 0; });
    const auto plan =
        std::ranges::find_if(planned_, [&](const Planned& one) { return !one.request || one.request == request; });
    if (plan != planned_.end()) {
        --plan->times;
        return plan->fault;
    }
    if (shared_.empty() || !random_.chance(share_)) return std::nullopt;
    return random_.pick(shared_);
}
