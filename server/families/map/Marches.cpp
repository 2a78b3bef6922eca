// Troops that a player sends out alone: onto ores, against cities, and to reinforce those of guild mates.

#include <algorithm>

#include "rules/Calendar.h"
#include "server/families/guild/GuildTechnology.h"
#include "server/families/map/Cities.h"
#include "server/families/map/Fights.h"
#include "server/families/map/MapClock.h"
#include "server/people/People.h"

namespace {

// An unknown id and somebody else's troop get the same answer, since a troop's id is gone once it
// is home. Only after that check is the entry fetched for changing.
Realm::Troop& ownTroop(Call& call, std::string_view field) {
    Realm& realm = realmOf(call);
    const std::string id = call.text(field);
    const Realm::Troop* troop = realm.troops.find(id);
    require(troop && troop->lord == call.account.uid, "That troop is home again.", ReturnCode::toastAndMerge);
    return realm.troops[id];
}

// The yield of an hour by the ore's level: occupy divides by it to get the length of the stay, and
// leaveOre turns the stay into loot with it.
int64_t outputOf(Call& call, const RealmPlace& ore) {
    return call.table("mineconfig")[std::to_string(ore.lv)]["gather_speed"].toInt();
}

// ---- Setting out

void attack(Call& call) {
    ownCity(call);
    const MapCell target = cellNamedBy(call, "target");
    const RealmPlace place = placeAt(call, target);
    require(place.isCity() || place.isOre(), "There is nothing to attack.");
    require(!isOwnSide(call, call.account.uid, place), "They are on your side.");
    if (place.isOre()) {
        // Only one troop of a player may be on its way to the same ore. Those already returning
        // from it don't count, and cities have no such limit.
        for (const auto& [id, troop] : realmOf(call).troops)
            require(troop.lord != call.account.uid || troop.target != target.key() || troop.phase() != Realm::marching,
                    "Your heroes are on their way there already.");
        // What was free when the player looked may have been taken since.
        require(!call.fields["free_ore"].toBool() || !holderOf(call, place), "Somebody has taken that ore before us.");
    }
    Realm::Team team = teamNamedBy(call, "deck");
    takeMarchSlot(call);
    // A free ore is guarded only here: on arrival arriveAtOre occupies it without a fight. Equal
    // strength isn't enough, so 5000 against guards of 5000 is refused. For a held ore the fight
    // on arrival decides.
    if (place.isOre() && !holderOf(call, place)) {
        const int64_t guards = call.table("mineconfig")[std::to_string(place.lv)]["fight_power"].toInt();
        require(strengthOf(team) > double(guards), "These heroes are too weak for that ore.");
    }
    // Stands after the checks above because it may use up one of the day's attacks and the
    // player's peace.
    setOutAgainst(call, place);
    sendTroop(call, {.lord = call.account.uid, .target = target.key(), .team = std::move(team)});
    tellMap(call, {target});
}

void withdraw(Call& call) {
    Realm::Troop& troop = ownTroop(call, "troop_id");
    require(!troop.helps && troop.phase() == Realm::staying, "That troop isn't stationed anywhere.");
    turnBack(call, call.text("troop_id"));
    tellMap(call, {MapCell::at(troop.target)});
}

void hurry(Call& call) {
    Realm::Troop& troop = ownTroop(call, "troop_id");
    require(!troop.helps, "That troop is a reinforcement.");
    // Works on the way out and on the way home. A stationed troop has its arrival behind it and is
    // refused in there.
    halveTime(call, troop.start, troop.end, troop.back);
    tellMap(call);
}

// ---- Ores

// What its troop has gathered there by now, for the march home.
void leaveOre(Call& call, Realm::Troop& troop, const std::string& id) {
    const RealmPlace ore = placeAt(call, MapCell::at(troop.target));
    Realm& realm = realmOf(call);
    const Realm::Spot* spot = realm.spots.find(troop.target);
    // Only the troop that the spot names may gather from it and free it.
    if (!ore.isOre() || !spot || spot->troop != id) return;
    // Both are taken before the spot is overwritten below. The stay runs from the arrival and ends
    // at `until` at the latest: arrived at 1000 with `until` 4600, a troop that leaves at 5000 has
    // gathered for 3600.
    const int64_t left = leftOf(call, ore), stayed = std::min(call.now, troop.until) - troop.end;
    const double loot = technologyOf(call, troop.lord, "loot");
    troop.loot[ore.kind] += MapRules::gathered(outputOf(call, ore), loot, stayed);
    const int64_t rest = call.own("map").need("rest_hours").needInt() * Calendar::hour;
    realm.spots[troop.target] = {.left = left, .since = call.now, .freeUntil = call.now + rest};
}

void occupy(Call& call, Realm::Troop& troop, const std::string& id, const RealmPlace& ore) {
    // At least 1, as it is a divisor. With 900 left and 600 an hour the stay is an hour and a
    // half, unless stay_hours is shorter. The clamp's lower end puts `until` after now even for an
    // empty ore.
    const int64_t left = leftOf(call, ore), speed = std::max<int64_t>(outputOf(call, ore), 1);
    const int64_t longest = call.own("map").need("stay_hours").needInt() * Calendar::hour;
    troop.until = call.now + std::clamp<int64_t>(left * Calendar::hour / speed, 1, longest);
    realmOf(call).spots[troop.target] = {.left = left, .since = call.now, .troop = id};
}

void arriveAtOre(Call& call, const std::string& id, const RealmPlace& ore) {
    Realm& realm = realmOf(call);
    Realm::Troop& troop = realm.troops[id];
    // Asked anew on arrival, since the ore may have changed hands during the march. If it now
    // belongs to the troop's own side, there is no fight and the troop goes home.
    const auto holder = holderOf(call, ore);
    const std::string place = nameOfPlace(call, ore);
    if (holder && isOwnSide(call, troop.lord, ore)) {
        report(call, troop.lord, "ore_of_mate",
               {place, holder->uid == troop.lord ? "Another troop of ours" : lordsName(call, holder->uid), id});
        return turnBack(call, id);
    }
    if (holder) {
        const std::string attacker = lordsName(call, troop.lord), owner = lordsName(call, holder->uid);
        // A copy, which the fight changes. The attacker's team is handed over by pointer and
        // changes in the realm itself; the defenders' has to be written back below if it belongs
        // to a troop.
        Realm::Team defenders =
            holder->troop.empty() ? teamOfMadeUp(call, holder->uid) : realm.troops[holder->troop].team;
        const Fight fight = meet({id, troop.lord, {{troop.lord, &troop.team}}}, defenders);
        report(call, troop.lord, fight.won ? "ore_taken" : "ore_failed",
               {place, owner, written(call, fight.attackers, fight.defenders), id});
        noteNews(call, fight.won ? "ore_won" : "ore_lost", attacker, owner);
        if (!holder->troop.empty()) {
            realm.troops[holder->troop].team = defenders;
            report(call, holder->uid, fight.won ? "ore_robbed" : "ore_held",
                   {place, attacker, written(call, fight.defenders, fight.attackers), id});
            // Must come before occupy: leaveOre credits the beaten troop with its loot only while
            // the spot still names it.
            if (fight.won) turnBack(call, holder->troop);
        }
        if (!fight.won) return turnBack(call, id);
    }
    occupy(call, realm.troops[id], id, ore);
}

}  // namespace

