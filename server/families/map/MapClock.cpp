// The map's clock: everything that falls due there happens at its stamp, in the order of the stamps, whoever asks
// first.

#include "server/families/map/MapClock.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/people/People.h"

namespace {

using Work = void (*)(Call&, const std::string&);

// The earliest of all; `id` breaks ties, so that the order is always the same.
struct Due {
    int64_t at = INT64_MAX;
    std::string id{}, target{};
    Work work = nullptr;  // none: a scout's report

    void add(int64_t moment, const std::string& what, Work does, const std::string& where = "") {
        if (moment < at) *this = {moment, what, where, does};
    }
};

Due nextOf(const Area& area) {
    const Realm& realm = area.state<Realm>();
    Due next;
    for (const auto& [id, troop] : realm.troops) {
        if (troop.phase() == Realm::marching) next.add(troop.end, id, arriveWith);
        if (troop.phase() == Realm::staying) next.add(troop.until, id, turnBack);
        if (troop.phase() == Realm::returning) next.add(troop.back, id, arriveHome);
    }
    for (const auto& [id, rally] : realm.rallies) {
        if (rally.phase() == Realm::gathering) next.add(rally.gathersUntil, id, marchOff);
        if (rally.phase() == Realm::marching) next.add(rally.end, id, arriveTogether);
        if (rally.phase() == Realm::returning) next.add(rally.back, id, comeHomeTogether);
    }
    for (const auto& [uid, city] : realm.cities) {
        for (const auto& [target, scout] : city.scouts)
            if (!scout.reported) next.add(scout.end, uid, nullptr, target);
        if (city.nextEvent > 0) next.add(city.nextEvent, uid, letOthersAct);
    }
    return next;
}

// What has grown back is again as it lies there by itself, and a made-up lord's losses are forgotten after a while.
void tidyUp(Call& call) {
    Realm& realm = realmOf(call);
    const int64_t regrown = call.own("map").need("regrow_hours").needInt() * Calendar::hour;
    for (const auto& [cell, spot] : realm.spots)
        if (spot.troop.empty() && std::max(spot.freeUntil, spot.since + regrown) <= call.now) realm.spots.erase(cell);
    for (const auto& [uid, city] : realm.cities)
        if (People::isMadeUp(uid) && city.hitAt + 10 * Calendar::day <= call.now) realm.cities.erase(uid);
}

}  // namespace

void addMapClock(Routes& routes) {
    routes.areaDailyAt(0, tidyUp);
    routes.areaWhenDue(
        [](const Area& area, int64_t) -> std::optional<int64_t> {
            const Due due = nextOf(area);
            return due.at == INT64_MAX ? std::nullopt : std::optional(due.at);
        },
        [](Call& call) {
            const Due due = nextOf(std::as_const(call.area()));
            if (due.at > call.now) return;
            if (due.work)
                due.work(call, due.id);
            else
                reportScout(call, due.id, due.target);
        });
}
