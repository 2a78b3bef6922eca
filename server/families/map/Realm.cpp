/*
 * Answers what the map is like now by joining two sources: what the land yields by itself from its
 * seed, and the realm's records of what lords have changed. Lookups ask the records first and fall
 * back on the land. A spot keeps an amount and the time it was measured, and the present amount is
 * worked out on reading, so nothing has to be updated as time passes. Heroes on the road carry
 * their health in the teams of troops and rallies, and comeHome turns it into wounds of their
 * city.
 */
#include "server/families/map/Realm.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Format.h"
#include "rules/Calendar.h"
#include "server/families/guild/GuildTechnology.h"
#include "server/people/Fighters.h"
#include "server/people/People.h"

namespace {

constexpr uint64_t whoHolds = 1000;  // an ore, in each span of hours
constexpr size_t newsKept = 20, changesKept = 60;

int64_t hoursOf(const Call& call, std::string_view rule) {
    return call.own("map").need(rule).needInt() * Calendar::hour;
}

// What a full ore holds: a level's hourly speed times ore_hours. A speed of 100 with 10 hours
// gives 1000. leftOf divides by the same hours to get the speed back, so both must use the same
// rule.
int64_t capacityOf(const Call& call, const RealmPlace& ore) {
    return call.table("mineconfig")[std::to_string(ore.lv)]["gather_speed"].toInt() *
           call.own("map").need("ore_hours").needInt();
}

// Lords come and go as the hours and the seed say, though nobody marches.
std::optional<OreHolder> holderByItself(const Call& call, const RealmPlace& ore) {
    // Time is cut into spans of held_hours, and each span has at most one such holder per ore. The
    // dice depend on the cell and the span's number, so every call within a span draws the same
    // values, provided the order of the draws is kept.
    const int64_t span = hoursOf(call, "held_hours"), number = call.now / span;
    const Land land(call);
    Random chance = land.dice(ore.cell, whoHolds + uint64_t(number));
    if (!chance.chance(call.own("map").need("held").needReal())) return std::nullopt;
    // The stay starts in the first half of the span and lasts a quarter to half of it, so it ends
    // within the span. With spans of 8 hours, it starts at hour 0 to 4 and lasts 2 to 4 hours,
    // until hour 8 at the latest.
    const int64_t since = number * span + chance.between(0, span / 2),
                  until = since + chance.between(span / 4, span / 2);
    if (call.now < since || call.now >= until) return std::nullopt;
    const std::string lord = land.anyLordNear(ore.cell, chance);
    if (lord.empty()) return std::nullopt;
    return OreHolder{lord, since, until};
}

}  // namespace

Realm& realmOf(Call& call) {
    return call.area().state<Realm>();
}

MapSettings mapSettings(const Call& call) {
    return MapSettings::of(call.table("slgcommonconfig"));
}

// ---- Places

RealmPlace placeAt(Call& call, MapCell cell) {
    const Land land(call);
    const int kingdom = land.kingdomOf(cell);
    const Realm& realm = realmOf(call);
    // A recorded city hides whatever the land has there by nature, so it is asked for first.
    if (const std::string* lord = realm.sites.find(cell.key())) return {cell, "city", 0, *lord, kingdom};
    Land::Cell natural = land.at(cell);
    // Only monsters are looked up among the spots here. An ore stays an ore when it is empty or
    // held; who is on it is for holderOf to tell.
    const Realm::Spot* spot = natural.kind == "mon" ? realm.spots.find(cell.key()) : nullptr;
    if (spot && spot->freeUntil > call.now) return {cell, "", 0, "", kingdom};
    return {cell, std::move(natural.kind), natural.lv, std::move(natural.lord), kingdom};
}

MapCell cellNamedBy(const Call& call, std::string_view field) {
    const MapCell cell = MapCell::at(call.text(field));
    require(cell.isOnMap(), "That place isn't on the map.");
    return cell;
}

// Gives a recorded city first, then the one the land assigns to this uid. The result is empty for
// a lord with neither, so callers must test it unless they know he has a city.
std::optional<MapCell> cityOf(Call& call, std::string_view uid) {
    const Realm::City* city = realmOf(call).cities.find(uid);
    if (city) return MapCell::at(city->at);
    return Land(call).cityOf(uid);
}

