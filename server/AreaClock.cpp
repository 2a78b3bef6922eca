#include "server/AreaClock.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "server/records/Changes.h"

namespace {

constexpr int mostRoundsAtOnce = 10'000;

Account nobodyOf(const std::string& areaId) {
    Account nobody;
    nobody.areaId = areaId;
    return nobody;
}

// The works that are next, at one moment; none when that is later than now.
struct Due {
    using Works = std::vector<const Routes::Handler*>;

    Due(const Routes& routes, const Area& area, int64_t since, int64_t now, const Works& givenUp) : moment(now) {
        for (const Routes::AreaClockwork& clockwork : routes.areaClockworks) {
            if (std::ranges::count(givenUp, &clockwork.work) > 0) continue;
            const std::optional<int64_t> next = clockwork.next(area, since);
            const int64_t at = std::max(next.value_or(INT64_MAX), since);
            if (at > moment) continue;
            if (at < moment) works.clear();
            moment = at;
            works.push_back(&clockwork.work);
        }
    }

    int64_t moment;
    Works works;
};

// Whether it has been done.
bool doWork(const Routes::Handler& work, int64_t moment, Call& all) {
    Call call{all.world, moment, {}, all.account};
    call.others = all.others;
    call.areas = all.areas;
    try {
        work(call);
    } catch (const Refusal& refusal) {  // nobody is there to hear it, and what else is due goes on
        logError("server: what fell due for area " + call.account.areaId + " was refused: " + refusal.message);
        return false;
    }
    all.others = std::move(call.others);
    all.areas = std::move(call.areas);
    return true;
}

}  // namespace

void catchUpArea(World& world, const Routes& routes, const std::string& areaId, int64_t now) {
    Area area = world.accounts.area(areaId);
    if (area.caughtUpTo == 0) {
        area.caughtUpTo = now;
        world.accounts.keep(area);
    }

    Call all{world, now, {}, nobodyOf(areaId)};  // gathers what they change
    Due::Works givenUp;                          // overdue and refused: the next request tries them again
    int roundsAtOnce = 0;
    for (;;) {
        const Area& present = all.areas.empty() ? area : all.area();
        const int64_t since = present.caughtUpTo;
        const Due due(routes, present, since, now, givenUp);
        if (due.works.empty()) break;
        roundsAtOnce = due.moment == since ? roundsAtOnce + 1 : 0;
        if (roundsAtOnce > mostRoundsAtOnce) throw std::logic_error("what falls due for an area finds no end");
        for (const Routes::Handler* work : due.works)
            if (!doWork(*work, due.moment, all) && due.moment == since) givenUp.push_back(work);
        all.area().caughtUpTo = due.moment;
    }
    if (all.areas.empty()) return;
    const Changes changes(all);
    world.accounts.keep(changes.accounts, changes.areas);
}