void sendTroop(Call& call, Realm::Troop troop) {
    Realm& realm = realmOf(call);
    // Used without a check: whoever calls this makes sure that the lord has a city.
    const std::optional<MapCell> home = cityOf(call, troop.lord);
    troop.from = home->key();
    // A start in the future is kept, an unset or past one becomes now. The march takes at least 1,
    // so its end lies after its start.
    troop.start = std::max(troop.start, call.now);
    troop.end = troop.start + std::max<int64_t>(marchTime(call, troop.lord, *home, MapCell::at(troop.target)), 1);
    noteChange(call, troop.target);
    realm.troops[realm.newId()] = std::move(troop);
}

void arriveWith(Call& call, const std::string& id) {
    Realm& realm = realmOf(call);
    // The storm works on this copy's team and loot, so the copy is written back before turnBack,
    // which changes the realm's entry. The branches for help and ores use that entry directly.
    Realm::Troop troop = realm.troops[id];
    const RealmPlace place = placeAt(call, MapCell::at(troop.target));
    noteChange(call, troop.target);
    if (troop.helps) {
        // Checked again on arrival: the city may have moved or its lord left the guild.
        if (!place.isCity() || !areMates(call, place.lord, troop.lord)) return turnBack(call, id);
        realm.troops[id].until = troop.end + mapSettings(call).defend_muster_wait_time;
    } else if (place.isOre()) {
        arriveAtOre(call, id, place);
    } else {
        storm(call, {id, troop.lord, {{troop.lord, &troop.team, &troop.loot}}}, place);
        realm.troops[id] = troop;
        turnBack(call, id);
    }
}