// Unlike cityOf, this accepts only a recorded city, as the caller gets a reference through which
// he can change it.
Realm::City& ownCity(Call& call) {
    Realm& realm = realmOf(call);
    require(realm.cities.contains(call.account.uid), "Choose your kingdom first.");
    return realm.cities[call.account.uid];
}

// Returns a copy, so changes to it aren't kept. For a lord without a record one is made up from
// the land and his level; without any city it is empty.
Realm::City cityRecordOf(Call& call, std::string_view uid) {
    if (const Realm::City* city = realmOf(call).cities.find(uid)) return *city;
    const std::optional<MapCell> at = Land(call).cityOf(uid);
    if (!at) return {};
    const Resident* lord = call.world.inhabitants.resident(call.account.areaId, uid, call.content());
    Realm::City city;
    city.at = at->key();
    city.kingdom = Land(call).kingdomOf(*at);
    // The wall grows by one for every 3 levels above 40, within the table: level 52 gives (52 -
    // 40) / 3 + 1 = 5, and level 30 would give -2 and is raised to 1.
    city.wall = std::clamp((lord->lv - 40) / 3 + 1, 1, int(call.table("wallconfig").size()));
    return city;
}

std::optional<OreHolder> holderOf(Call& call, const RealmPlace& ore) {
    const Realm& realm = realmOf(call);
    const Realm::Spot* spot = realm.spots.find(ore.cell.key());
    // A real troop goes before all else, and holds the ore from its arrival until its stay is
    // over. If the spot names a troop that no longer exists, the search goes on as if there were
    // none.
    if (spot && !spot->troop.empty())
        if (const Realm::Troop* troop = realm.troops.find(spot->troop))
            return OreHolder{troop->lord, troop->end, troop->until, spot->troop};
    // While freeUntil lies ahead, the lord whom the dice would put here is kept away.
    if (spot && spot->freeUntil > call.now) return std::nullopt;
    return holderByItself(call, ore);
}

int64_t leftOf(Call& call, const RealmPlace& ore) {
    const int64_t most = capacityOf(call, ore);
    const Realm& realm = realmOf(call);
    const Realm::Spot* spot = realm.spots.find(ore.cell.key());
    if (!spot) return most;
    const int64_t passed = call.now - spot->since;
    // An ore without a troop grows back evenly, from nothing to full in regrow_hours. With 1000 at
    // most, 200 left and half that time passed, it has 200 + 500 = 700.
    if (spot->troop.empty()) return std::min(most, spot->left + most * passed / hoursOf(call, "regrow_hours"));
    const int64_t speed = most / call.own("map").need("ore_hours").needInt();
    // With a troop on it, spot->left is what there was at spot->since, and what has been gathered
    // since is taken off, down to 0 at the lowest.
    return std::max<int64_t>(spot->left - MapRules::gathered(speed, 0, passed), 0);
}

int64_t healthOf(Call& call, const RealmPlace& monster) {
    const Realm::Spot* spot = realmOf(call).spots.find(monster.cell.key());
    if (spot && spot->freeUntil > call.now) return 0;
    // A monster doesn't heal bit by bit like an ore: it keeps its wounds for regrow_hours and is
    // then whole at once. Without a record it is whole.
    return spot && call.now < spot->since + hoursOf(call, "regrow_hours") ? spot->left : MapRules::wholeHero;
}

// A lord without a city gets kingdom 0, and one without a guild an empty guild.
MapSide sideOf(Call& call, std::string_view uid) {
    const std::optional<MapCell> city = cityOf(call, uid);
    return {city ? Land(call).kingdomOf(*city) : 0, guidOf(call, uid)};
}

bool isOwnSide(Call& call, std::string_view uid, const RealmPlace& place) {
    std::string lord = place.lord;
    // The land names no lasting owner for an ore, so its present holder decides whose side it is
    // on.
    if (place.isOre())
        if (const auto holder = holderOf(call, place)) lord = holder->uid;
    if (lord == uid) return true;
    return MapRules::isOwnSide(sideOf(call, uid), place.kind, {place.kingdom, lord.empty() ? "" : guidOf(call, lord)});
}

