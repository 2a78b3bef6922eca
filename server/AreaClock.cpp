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

// Whether a refusal undoes all that fell due, for the sake of speed, or the refused work alone.
enum class Undoing { all, one };

// Whether it has been done.
bool doWork(const Routes::Handler& work, int64_t moment, Call& all, Undoing undoing) {
    Call call{all.world, moment, {}, all.account};
    if (undoing == Undoing::all) {
        call.others = std::move(all.others);
        call.areas = std::move(all.areas);
        work(call);
    } else {
        call.others = all.others;
        call.areas = all.areas;
        try {
            work(call);
        } catch (const Refusal& refusal) {  // nobody is there to hear it, and what else is due goes on
            logError("server: what fell due for area " + call.account.areaId + " was refused: " + refusal.message);
            return false;
        }
    }
    all.others = std::move(call.others);
    all.areas = std::move(call.areas);
    return true;
}

// Does all that has fallen due up to `all.now`; `all` gathers what that changes.
void doWhatIsDue(const Routes& routes, const Area& area, Call& all, Undoing undoing) {
    Due::Works givenUp;  // overdue and refused: the next request tries them again
    int roundsAtOnce = 0;
    for (;;) {
        const int64_t since = (all.areas.empty() ? area : all.area()).caughtUpTo;
        const Due due(routes, all.areas.empty() ? area : all.area(), since, all.now, givenUp);
        if (due.works.empty()) return;
        roundsAtOnce = due.moment == since ? roundsAtOnce + 1 : 0;
        if (roundsAtOnce > mostRoundsAtOnce) throw std::logic_error("what falls due for an area finds no end");
        for (const Routes::Handler* work : due.works)
            if (!doWork(*work, due.moment, all, undoing) && due.moment == since) givenUp.push_back(work);
        all.area().caughtUpTo = due.moment;
    }
}

}  // namespace

void catchUpArea(World& world, const Routes& routes, const std::string& areaId, int64_t now) {
    Area area;
    area.id = areaId;
    if (!world.accounts.canRead(area))
        throw Refusal{"This version of the game can't read this server's records (" + Accounts::ownerOf(area) +
                          "). They are kept as they are. Please play with the newest version.",
                      ReturnCode::dialog};
    area = world.accounts.area(areaId);
    if (area.caughtUpTo == 0) {
        area.caughtUpTo = now;
        world.accounts.keep(area);
    }

    // Copies of a month's states for each work would take longer than the works. Refusals are rare.
    const Random dice = world.random;
    std::optional<Call> all;
    const auto tryAll = [&](Undoing undoing) {
        all.emplace(world, now, Json(), nobodyOf(areaId));
        doWhatIsDue(routes, area, *all, undoing);
    };
    try {
        tryAll(Undoing::all);
    } catch (const Refusal&) {
        world.random = dice;
        tryAll(Undoing::one);
    }
    if (all->areas.empty()) return;
    const Changes changes(*all);
    world.accounts.keep(changes.accounts, changes.areas);
}
