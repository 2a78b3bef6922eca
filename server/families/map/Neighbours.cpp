// What others do to a player of their own accord: lords who plunder his city or an ore of his, and guild mates who come
// to his help or call a rally that he may join. All of it follows from the clock and the dice, and nothing of it from
// how often he looks.

#include <algorithm>
#include <cmath>

#include "rules/Calendar.h"
#include "server/families/guild/Guilds.h"
#include "server/families/map/Cities.h"
#include "server/families/map/Fights.h"
#include "server/families/map/MapClock.h"
#include "server/people/People.h"

namespace {

constexpr int tries = 60;

Json rules(const Call& call) {
    return call.own("map").need("neighbours");
}

// Roughly how strong a made-up lord's best team is, without asking for his heroes.
double guessedStrength(const Call& call, std::string_view uid) {
    const Resident* lord = call.world.inhabitants.resident(call.account.areaId, uid, call.content());
    const Json guess = rules(call).need("guess");
    return lord->lv * (guess[0].needReal() + guess[1].needReal() * lord->lv) *
           std::pow(lord->zeal, guess[2].needReal());
}

// A made-up lord of another side, whose best team is to the defenders' as `rules` says: no walkover for either.
std::string rivalOf(Call& call, const std::string& lord, MapCell target, double strength, Random& chance) {
    const Land land(call);
    const RealmPlace place = placeAt(call, target);
    const Json share = rules(call).need("strength");
    for (int i = 0; i < tries; ++i) {
        const std::string rival = land.anyLordNear(target, chance);
        if (rival.empty()) continue;
        const double theirs = guessedStrength(call, rival);
        if (theirs < strength * share[0].needReal() || theirs > strength * share[1].needReal()) continue;
        const MapCell city = *cityOf(call, rival);
        if (isOwnSide(call, rival, place) || isOwnSide(call, lord, placeAt(call, city))) continue;
        if (marchTime(call, rival, city, target) < rules(call).need("warning_seconds").needInt()) continue;
        if (heroesOut(realmOf(call), rival).empty()) return rival;
    }
    return "";
}

// Made-up guild mates with a city and their heroes at home, who play now.
std::vector<std::string> matesAwake(Call& call, const std::string& lord) {
    const Guild* guild = std::as_const(call.area()).state<GuildsOfArea>().of.find(guidOf(call, lord));
    std::vector<std::string> mates;
    if (!guild) return mates;
    for (const auto& [uid, member] : guild->members)
        if (People::isMadeUp(uid) && cityOf(call, uid) && People::nextOnline(call, uid, call.now) == call.now &&
            heroesOut(realmOf(call), uid).empty())
            mates.push_back(uid);
    return mates;
}

void sendHelp(Call& call, const std::string& lord, Random& chance) {
    const std::vector<std::string> mates = matesAwake(call, lord);
    const std::string city = cityOf(call, lord)->key();
    const auto isHelp = [&](const auto& one) { return one.second.helps && one.second.target == city; };
    if (mates.empty() || std::ranges::count_if(realmOf(call).troops, isHelp) >= MapRules::mostTogether) return;
    const std::string mate = chance.pick(mates);
    sendTroop(call, {.lord = mate, .target = city, .helps = true, .team = teamOfMadeUp(call, mate)});
    report(call, lord, "helper", {lordsName(call, mate), call.now});
}

// While a strong one is on his way, a mate may come as well.
void raidCity(Call& call, const std::string& lord, Random& chance) {
    const Realm::City city = cityRecordOf(call, lord);
    if (isShielded(city, call.now)) return;
    const double strength = garrisonOf(call, lord).own;
    const std::string rival = rivalOf(call, lord, MapCell::at(city.at), strength, chance);
    if (rival.empty()) return;
    sendTroop(call, {.lord = rival, .target = city.at, .team = teamOfMadeUp(call, rival)});
    if (chance.chance(rules(call).need("help").needReal())) sendHelp(call, lord, chance);
}

void raidOre(Call& call, const std::string& lord, Random& chance) {
    for (const auto& [id, troop] : realmOf(call).troops) {
        if (troop.lord != lord || troop.helps || troop.phase() != Realm::staying) continue;
        const std::string rival = rivalOf(call, lord, MapCell::at(troop.target), strengthOf(troop.team), chance);
        if (rival.empty()) return;
        return sendTroop(call, {.lord = rival, .target = troop.target, .team = teamOfMadeUp(call, rival)});
    }
}

// On a monster near the mate's city that he can't slay alone, but with one or two more.
void callRally(Call& call, const std::string& lord, Random& chance) {
    const std::vector<std::string> mates = matesAwake(call, lord);
    if (mates.empty()) return;
    const std::string mate = chance.pick(mates);
    Realm::Team team = teamOfMadeUp(call, mate);
    const MapCell home = *cityOf(call, mate);
    constexpr int reach = 24;
    for (int i = 0; i < tries * 3; ++i) {
        const MapCell cell{home.x + int(chance.between(-reach, reach)), home.y + int(chance.between(-reach, reach))};
        const RealmPlace place = placeAt(call, cell);
        if (!place.isMonster()) continue;
        const double power = call.table("slgmonconfig")[std::to_string(place.lv)]["fight_power"].toReal();
        if (power < strengthOf(team) * 0.6 || power > strengthOf(team) * 2) continue;
        const auto isHunted = [&](const auto& one) { return one.second.target == cell.key(); };
        if (std::ranges::count_if(realmOf(call).rallies, isHunted) > 0) continue;
        return startRally(call, mate, place, std::move(team));
    }
}

int64_t pause(const Call& call, Random& chance) {
    const Json minutes = rules(call).need("pause_minutes");
    return chance.between(minutes[0].needInt(), minutes[1].needInt()) * Calendar::minute;
}

Random diceOf(Call& call, const std::string& lord) {
    return Land(call).dice({int(Json(lord).toInt()), int(realmOf(call).cities[lord].events)}, 2000);
}

}  // namespace

void planEvents(Call& call, const std::string& lord) {
    Random chance = diceOf(call, lord);
    realmOf(call).cities[lord].nextEvent = call.now + pause(call, chance);
}

void letOthersAct(Call& call, const std::string& lord) {
    Random chance = diceOf(call, lord);
    Realm::City& city = realmOf(call).cities[lord];
    ++city.events;
    city.nextEvent = call.now + pause(call, chance);
    double drawn = chance.real();
    using Deed = void (*)(Call&, const std::string&, Random&);
    for (const auto& [name, deed] : {std::pair<const char*, Deed>{"raid_city", raidCity},
                                     {"raid_ore", raidOre},
                                     {"help_city", sendHelp},
                                     {"call_rally", callRally}})
        if ((drawn -= rules(call).need(name).needReal()) < 0) return deed(call, lord, chance);
}
