/*
 * Works out which caravans are on the road at the moment of a call. Those of made-up lords follow
 * from the clock and from dice seeded by owner and turn, so each call finds the same ones while
 * lords and rules stay as they are. The area's saved caravans are then laid over them by id, and
 * those that have arrived are dropped.
 */
#include "server/families/battles/Caravans.h"

#include "rules/Calendar.h"
#include "server/Events.h"

namespace {

// They travel in lanes, each of which belongs to some lords of like strength, who take turns. So at any hour there are
// caravans for weak and strong robbers, and no lord sends more than a player may.
std::vector<Escort> caravansOfMadeUpLords(const Call& call) {
    const Json rules = call.own("night_strike");
    const int64_t travel = rules.need("minutes").needInt() * Calendar::minute;
    const int64_t rest = rules.need("rest").needInt() * Calendar::minute, round = travel + rest;

    std::vector<Resident> lords = call.world.inhabitants.of(call.account.areaId, call.content());
    std::erase_if(lords, [](const Resident& lord) { return lord.lv < NightStrikeRules::lowestLv; });
    std::ranges::stable_sort(lords, {}, [](const Resident& lord) { return lord.lv * lord.zeal; });
    const int64_t day = Calendar::day, lords_ = std::ssize(lords);
    // Rounded up, so that nobody's turn comes too often: with 5 escorts a day and rounds of 60
    // minutes, 1439 / 300 + 1 = 5 lords.
    const int64_t fewestInLane = (day - 1) / (rules.need("escorts").needInt() * round) + 1;
    const int64_t lanes = std::min(rules.need("at_once").needInt(), lords_ / fewestInLane);

    std::vector<Escort> caravans;
    for (int64_t lane = 0; lane < lanes; ++lane) {
        // Ten lords in three lanes make groups of 3, 3 and 4.
        const int64_t first = lords_ * lane / lanes, size = lords_ * (lane + 1) / lanes - first;
        const int64_t start = round * lane / lanes, turn = (call.now - start) / round;
        const Resident& owner = lords[size_t(first + turn % size)];
        Random dice(owner.seed + uint64_t(turn) * 0x9e3779b97f4a7c15);
        // Even after the longest rest it arrives by the end of the round, so a lane has one
        // caravan at a time. The order of the draws matters: another one in between would change
        // caravans that are already travelling.
        Escort caravan{.owner = owner.uid, .sent = start + turn * round + dice.between(0, rest)};
        caravan.end = caravan.sent + travel;
        caravan.chest = drawChest(call, dice);
        caravan.factor = Events::factorOf(call, "night_strike", caravan.sent);
        // An offset from 1 to size - 1 can't lead back to the owner.
        const int64_t guard = first + (turn + dice.between(1, std::max<int64_t>(size - 1, 1))) % size;
        if (dice.chance(rules.need("guarded").needReal()) && size > 1) caravan.guard = lords[size_t(guard)].uid;
        for (int64_t i = 0; i < Escort::mostRobberies; ++i) {
            // Drawn for the whole way but counted once its time has come, so robbed grows as the
            // hours pass.
            const int64_t at = dice.between(caravan.sent, caravan.end);
            if (dice.chance(rules.need("robbed").needReal()) && at <= call.now) ++caravan.robbed;
        }
        if (caravan.sent <= call.now) caravans.push_back(std::move(caravan));
    }
    return caravans;
}

}  // namespace

std::string caravanId(const Escort& caravan) {
    return caravan.owner + "_" + std::to_string(caravan.sent);
}

std::map<std::string, Escort> caravansOnRoad(Call& call) {
    std::map<std::string, Escort> all;
    for (Escort& caravan : caravansOfMadeUpLords(call)) all.emplace(caravanId(caravan), std::move(caravan));
    for (const auto& [id, caravan] : std::as_const(call.area()).state<Caravans>().of) all.insert_or_assign(id, caravan);
    std::erase_if(all, [&](const auto& entry) { return entry.second.end <= call.now; });
    return all;
}

std::string drawChest(const Call& call, Random& dice, std::string_view present) {
    const std::vector<Json> weights = call.own("night_strike").need("chests").items();
    const size_t lowest = size_t(std::max(NightStrikeRules::gradeOf(present), 1)) - 1;
    int64_t sum = 0;
    for (size_t i = lowest; i < weights.size(); ++i) sum += weights[i].needInt();
    // With weights 50, 30 and 20, a draw of 60 leaves 10 after the first and ends at the second.
    int64_t drawn = dice.between(1, sum);
    size_t grade = lowest;
    while ((drawn -= weights[grade].needInt()) > 0) ++grade;
    return std::string(NightStrikeRules::ladder.at(grade));
}
