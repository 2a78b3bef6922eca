// What a lord learns of others before he attacks them, and his declarations of war.

#include <algorithm>
#include <cmath>

#include "rules/Calendar.h"
#include "server/families/map/Cities.h"
#include "server/families/map/Fights.h"
#include "server/families/map/MapClock.h"
#include "server/people/People.h"

namespace {

// Handles what a lord does towards others short of fighting: spying on a city or an ore, declaring
// war, looking for an opponent and reading other lords' cards. A scout or a war is kept in the
// sender's own city, a scout by its target cell and a war by the other lord. scout opens an entry,
// and reportScout later marks it as reported and writes the letter from what then stands on that
// cell. declareWar stores just a starting time, from which warOf works out each stage.
// setOutAgainst relies on that record when an attack leaves.
MapRules::War warOf(const Call& call, const Realm::War& war) {
    return MapRules::War::declaredAt(mapSettings(call), war.start);
}

// Old wars are cleared away just when the next one is declared, so finding an entry isn't enough:
// it must still last now, and its time to prepare must be over.
void requireWar(Call& call, const RealmPlace& place) {
    require(!isShielded(cityRecordOf(call, place.lord), call.now), "That city is at peace.");
    const Realm::City& city = ownCity(call);
    const auto war = city.wars.find(place.lord);
    require(war != city.wars.end() && warOf(call, war->second).lastsAt(call.now), "Declare war on him first.");
    require(warOf(call, war->second).allowsAttackAt(call.now), "He still has time to prepare for your war.");
}

void scout(Call& call) {
    Realm::City& city = ownCity(call);
    const MapCell target = cellNamedBy(call, "target");
    const RealmPlace place = placeAt(call, target);
    // An ore that nobody holds is refused, as is a cell with a monster or with nothing.
    require(place.isCity() || (place.isOre() && holderOf(call, place)), "There is nobody to spy on.");
    require(!isOwnSide(call, call.account.uid, place), "They are on your side.");
    require(!place.isCity() || !isShielded(cityRecordOf(call, place.lord), call.now), "That city is at peace.");
    const MapSettings settings = mapSettings(call);
    const auto known = city.scouts.find(target.key());
    // One scout at a time for each cell. Once it has reported, a new one may go there and takes
    // over its entry.
    require(known == city.scouts.end() || known->second.reported, "Your scout is on his way there already.");
    // A reference into today's counts, so the increment is kept. With a max_scout_cnt of 3, the
    // first three scouts raise it from 0 to 3, and the fourth costs coins and leaves it at 3.
    int64_t& used = call.account.today[scoutsToday];
    if (used < settings.max_scout_cnt)
        ++used;
    else
        call.pay("coin", settings.buy_scout_coin);
    // Scouts still on their way stay, however old, since reportScout has yet to mark them. This
    // may invalidate `known`, so it mustn't be used from here on.
    std::erase_if(city.scouts, [&](const auto& one) {
        return one.second.reported && one.second.end + MapRules::scoutIsFresh < call.now;
    });
    city.scouts[target.key()] = {call.now, call.now + settings.scout_period};
    call.deed("map_scout");
    tellMap(call, {target});
}

void declareWar(Call& call) {
    Realm::City& city = ownCity(call);
    const std::string lord = call.text("target_uid");
    const std::optional<MapCell> at = cityOf(call, lord);
    require(at && lord != call.account.uid, "He has no city.");
    const RealmPlace place = placeAt(call, *at);
    require(!isOwnSide(call, call.account.uid, place), "They are on your side.");
    require(!isShielded(cityRecordOf(call, lord), call.now), "That city is at peace.");
    // Wars that are over must go first, or the next check would take one for a war still going on
    // and bar a new declaration.
    std::erase_if(city.wars, [&](const auto& one) { return !warOf(call, one.second).lastsAt(call.now); });
    require(!city.wars.contains(lord), "You are at war with him already.");
    city.wars[lord] = {call.now};
    endPeace(city, call.now);
    const std::string name = call.account.property.username;
    // The letter gives the hour at which the preparation ends, worked out from the entry just
    // stored.
    report(call, lord, "war_declared", {name, Calendar::write("%H:%M", warOf(call, city.wars[lord]).ready)});
    noteNews(call, "war", name, lordsName(call, lord));
    call.deed("map_war");
    tellMap(call, {place.cell});
}

// Somebody of about his own strength, whom he may attack: near first.
void findOpponent(Call& call) {
    const Realm::City& city = ownCity(call);
    const MapCell home = MapCell::at(city.at);
    const Land land(call);
    std::string found;
    // A lord without a resident gets this same distance, which doesn't beat it, so he is passed
    // over.
    int best = INT_MAX;
    // Random draws, which may name the same lord twice; that does no harm, as an equal distance
    // doesn't replace the first. At level 20, draws of levels 26, 18 and 22 give 6, 2 and 2, and
    // the lord of level 18 stays.
    for (int i = 0; i < 60; ++i) {
        const std::string lord = land.anyLordNear(home, call.world.random);
        const std::optional<MapCell> at = lord.empty() ? std::nullopt : cityOf(call, lord);
        if (!at || isOwnSide(call, call.account.uid, placeAt(call, *at))) continue;
        if (isShielded(cityRecordOf(call, lord), call.now)) continue;
        const Resident* resident = call.world.inhabitants.resident(call.account.areaId, lord, call.content());
        const int distance = resident ? std::abs(resident->lv - call.account.property.lv) : INT_MAX;
        if (distance >= best) continue;
        best = distance;
        found = at->key();
    }
    // Empty when none of the draws would do.
    call.reply("slg_random_opp", found);
}

void tellLords(Call& call) {
    constexpr size_t most = 50;
    std::vector<Json::Member> lords;
    std::vector<Json> asked = call.fields["all_users"].items();
    // The minimum keeps a shorter list from being padded with blank entries.
    asked.resize(std::min(asked.size(), most));
    for (const Json& entry : asked) {
        const Account* lord = People::find(call, entry.toText());
        // Unknown uids are left out, so the reply may hold fewer lords than were asked for.
        if (!lord) continue;
        lords.push_back({lord->uid,
                         {{"username", lord->property.username},
                          {"lv", lord->property.lv},
                          {"total_strength", People::strengthOf(call, *lord).ofBestTeam()},
                          {"avatar_info", toJson(lord->property.avatar_info)}}});
    }
    call.reply("all_users", Json::object(lords));
}

}  // namespace

