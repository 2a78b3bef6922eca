// Who wins on the map, and what it costs: strength against strength, without a battle scene.

#include "server/families/map/Fights.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Format.h"
#include "rules/Calendar.h"
#include "server/families/map/Cities.h"
#include "server/families/map/MapClock.h"
#include "server/people/Fighters.h"
#include "server/people/People.h"

namespace {

// One team that stands in the attackers' way. An empty `troop` marks a deck of the lord himself;
// besiege goes by it to decide where the wounds are written, and garrisonOf to keep the two sums
// apart.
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
    const std::set<std::string> out = heroesOut(realmOf(call), lord);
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

// The order is the order of battle: the lord's own decks first, then the helpers who have arrived.
// The teams are copies, so whoever wounds them must write the result back.
std::vector<Defenders> defendersOf(Call& call, std::string_view lord, const std::string& cell) {
    std::vector<Defenders> all;
    for (Realm::Team& team : ownTeams(call, lord)) all.push_back({std::move(team)});
    for (const auto& [id, troop] : realmOf(call).troops)
        if (troop.helps && troop.target == cell && troop.phase() == Realm::staying) all.push_back({troop.team, id});
    return all;
}

// A made-up lord is known on the map once he has lost something.
Realm::City& keptCityOf(Call& call, const std::string& lord) {
    Realm& realm = realmOf(call);
    if (!realm.cities.contains(lord)) realm.cities[lord] = cityRecordOf(call, lord);
    return realm.cities[lord];
}

// `left` is the part of their strength that the attackers still have. It scales the hit between
// half and all of `wall_hit`: with 0.4 left the factor is 0.7.
void hitWall(Call& call, const std::string& lord, double left) {
    const Json rules = call.own("map");
    const double share = rules.need("wall_hit").needReal() * (0.5 + left / 2);
    Realm::City& city = keptCityOf(call, lord);
    // Read before the fields change, because stored hit points, `hitAt` and the ruined mark only
    // make sense together. The hit then starts from the wall as mended up to now.
    const int64_t hp = wallOf(call, city);
    // An earlier ruin is forgotten only once the wall has become whole again. Until then another
    // hit keeps the mark.
    city.ruined = city.ruined && hp < MapRules::wholeWall;
    city.hp = std::max<int64_t>(hp - std::llround(share * double(MapRules::wholeWall)), 0);
    city.hitAt = call.now;
    if (city.hp > 0) return;
    // Nobody is to be trampled on.
    city.ruined = true;
    // The longer of the two shields stays, so a ruin never cuts short a peace that the lord has
    // already.
    city.shieldEnd = std::max(city.shieldEnd, call.now + rules.need("ruin_shield_hours").needInt() * Calendar::hour);
}

// `carried` is what they can take along of each resource.
Amounts plunder(Call& call, const std::string& lord, int64_t carried) {
    // The limit holds for each resource by itself and not for their sum. With 500 carried, and 800
    // wood and 200 stone open, the loot is 500 wood and 200 stone.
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
        // Nothing is paid from a made-up lord's account. Instead his city remembers how much has
        // been carried off today, and openStoresOf takes that from each of his resources; the
        // first plunder of another day starts again from nothing.
        city.plundered = (city.plunderedOn == today ? city.plundered : 0) + carried;
        city.plunderedOn = today;
    }
    return loot;
}

// Deck by deck, and then helper by helper, until one side has fallen.
Fight besiege(Call& call, const Attackers& attackers, const RealmPlace& place) {
    // Attackers without any strength have lost from the start. Otherwise `won` stays true until
    // one team holds them, and it is the result of the last fight that took place.
    Fight siege{.won = attackers.strength() > 0, .attackers = {.before = attackers.strength()}};
    for (Defenders& defenders : defendersOf(call, place.lord, place.cell.key())) {
        const double strength = strengthOf(defenders.team);
        siege.defenders.before += strength;
        siege.defenders.after += strength;
        // Goes on without fighting instead of leaving the loop, so teams that were never reached
        // still count in the defenders' strength. If decks of 300 and 200 face attackers who beat
        // the first and fail with 150 of the second left, the siege goes from 500 to 150.
        if (!siege.won) continue;
        // Wounds the attackers' teams through their pointers, so each further team meets only what
        // the one before has left of them.
        const Fight fight = meet(attackers, defenders.team);
        siege.won = fight.won;
        siege.defenders.after += fight.defenders.after - strength;
        if (defenders.troop.empty()) {
            keptCityOf(call, place.lord);
            comeHome(call, place.lord, defenders.team);
            continue;
        }
        // The team was a copy, so its wounds go back into the troop, which stays where it is. The
        // helper's letter tells of his own fight and not of the whole siege.
        Realm::Troop& helper = realmOf(call).troops[defenders.troop];
        helper.team = defenders.team;
        report(call, helper.lord, fight.won ? "helper_beaten" : "helper_held",
               {lordsName(call, attackers.lord), nameOfPlace(call, place),
                written(call, fight.defenders, fight.attackers), attackers.march});
    }
    siege.attackers.after = attackers.strength();
    return siege;
}