void turnBack(Call& call, const std::string& id) {
    Realm::Troop& troop = realmOf(call).troops[id];
    if (troop.phase() == Realm::staying && !troop.helps) leaveOre(call, troop, id);
    const MapCell home = MapCell::at(troop.from), there = MapCell::at(troop.target);
    // One that was called back on its way has only that far to go.
    const int64_t way = std::min(marchTime(call, troop.lord, there, home), call.now - troop.start);
    // With a full way of 600, a troop called back 200 after its start needs 200, and one that has
    // long been there needs 600.
    troop.back = call.now + std::max<int64_t>(way, 1);
    noteChange(call, troop.target);
}

void arriveHome(Call& call, const std::string& id) {
    Realm& realm = realmOf(call);
    const Realm::Troop troop = realm.troops[id];
    comeHome(call, troop.lord, troop.team);
    // Made-up lords get their heroes back but no loot. Coming home with nothing doesn't count as a
    // deed.
    if (People::isReal(call, troop.lord) && !troop.loot.empty()) {
        call.player(troop.lord).give(toJson(troop.loot), call.content());
        call.player(troop.lord).deed("map_gather");
    }
    noteChange(call, troop.from);
    noteChange(call, troop.target);
    realm.troops.erase(id);
}

// What is left of the present way is halved; its end moves, and with it its beginning, so that nobody jumps ahead.
void halveTime(Call& call, int64_t& start, int64_t& end, int64_t& back) {
    // The way home has its own stamp, which is 0 until the troop turns back.
    int64_t& arrival = back > 0 ? back : end;
    const int64_t left = arrival - call.now;
    require(left > 0, "That troop has arrived.", ReturnCode::toastAndMerge);
    call.pay("coin", mapSettings(call).half_troop_time_cost);
    // Started at 1000, due at 1600 and halved at 1200, the march runs from 1100 to 1400: a third
    // of it is done before and after. turnBack reckons with this start as well. The rest is
    // rounded up, so the arrival stays ahead of now.
    if (back == 0) start = call.now - (call.now - start) / 2;
    arrival = call.now + (left + 1) / 2;
}

std::string written(const Call& call, const Amounts& stuff) {
    std::string text;
    for (const auto& [kind, amount] : stuff) {
        if (!text.empty()) text += ", ";
        text += std::to_string(amount) + ' ' + call.own("map").need("names")[kind].orElse(kind).toText();
    }
    return text.empty() ? "nothing" : text;
}

void addMarches(Routes& routes) {
    routes.on(Req::SlgAttack, attack);
    routes.on(Req::SlgWithdraw, withdraw);
    routes.on(Req::SlgHalfTroopTime, hurry);
}
