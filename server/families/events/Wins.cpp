/*
 * Gathers, trims and merges the entries of an event's record list. Wins of real players are noted
 * as they happen, while those of made-up ones are built from their doings and joined in when the
 * list is told. Lists run from oldest to newest, so trimming cuts from the front.
 */
#include "server/families/events/Wins.h"

#include <algorithm>

#include "rules/Calendar.h"

namespace {

constexpr size_t listed = 20;

}  // namespace

void keepLatest(Wins& wins) {
    if (wins.size() > listed) wins.erase(wins.begin(), wins.end() - listed);
}

std::vector<Doing> allDoings(const Call& call, const Habit& habit, int64_t since, int64_t until) {
    constexpr int64_t asked = 7 * Calendar::day;  // at once: no more is remembered
    std::vector<Doing> all;
    // Ten days are asked for as seven and then three.
    for (; since < until; since += asked)
        std::ranges::move(People::doings(call, habit, since, std::min(since + asked, until)), std::back_inserter(all));
    return all;
}

std::vector<Doing> latestDoings(const Call& call, const Habit& habit, const Events::Window& window) {
    // Looks back one day at most, and not before the window's start.
    std::vector<Doing> doings = People::doings(call, habit, std::max(window.start, call.now - Calendar::day),
                                               std::min(call.now, window.end - 1));
    if (doings.size() > listed) doings.erase(doings.begin(), doings.end() - listed);
    return doings;
}

void noteWin(Wins& wins, const Call& call, const Json& award) {
    wins.push_back({call.now, call.account.property.username, award});
    keepLatest(wins);
}

Win winOf(const Call& call, const Doing& doing, const Json& award) {
    const Resident* resident = call.world.inhabitants.resident(call.account.areaId, doing.uid, call.content());
    // The name stays empty when no such resident is found.
    return {doing.at, resident ? resident->name : "", award};
}

Json latestOf(Wins wins, const Wins& others) {
    wins.insert(wins.end(), others.begin(), others.end());
    // Must come before the trimming, which takes the front for the oldest. Entries of the same
    // moment keep their order.
    std::ranges::stable_sort(wins, {}, &Win::at);
    keepLatest(wins);
    std::vector<Json> tips;
    for (const Win& win : wins) tips.push_back({{"name", win.name}, {"award", win.award}});
    return Json::array(tips);
}