std::string strengthText(const Call& call, const Fight::Side& side) {
    const Json texts = call.own("map").need("fight");
    if (side.before <= 0) return texts.need("nobody").needText();
    const int64_t lost = std::llround(100 * (1 - side.after / side.before));
    // 100 percent is kept for a side that has nothing left. With 3 of 1000 remaining the loss
    // rounds to 100 but is written as 99.
    return formatText(texts.need("side").needText(), std::llround(side.before),
                      side.after > 0 ? std::min<int64_t>(lost, 99) : 100);
}

}  // namespace

// Summed anew from the teams at each call, so it tells their strength after the wounds dealt so
// far.
double Attackers::strength() const {
    double sum = 0;
    for (const Part& part : parts) sum += strengthOf(*part.team);
    return sum;
}

// Both strengths are taken before anyone is scaled, since the clash depends on the two as they
// met. Then the teams themselves are scaled in place, the attackers' through the pointers in their
// parts.
Fight meet(const Attackers& attackers, Realm::Team& defenders) {
    Fight fight{.attackers = {.before = attackers.strength()}, .defenders = {.before = strengthOf(defenders)}};
    const MapRules::Clash clash = MapRules::clash(fight.attackers.before, fight.defenders.before);
    for (const Attackers::Part& part : attackers.parts) scale(*part.team, clash.attacker);
    scale(defenders, clash.defender);
    fight.won = clash.attacker > 0;
    fight.attackers.after = attackers.strength();
    fight.defenders.after = strengthOf(defenders);
    return fight;
}

std::string written(const Call& call, const Fight::Side& ours, const Fight::Side& theirs) {
    return formatText(call.own("map").need("fight").need("text").needText(), strengthText(call, ours),
                      strengthText(call, theirs));
}

// First settles whether there is a foe to fight at all, then fights, then takes the loot, and
// writes the letters last, when all numbers are known. Each attacker gets a letter whatever
// happens.
void storm(Call& call, const Attackers& attackers, const RealmPlace& place) {
    const std::string defender = nameOfPlace(call, place), leader = lordsName(call, attackers.lord);
    const bool isFoe = place.isCity() && !isOwnSide(call, attackers.lord, place);
    // The shield is looked up only for a foe's city, as other places may have no lord to look up.
    // A shield raised while the troops were marching thus still stops them here.
    if (!isFoe || isShielded(cityRecordOf(call, place.lord), call.now)) {
        for (const Attackers::Part& part : attackers.parts)
            report(call, part.lord, isFoe ? "shielded" : "nobody_there", {defender, attackers.march});
        return;
    }
    const Fight fight = besiege(call, attackers, place);
    int64_t carried = 0;
    Amounts loot;
    if (fight.won) {
        // Can't divide by zero: a siege is won only by attackers who had some strength at the
        // start.
        const double left = fight.attackers.after / fight.attackers.before;
        hitWall(call, place.lord, left);
        size_t heroes = 0;
        for (const Attackers::Part& part : attackers.parts) heroes += part.team->size();
        // Grows with the number of heroes and shrinks with the losses. At 1000 for each hero, 5
        // heroes with 0.6 of their strength left carry 3000 of each resource.
        carried = std::llround(call.own("map").need("carried").needReal() * double(heroes) * left);
        loot = plunder(call, place.lord, carried);
    }
    Amounts share;
    // Equal parts rounded down, whatever each member's strength: 100 wood among three makes 33
    // each. After a lost siege the loot is empty, and so is each share.
    for (const auto& [kind, amount] : loot) share[kind] = amount / std::ssize(attackers.parts);
    const std::string ours = written(call, fight.attackers, fight.defenders);
    for (const Attackers::Part& part : attackers.parts) {
        *part.loot = share;
        if (!fight.won) {
            report(call, part.lord, "city_failed", {defender, ours, attackers.march});
            continue;
        }
        report(call, part.lord, "city_plundered",
               {defender, ours, written(call, share), carried / std::ssize(attackers.parts), attackers.march});
        if (People::isReal(call, part.lord)) call.player(part.lord).deed("map_plunder");
    }
    // The lord reads the same siege from his side, with the whole loot and not one member's share.
    const std::string theirs = written(call, fight.defenders, fight.attackers);
    report(call, place.lord, fight.won ? "plundered" : "defended",
           {leader, theirs, written(call, loot), attackers.march});
    noteNews(call, fight.won ? "city_won" : "city_lost", leader, defender);
}

// Uses the same teams as a siege would, so heroes who are away or can't stand add nothing. Both
// sums are 0 for a lord who has no city.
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
        // A made-up lord's stores follow from his level; of a real player's only a part of what
        // exceeds the wall's protection is open. With 1000 held, 400 protected and a part of 0.5,
        // that is 300. Holding less than is protected gives a negative number, which becomes 0
        // below.
        const double held = isMadeUp
                                ? rules.need("store_each_lv").needReal() * account->property.lv
                                : double(call.player(lord).countOf(kind) - kept) * rules.need("plundered").needReal();
        open[std::string(kind)] = std::max<int64_t>(int64_t(held) - lost, 0);
    }
    return open;
}

// Only reads: the mended value is not stored, so whoever changes the hit points must set `hitAt`
// as well.
int64_t wallOf(Call& call, const Realm::City& city) {
    return MapRules::mendedWall(mapSettings(call), city.hp, city.ruined, call.now - city.hitAt);
}
