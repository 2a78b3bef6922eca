// Who wins on the map, and what it costs: strength against strength, without a battle scene.

#include "server/families/map/Fights.h"

#include <algorithm>
#include <cmath>

#include "rules/Calendar.h"
#include "server/people/Fighters.h"
#include "server/people/People.h"

namespace {

struct Defenders {
    Realm::Team team;
    std::string troop{};  // of a helper
};

// The decks that the lord has set up, without heroes who are out or can't stand.
std::vector<Realm::Team> ownTeams(Call& call, std::string_view lord) {
    if (People::isMadeUp(lord)) return {teamOfMadeUp(call, lord)};
    const Realm::City* city = realmOf(call).cities.find(lord);
    const Account* account = People::find(call, lord);
    if (!city || !account) return {};
    const std::map<std::string, int64_t> health = healthOfHeroes(call, lord);
    const std::set<std::string> out = heroesOut(call, lord);
    Fighters fighters(*account, call.content());
    std::vector<Realm::Team> teams;
    for (const auto& [number, deck] : city->decks) {
        Realm::Team team;
        for (const std::string& cid : deck)
            if (health.contains(cid) && health.at(cid) > 0 && !out.contains(cid))
                team[cid] = {fighters.powerOf(cid), health.at(cid)};
        if (!team.empty()) teams.push_back(std::move(team));
    }
    return teams;
}

std::vector<Defenders> defendersOf(Call& call, std::string_view lord, const std::string& cell) {
    std::vector<Defenders> all;
    for (Realm::Team& team : ownTeams(call, lord)) all.push_back({std::move(team)});
    for (const auto& [id, troop] : realmOf(call).troops)
        if (troop.helps && troop.target == cell && troop.until > 0 && troop.back == 0) all.push_back({troop.team, id});
    return all;
}

// A made-up lord is known on the map once he has lost something.
Realm::City& keptCityOf(Call& call, const std::string& lord) {
    Realm& realm = realmOf(call);
    if (!realm.cities.contains(lord)) realm.cities[lord] = cityRecordOf(call, lord);
    return realm.cities[lord];
}

void hitWall(Call& call, const std::string& lord, double left) {
    const Json rules = call.own("map");
    const double share = rules.need("wall_hit").needReal() * (0.5 + left / 2);
    Realm::City& city = keptCityOf(call, lord);
    const int64_t hp = wallOf(call, city);
    city.ruined = city.ruined && hp < MapRules::wholeWall;
    city.hp = std::max<int64_t>(hp - std::llround(share * double(MapRules::wholeWall)), 0);
    city.hitAt = call.now;
    if (city.hp > 0) return;
    // Nobody is to be trampled on.
    city.ruined = true;
    city.shieldEnd = std::max(city.shieldEnd, call.now + rules.need("ruin_shield_hours").needInt() * Calendar::hour);
}

Amounts plunder(Call& call, const std::string& lord, const Attackers& attackers, double left) {
    size_t heroes = 0;
    for (const Realm::Team* team : attackers.teams) heroes += team->size();
    const int64_t carried = std::llround(call.own("map").need("carried").needReal() * double(heroes) * left);
    Amounts loot;
    for (const auto& [kind, open] : openStoresOf(call, lord)) {
        const int64_t taken = std::min(open, carried);
        if (taken <= 0) continue;
        loot[kind] = taken;
        if (!People::isMadeUp(lord)) call.player(lord).pay(kind, taken);
    }
    if (People::isMadeUp(lord) && !loot.empty()) {
        Realm::City& city = keptCityOf(call, lord);
        const int64_t today = Calendar::dayOf(call.now);
        city.plundered = (city.plunderedOn == today ? city.plundered : 0) + carried;
        city.plunderedOn = today;
    }
    return loot;
}

}  // namespace

double Attackers::strength() const {
    double sum = 0;
    for (const Realm::Team* team : teams) sum += strengthOf(*team);
    return sum;
}

bool meet(const Attackers& attackers, Realm::Team& defenders) {
    const MapRules::Clash clash = MapRules::clash(attackers.strength(), strengthOf(defenders));
    for (Realm::Team* team : attackers.teams) scale(*team, clash.attacker);
    scale(defenders, clash.defender);
    return clash.attacker > 0;
}

Siege besiege(Call& call, const Attackers& attackers, const RealmPlace& place) {
    const double before = attackers.strength();
    bool won = before > 0;
    for (Defenders& defenders : defendersOf(call, place.lord, place.cell.key())) {
        if (!won) break;
        won = meet(attackers, defenders.team);
        if (defenders.troop.empty()) {
            keptCityOf(call, place.lord);
            comeHome(call, place.lord, defenders.team);
        } else {
            realmOf(call).troops[defenders.troop].team = defenders.team;
        }
    }
    if (!won) return {};
    const double left = attackers.strength() / before;
    hitWall(call, place.lord, left);
    return {true, plunder(call, place.lord, attackers, left)};
}

Garrison garrisonOf(Call& call, std::string_view lord) {
    const std::optional<MapCell> cell = cityOf(call, lord);
    Garrison garrison;
    if (!cell) return garrison;
    for (const Defenders& one : defendersOf(call, lord, cell->key()))
        (one.troop.empty() ? garrison.own : garrison.helpers) += strengthOf(one.team);
    return garrison;
}

// What the wall protects stays.
Amounts openStoresOf(Call& call, std::string_view lord) {
    const Json rules = call.own("map");
    const Realm::City city = cityRecordOf(call, lord);
    const int64_t kept = call.table("wallconfig")[std::to_string(city.wall)]["wall_protect"].toInt();
    const bool isMadeUp = People::isMadeUp(lord);
    const Account* account = People::find(call, lord);
    if (!account) return {};
    const int64_t lost = city.plunderedOn == Calendar::dayOf(call.now) ? city.plundered : 0;
    Amounts open;
    for (const std::string_view kind : MapRules::resources) {
        const double held = isMadeUp
                                ? rules.need("store_each_lv").needReal() * account->property.lv
                                : double(call.player(lord).countOf(kind) - kept) * rules.need("plundered").needReal();
        open[std::string(kind)] = std::max<int64_t>(int64_t(held) - lost, 0);
    }
    return open;
}

int64_t wallOf(Call& call, const Realm::City& city) {
    return MapRules::mendedWall(mapSettings(call), city.hp, city.ruined, call.now - city.hitAt);
}