bool areMates(Call& call, std::string_view uid, std::string_view other) {
    // Two lords without a guild both have an empty one, so the test for empty keeps them from
    // passing as mates.
    const std::string guild = guidOf(call, uid);
    return !guild.empty() && guild == guidOf(call, other);
}

int64_t marchTime(Call& call, std::string_view uid, MapCell from, MapCell to) {
    // uid is the lord whose technology sets the pace. For a rally that is the leader, whatever his
    // mates have learned.
    return MapRules::marchTime(mapSettings(call), from, to, technologyOf(call, uid, "hurry_troop"));
}

// ---- Teams

double strengthOf(const Realm::Hero& hero) {
    // Power counts in proportion to health: 1000 at half health is worth 500, and a hero with no
    // health nothing.
    return double(hero.power) * double(hero.hp) / double(MapRules::wholeHero);
}

double strengthOf(const Realm::Team& team) {
    double sum = 0;
    for (const auto& [cid, hero] : team) sum += strengthOf(hero);
    return sum;
}

// Takes up to deckSize heroes from position first on, so further teams can be formed by raising
// first. With 12 heroes, a deck of 5 and first at 10, the team has 2; with first at 12 or more it
// is empty. An unknown lord has an empty team too.
Realm::Team teamOfMadeUp(Call& call, std::string_view uid, size_t first) {
    Realm::Team team;
    const Account* lord = People::find(call, uid);
    if (!lord) return team;
    const std::map<std::string, int64_t> health = healthOfHeroes(call, uid);
    const Strength strength = People::strengthOf(call, *lord);
    for (size_t i = first; i < std::min(strength.heroes.size(), first + MapRules::deckSize); ++i)
        team[strength.heroes[i].cid] = {strength.heroes[i].power, health.at(strength.heroes[i].cid)};
    return team;
}

std::vector<std::string> deckOf(const Json& list) {
    require(list.size() <= size_t(MapRules::deckSize), "Five heroes stand together at most.");
    std::vector<std::string> heroes;
    for (const Json& entry : list.items()) heroes.push_back(entry.toText());
    return heroes;
}

// Turns the deck sent by the client into a team with each hero's present power and health. It
// marks nothing: the heroes count as out only once the caller stores the team in a troop or rally.
Realm::Team teamNamedBy(Call& call, std::string_view field) {
    const std::vector<std::string> deck = deckOf(call.fields[field]);
    const std::map<std::string, int64_t> health = healthOfHeroes(call, call.account.uid);
    const std::set<std::string> out = heroesOut(realmOf(call), call.account.uid);
    Fighters fighters(call.account, call.content());
    Realm::Team team;
    for (const std::string& cid : deck) {
        // Empty places in the deck are allowed. A hero named twice lands on the same key and so
        // counts once.
        if (cid.empty()) continue;
        const auto hero = health.find(cid);
        require(hero != health.end(), "You don't have that hero.");
        require(!out.contains(cid), "One of these heroes is already on the road.");
        team[cid] = {fighters.powerOf(cid), hero->second};
    }
    require(!team.empty(), "Choose at least one hero.");
    // A hero without health may march along with others, but a team with no strength at all is
    // refused.
    require(strengthOf(team) > 0, "None of these heroes can stand. Heal them first.");
    return team;
}

// Worked out from troops and rallies each time, so there is no separate list to keep in step.
// Teams on their way home count as well, as do members of a rally who haven't arrived yet.
std::set<std::string> heroesOut(const Realm& realm, std::string_view uid) {
    std::set<std::string> out;
    const auto add = [&](const Realm::Team& team) {
        for (const auto& [cid, hero] : team) out.insert(cid);
    };
    for (const auto& [id, troop] : realm.troops)
        if (troop.lord == uid) add(troop.team);
    for (const auto& [id, rally] : realm.rallies)
        if (const auto member = rally.members.find(uid); member != rally.members.end()) add(member->second.team);
    return out;
}

