// The barracks.

#include "server/Routes.h"
#include "server/families/heroes/Army.h"

namespace {

constexpr int weaponTypes = 6;

// All levels of all barracks are counted through: each takes more people than the one before, and raises the next
// stat in turn.
Json casernBlock(const Account& account, const Content& content) {
    const Json rules = content.own("draws").need("barracks");
    const int64_t levels = rules["levels"].needInt(), perBarracks = levels * rules["stages"].needInt();
    // Steps count the levels from 0, so the last is one below their number; stopping there keeps
    // `casern_id` within the size of the table.
    const int64_t last = perBarracks * int64_t(content.table("casernevolution").size()) - 1;
    const auto peopleFor = [&](int64_t step) { return (step + 1) * rules["people_step"].needInt(); };
    const std::vector<Json::Member> gains = rules["gains"].members();
    const auto gainOf = [&](int64_t step) { return gains.at(size_t(step) % gains.size()); };

    Amounts heroAdd, weaponAdd;
    int64_t step = 0, hired = account.state<Army>().barracksPeople;
    // Pays for the steps one by one, so `hired` ends as the people gathered towards the current
    // one. With a `people_step` of 100, 250 people pay 100 for step 0 and leave 150 of the 200 for
    // step 1.
    for (; step < last && hired >= peopleFor(step); hired -= peopleFor(step++))
        heroAdd[gainOf(step).key] += gainOf(step).value.toInt();
    // Rounded down: weapons gain only with each full stage, and all types alike.
    for (int type = 1; type <= weaponTypes; ++type)
        weaponAdd[std::to_string(type)] = step / levels * rules["weapon_gain"].toInt();

    // With 10 levels in a stage and 5 stages in a barracks, step 57 is barracks 2, stage 1, level
    // 8.
    return {{"casern_id", std::to_string(step / perBarracks + 1) + "_casern"},
            {"stage", step % perBarracks / levels + 1},
            {"lv", step % levels + 1},
            {"total_people", account.state<Army>().barracksPeople},
            {"now_lv_hired_peopel", hired},
            {"this_lv_people_gap", std::max<int64_t>(peopleFor(step) - hired, 0)},
            {"hero_add", toJson(heroAdd)},
            {"weapon_add", toJson(weaponAdd)},
            {"next_add", Json::object({gainOf(step)})},
            {"hired_cost", rules["hired_cost"]}};
}

}  // namespace

void addBarracks(Routes& routes) {
    routes.blocks["casern"] = casernBlock;
    routes.whenFull([](Account& account, const Content&) { account.state<Army>().barracksPeople = 30'000; });
}