// Targets for which endsPeace is false need neither a war nor an attack. For the others requireWar
// has to come first, so that a refusal comes before an attack is used and the peace ended.
void setOutAgainst(Call& call, const RealmPlace& place) {
    if (!endsPeace(call, place)) return;
    if (place.isCity()) requireWar(call, place);
    useAttack(call);
    endPeace(ownCity(call), call.now);
}

void reportScout(Call& call, const std::string& lord, const std::string& target) {
    // From here on scout accepts this cell again.
    realmOf(call).cities[lord].scouts[target].reported = true;
    const RealmPlace place = placeAt(call, MapCell::at(target));
    const std::string name = nameOfPlace(call, place);
    if (place.isCity()) {
        const Garrison garrison = garrisonOf(call, place.lord);
        const int64_t wall = MapRules::percentLeft(wallOf(call, cityRecordOf(call, place.lord)));
        // Whoever held the ore may have left while the scout was on his way; then the last branch
        // answers.
        report(call, lord, "scouted_city",
               {name, target, std::llround(garrison.own), std::llround(garrison.helpers), wall,
                written(call, openStoresOf(call, place.lord)),
                call.own("map").need("carried").needInt() * MapRules::deckSize});
    } else if (const auto holder = place.isOre() ? holderOf(call, place) : std::nullopt) {
        // A made-up lord who was never met has no troop on record, so his team is made up on the
        // spot.
        const Realm::Troop* troop = realmOf(call).troops.find(holder->troop);
        const Realm::Team team = troop ? troop->team : teamOfMadeUp(call, holder->uid);
        report(call, lord, "scouted_ore",
               {name, target, lordsName(call, holder->uid), std::llround(strengthOf(team)), leftOf(call, place)});
    } else {
        report(call, lord, "scouted_nobody", {name, target});
    }
}

void addScouts(Routes& routes) {
    routes.on(Req::SlgScoute, scout);
    routes.on(Req::SlgDeclareWar, declareWar);
    routes.on(Req::SlgFindPersion, findOpponent);
    routes.on(Req::SlgUserResumes, tellLords);
}