// Builds health in layers, each overruling the one before: whole for each hero the lord has, then
// the wounds of his city with the rest since, then the health carried on the road. Heroes he
// doesn't have are passed over.
std::map<std::string, int64_t> healthOfHeroes(Call& call, std::string_view uid) {
    std::map<std::string, int64_t> health;
    if (const Account* lord = People::find(call, uid))
        for (const auto& [cid, hero] : lord->state<Army>().heroes) health[cid] = MapRules::wholeHero;
    const Realm& realm = realmOf(call);
    if (const Realm::City* city = realm.cities.find(uid))
        for (const auto& [cid, wound] : city->wounds)
            if (health.contains(cid)) health[cid] = MapRules::restedHero(wound.hp, call.now - wound.since);
    const auto take = [&](const Realm::Team& team) {
        for (const auto& [cid, hero] : team)
            if (health.contains(cid)) health[cid] = hero.hp;
    };
    // The road comes last because a city's old wound stays on record while the hero is away, and
    // would otherwise hide what has happened to him since.
    for (const auto& [id, troop] : realm.troops)
        if (troop.lord == uid) take(troop.team);
    for (const auto& [id, rally] : realm.rallies)
        if (const auto member = rally.members.find(uid); member != rally.members.end()) take(member->second.team);
    return health;
}

void comeHome(Call& call, std::string_view uid, const Realm::Team& team) {
    Realm& realm = realmOf(call);
    // Without a recorded city there is nowhere to keep wounds, so such a lord's heroes are whole
    // again once home.
    if (!realm.cities.contains(uid)) return;
    auto& wounds = realm.cities[uid].wounds;
    // Rest starts at the homecoming. A hero who returns whole has his older wound removed, or it
    // would count again as soon as his team is gone from the road.
    for (const auto& [cid, hero] : team)
        if (hero.hp < MapRules::wholeHero)
            wounds[cid] = {hero.hp, call.now};
        else
            wounds.erase(cid);
}

void scale(Realm::Team& team, double left) {
    // left is the share that remains, not the loss: 0.5 turns 3333 into 1667, rounded to the
    // nearest.
    for (auto& [cid, hero] : team) hero.hp = std::llround(double(hero.hp) * left);
}

// ---- News

void noteChange(Call& call, const std::string& cell) {
    auto& changed = realmOf(call).changed;
    // Each cell has one entry, moved to the end when it changes again, so the list stays in order
    // of time. Clearing the old entry first also keeps a repeated change from pushing out another
    // cell.
    std::erase_if(changed, [&](const Realm::Change& one) { return one.cell == cell; });
    if (changed.size() >= changesKept) changed.erase(changed.begin());
    changed.push_back({cell, call.now});
}

void noteNews(Call& call, const std::string& type, const std::string& attacker, const std::string& defender) {
    auto& news = realmOf(call).news;
    // The oldest item makes room for the new one. Unlike changes, equal news is kept side by side.
    if (news.size() >= newsKept) news.erase(news.begin());
    news.push_back({call.now, type, attacker, defender});
}

std::string lordsName(Call& call, std::string_view uid) {
    // Made-up lords, and uids without an account, are named by the resident of the area. If there
    // is none either, the name is empty.
    const Account* lord = People::isMadeUp(uid) ? nullptr : People::find(call, uid);
    if (lord) return lord->property.username;
    const Resident* resident = call.world.inhabitants.resident(call.account.areaId, uid, call.content());
    return resident ? resident->name : "";
}

std::string nameOfPlace(Call& call, const RealmPlace& place) {
    if (place.isCity()) return lordsName(call, place.lord);
    const std::string level = std::to_string(place.lv);
    if (place.isMonster()) return call.table("slgmonconfig")[level]["name"].toText() + " Lv." + level;
    // This also covers the lair of a slain monster, for which placeAt gives an empty kind.
    if (!place.isOre()) return "Empty land";
    return call.own("map").need("names").need(place.kind).needText() + " Lv." + level;
}

void report(Call& call, std::string_view uid, std::string_view letter, const std::vector<Json>& values,
            const Json& award) {
    // Callers may report to every member of a fight without sorting them, as made-up lords are
    // dropped here.
    if (People::isMadeUp(uid)) return;
    const Json form = call.own("map").need("letters").need(letter);
    // The cause joins the letter's name and all its values, so letters about different rallies
    // differ in it when their id is among the values.
    std::string cause = "map " + std::string(letter);
    for (const Json& value : values) cause += ' ' + value.toText();
    call.mail(uid, {.cause = cause,
                    .title = form.need("title").needText(),
                    .from = form.need("from").needText(),
                    .text = formatValues(form.need("text").needText(), values),
                    .award = award});
}
