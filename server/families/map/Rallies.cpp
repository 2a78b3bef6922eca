// What guild mates do together: rallies against monsters and cities, and reinforcements of each other's cities.

#include <algorithm>
#include <cmath>

#include "rules/Calendar.h"
#include "server/families/guild/GuildTechnology.h"
#include "server/families/map/Cities.h"
#include "server/families/map/Fights.h"
#include "server/families/map/MapClock.h"
#include "server/people/People.h"

namespace {

constexpr int worthTelling = 9;  // the lowest level of a monster of which the realm hears

// Mates called by callMates are entered with a joined time still ahead, so rally.members.size()
// counts places given out, while this counts those who have arrived by now. With 5 entries of whom
// 2 come later, it returns 3.
int64_t membersNow(const Call& call, const Realm::Rally& rally) {
    return std::ranges::count_if(rally.members, [&](const auto& one) { return one.second.joined <= call.now; });
}

// Refuses one that has marched off, and other guilds'. But who takes part may have left his guild since.
Realm::Rally& gatheringRally(Call& call) {
    // The id comes from the client and may name a rally that is gone. It is looked up with find
    // first because operator[] is also how startRally creates rallies, so an unknown id has to be
    // refused before the last line.
    Realm& realm = realmOf(call);
    const std::string id = call.text("muster_id");
    const Realm::Rally* rally = realm.rallies.find(id);
    require(rally && rally->phase() == Realm::gathering, "That rally has marched off.", ReturnCode::toastAndMerge);
    require(rally->members.contains(call.account.uid) || areMates(call, call.account.uid, rally->leader),
            "That is another guild's rally.");
    return realm.rallies[id];
}

// A rally on its way home no longer blocks its target, so another can be started as soon as the
// fight is over.
bool isRalliedAgainst(Call& call, const std::string& target) {
    for (const auto& [id, rally] : realmOf(call).rallies)
        if (rally.target == target && rally.phase() != Realm::returning) return true;
    return false;
}

// Mates who play while it gathers come along, if they are strong enough to be of use.
void callMates(Call& call, Realm::Rally& rally, double wanted) {
    // The guild is the leader's, not the caller's. A leader without a guild marches with his own
    // team alone.
    const std::string guid = guidOf(call, rally.leader);
    const Guild* guild = std::as_const(call.area()).state<GuildsOfArea>().of.find(guid);
    if (!guild) return;
    const double willing = call.own("map").need("rally_mates").needReal();
    const MapCell home = MapCell::at(rally.from);
    double strength = 0;
    // Strength starts from those already entered, so the leader's own team counts towards what is
    // wanted.
    for (const auto& [uid, member] : rally.members) strength += strengthOf(member.team);
    for (const auto& [uid, member] : guild->members) {
        // Both limits are tested before each mate. The mate who lifts strength above wanted is
        // still taken, and the next one ends the loop.
        if (strength > wanted || std::ssize(rally.members) >= MapRules::mostTogether) return;
        if (!People::isMadeUp(uid) || uid == rally.leader || !cityOf(call, uid)) continue;
        // The dice hang on the home cell, the rally's start and the mate's uid, so each mate has a
        // roll of his own, whatever his place in the guild's list.
        Random chance = Land(call).dice(home, uint64_t(rally.start) ^ std::hash<std::string>()(uid));
        // A hero can be in one team only, so a mate with any hero in a troop or another rally
        // stays at home.
        if (!chance.chance(willing) || !heroesOut(realmOf(call), uid).empty()) continue;
        // He is due at the earliest 20 to 600 after the start, moved to when he is next online. If
        // that isn't before gathersUntil he would miss the march, and is left out.
        const int64_t comes = People::nextOnline(call, uid, rally.start + chance.between(20, 600));
        if (comes >= rally.gathersUntil) continue;
        // The joined time may lie ahead. Until then membersNow doesn't count him, join may give
        // his place to somebody else, and marchOff leaves him behind.
        rally.members[uid] = {comes, teamOfMadeUp(call, uid)};
        strength += strengthOf(rally.members[uid].team);
    }
}

// The strength callMates tries to gather, with a margin above what stands at the target: 1.3 times
// a city's garrison and helpers, 1.2 times a monster's power. A monster's power shrinks with its
// health: 1000 at half health wants 1000 * 0.5 * 1.2 = 600.
double wantedFor(Call& call, const RealmPlace& target) {
    if (target.isCity()) return (garrisonOf(call, target.lord).own + garrisonOf(call, target.lord).helpers) * 1.3;
    const double power = call.table("slgmonconfig")[std::to_string(target.lv)]["fight_power"].toReal();
    return power * double(healthOf(call, target)) / double(MapRules::wholeHero) * 1.2;
}

// No made-up leader throws away his own heroes and those of his mates.
bool isWorthTrying(Call& call, const Realm::Rally& rally) {
    // The target is looked at again because it may have changed while the rally gathered. A
    // monster slain in the meantime leaves a place with an empty kind, which isn't worth the
    // march.
    const RealmPlace target = placeAt(call, MapCell::at(rally.target));
    double strength = 0;
    for (const auto& [uid, member] : rally.members) strength += strengthOf(member.team);
    // Dividing by 1.2 takes the margin off again. For a monster the team must beat its present
    // strength; for a city with a garrison of 1200, wantedFor gives 1560 and the team needs more
    // than 1300.
    return !target.kind.empty() && strength > wantedFor(call, target) / 1.2;
}

void start(Call& call) {
    ownCity(call);
    const MapCell target = cellNamedBy(call, "target");
    const RealmPlace place = placeAt(call, target);
    require(place.isMonster() || place.isCity(), "Rallies go against monsters and cities.");
    require(!isOwnSide(call, call.account.uid, place), "They are on your side.");
    const MapSettings settings = mapSettings(call);
    const MapCell home = MapCell::at(ownCity(call).at);
    // Only monsters have a range, and it is measured in marching time, so the lord's marching
    // technology widens it. Cities can be rallied against from anywhere.
    require(!place.isMonster() || marchTime(call, call.account.uid, home, target) < settings.mon_attack_range,
            "That is too far away.");
    // This refuses a target while anybody's rally gathers or marches against it. The loop below
    // goes further for the caller's own city: its last rally against the same target must be home
    // and erased first.
    require(!isRalliedAgainst(call, target.key()), "A rally marches on them already.");
    for (const auto& [id, rally] : realmOf(call).rallies)
        require(rally.target != target.key() || rally.from != home.key(), "Your rally against it gathers already.");
    // The team is checked before a march slot is taken, so a bad deck is refused without using
    // one.
    Realm::Team team = teamNamedBy(call, "deck");
    takeMarchSlot(call);
    setOutAgainst(call, place);
    // The team is moved into the rally here, and from then on heroesOut finds these heroes on the
    // road.
    startRally(call, call.account.uid, place, std::move(team));
    call.deed("map_rally");
    tellMap(call, {target});
}

void join(Call& call) {
    ownCity(call);
    Realm::Rally& rally = gatheringRally(call);
    require(!rally.members.contains(call.account.uid), "You are part of it already.");
    // Only those who have arrived can fill a rally for a player. Mates still to come give way to
    // him below.
    require(membersNow(call, rally) < MapRules::mostTogether, "That rally is full.");
    Realm::Team team = teamNamedBy(call, "deck");
    takeMarchSlot(call);
    // A mate who is still to come finds the place taken.
    if (std::ssize(rally.members) >= MapRules::mostTogether)
        rally.members.erase(
            std::ranges::max_element(rally.members, {}, [](const auto& one) { return one.second.joined; }));
    // He counts from now on, so marchOff will keep him however soon the leader sends the rally
    // off.
    rally.members[call.account.uid] = {call.now, std::move(team)};
    noteChange(call, rally.from);
    call.deed("map_rally");
    tellMap(call);
}

// The leader can't leave, since the rally starts from his city and marches at his speed. The
// heroes need no further step: they are out only as long as the rally lists them.
void leave(Call& call) {
    Realm::Rally& rally = gatheringRally(call);
    require(rally.members.contains(call.account.uid) && rally.leader != call.account.uid,
            "You can't leave that rally.");
    rally.members.erase(call.account.uid);
    noteChange(call, rally.from);
    tellMap(call);
}

// The leader may send it off before gathersUntil. Mates who haven't arrived by then don't march.
void sendOff(Call& call) {
    require(gatheringRally(call).leader == call.account.uid, "Only the leader sends it off.");
    marchOff(call, call.text("muster_id"));
    tellMap(call);
}

// ---- Reinforcements

void reinforce(Call& call) {
    ownCity(call);
    const MapCell target = cellNamedBy(call, "target");
    const RealmPlace place = placeAt(call, target);
    // areMates also holds for a lord and himself if he is in a guild, so his own city has to be
    // ruled out separately.
    require(place.isCity() && place.lord != call.account.uid && areMates(call, call.account.uid, place.lord),
            "Only a guild mate's city can be reinforced.");
    int there = 0;
    for (const auto& [id, troop] : realmOf(call).troops) {
        if (!troop.helps || troop.target != target.key()) continue;
        // The caller's own troop is refused in whatever phase it is, even on its way home, so he
        // has one team at most per city.
        require(troop.lord != call.account.uid, "Your heroes are on their way there already.");
        // The comparison adds 1 for a troop on its way or stationed there and 0 for one returning,
        // which has given up its place.
        there += troop.phase() != Realm::returning;
    }
    require(there < MapRules::mostTogether, "That city has helpers enough.");
    Realm::Team team = teamNamedBy(call, "deck");
    takeMarchSlot(call);
    sendTroop(call, {.lord = call.account.uid, .target = target.key(), .helps = true, .team = std::move(team)});
    report(call, place.lord, "helper", {call.account.property.username, call.now});
    call.deed("map_reinforce");
    tellMap(call, {target});
}

// Finds a reinforcement of the caller's by its id. Troops sent for another purpose, such as
// gathering, are refused too, so withdraw and hurry can't touch them.
Realm::Troop& ownHelp(Call& call) {
    Realm& realm = realmOf(call);
    const std::string id = call.text("muster_id");
    const Realm::Troop* troop = realm.troops.find(id);
    require(troop && troop->helps && troop->lord == call.account.uid, "That troop is home again.",
            ReturnCode::toastAndMerge);
    return realm.troops[id];
}

void withdraw(Call& call) {
    const Realm::Troop& troop = ownHelp(call);
    // Only stationed helpers can be called back; one still marching or already returning is
    // refused.
    require(troop.phase() == Realm::staying, "That troop isn't stationed there.");
    // The cell is copied before turnBack works on the same troop, as the map is told about it
    // afterwards.
    const MapCell target = MapCell::at(troop.target);
    turnBack(call, call.text("muster_id"));
    tellMap(call, {target});
}

// One request serves both kinds of march: "defende" means a reinforcement of the caller's,
// anything else a rally he leads.
void hurry(Call& call) {
    if (call.text("muster_type") == "defende") {
        Realm::Troop& troop = ownHelp(call);
        halveTime(call, troop.start, troop.end, troop.back);
        return tellMap(call);
    }
    Realm& realm = realmOf(call);
    const std::string id = call.text("muster_id");
    const Realm::Rally* known = realm.rallies.find(id);
    require(known && known->leader == call.account.uid, "Only its leader can hurry a rally.");
    // The times of the march are set by marchOff and arriveTogether, so a rally that still gathers
    // has none to halve.
    require(known->phase() != Realm::gathering, "That rally still gathers.");
    Realm::Rally& rally = realm.rallies[id];
    halveTime(call, rally.attack, rally.end, rally.back);
    tellMap(call);
}

// ---- Monsters

// The hunters' part of its treasure comes by mail, as often as they may have it on a day.
void rewardHunters(Call& call, const std::string& id, const Realm::Rally& rally, const RealmPlace& monster) {
    const Json row = call.table("slgmonconfig")[std::to_string(monster.lv)];
    const std::string name = nameOfPlace(call, monster);
    for (const auto& [uid, member] : rally.members) {
        // Made-up members get neither mail nor treasure, and they have no daily count.
        if (!People::isReal(call, uid)) continue;
        Account& hunter = call.player(uid);
        // The deed counts before the daily limit is tested, so hunting goes on counting when there
        // is no more treasure to be had.
        hunter.deed("map_monster");
        int64_t& drops = hunter.today[dropsToday];
        if (drops >= MapRules::dropsADay) {
            report(call, uid, "monster_slain", {name, id});
            continue;
        }
        ++drops;
        // Each hunter rolls with his own uid, so members of one rally can find different rare
        // things.
        Random chance = Land(call).dice(monster.cell, uint64_t(call.now) ^ std::hash<std::string>()(uid));
        Json award = row["base_drop"];
        if (const std::vector<Json> rare = row["show_drop"].items(); !rare.empty())
            for (int64_t i = call.own("map").need("rare_drops").needInt(); i > 0; --i) {
                // Picks may repeat and are added to the base drop. If that holds 2 of a thing and
                // it is picked twice, the mail brings 4.
                const std::string drop = chance.pick(rare).toText();
                award = award.with(drop, award[drop].toInt() + 1);
            }
        report(call, uid, "monster_spoils", {name, id}, award);
    }
}

void hunt(Call& call, const Realm::Rally& rally, const Attackers& attackers, const RealmPlace& monster) {
    const std::string name = nameOfPlace(call, monster), leader = lordsName(call, rally.leader);
    const double power = call.table("slgmonconfig")[std::to_string(monster.lv)]["fight_power"].toReal();
    // Health must be read before the spot is overwritten below, so that a monster wounded by an
    // earlier rally starts this fight wounded.
    const int64_t health = healthOf(call, monster);
    // The monster fights as a team of one hero with an empty id, so meet handles it like any other
    // team. What is left of it is read back from the same entry.
    Realm::Team beast{{"", {std::llround(power), health}}};
    const bool won = meet(attackers, beast).won;
    Realm::Spot& spot = realmOf(call).spots[rally.target];
    // The whole record is replaced. After a defeat the monster keeps its wounds until regrow_hours
    // have passed; after a victory it is stored as whole, for when it returns.
    spot = {.left = won ? MapRules::wholeHero : beast.begin()->second.hp, .since = call.now};
    // Until this time placeAt shows empty land here, so the lair can't be attacked again.
    if (won) spot.freeUntil = call.now + call.own("map").need("lair_hours").needInt() * Calendar::hour;
    noteNews(call, won ? "monster_won" : "monster_lost", leader, name);
    if (won && monster.lv >= worthTelling && !People::isMadeUp(rally.leader))
        call.announce({leader + "|yellow", " has slain the ", name + "|yellow", "!"});
    if (won) return rewardHunters(call, attackers.march, rally, monster);
    for (const auto& [uid, member] : rally.members)
        report(call, uid, "monster_failed", {name, MapRules::percentLeft(spot.left), attackers.march});
}

}  // namespace

// The leader must have a city, for the rally sets out from it. He is entered before callMates
// runs, which counts his team, and the rally is stored last, when its members are complete.
void startRally(Call& call, const std::string& leader, const RealmPlace& target, Realm::Team team) {
    Realm& realm = realmOf(call);
    Realm::Rally rally{.leader = leader,
                       .from = cityOf(call, leader)->key(),
                       .target = target.cell.key(),
                       .start = call.now,
                       .gathersUntil = call.now + mapSettings(call).attack_muster_prepare_time};
    rally.members[leader] = {call.now, std::move(team)};
    callMates(call, rally, wantedFor(call, target));
    noteChange(call, rally.from);
    noteChange(call, rally.target);
    realm.rallies[realm.newId()] = std::move(rally);
}

void marchOff(Call& call, const std::string& id) {
    Realm::Rally& rally = realmOf(call).rallies[id];
    // Latecomers go first, so that neither the strength weighed below nor the march includes
    // anybody who isn't there.
    std::erase_if(rally.members, [&](const auto& one) { return one.second.joined > call.now; });
    const MapCell home = MapCell::at(rally.from), there = MapCell::at(rally.target);
    if (People::isMadeUp(rally.leader) && !isWorthTrying(call, rally)) {
        for (const auto& [uid, member] : rally.members)
            report(call, uid, "called_off",
                   {lordsName(call, rally.leader), nameOfPlace(call, placeAt(call, there)), id});
        // Calling off is coming home without a fight: the heroes return with the health they have
        // and the rally is erased, so nothing here may use it afterwards.
        return comeHomeTogether(call, id);
    }
    if (endsPeace(call, placeAt(call, there)))
        for (const auto& [uid, member] : rally.members)
            if (People::isReal(call, uid)) endPeace(realmOf(call).cities[uid], call.now);
    rally.attack = call.now;
    // The march lasts at least 1, so that end lies after attack even if the marching time comes
    // out as 0.
    rally.end = call.now + std::max<int64_t>(marchTime(call, rally.leader, home, there), 1);
    noteChange(call, rally.from);
    noteChange(call, rally.target);
}

void arriveTogether(Call& call, const std::string& id) {
    Realm& realm = realmOf(call);
    // The fight works on a copy, and the realm keeps the rally as it was before until the last
    // line stores the result. Leaving that line out would lose wounds, loot and the time of
    // return.
    Realm::Rally rally = realm.rallies[id];
    const RealmPlace place = placeAt(call, MapCell::at(rally.target));
    Attackers attackers{id, rally.leader, {}};
    // Attackers hold pointers to each member's team and loot in this copy. The fight writes
    // through them, so members mustn't be added or removed before it is over.
    for (auto& [uid, member] : rally.members) attackers.parts.push_back({uid, &member.team, &member.loot});
    if (place.isMonster())
        hunt(call, rally, attackers, place);
    else
        storm(call, attackers, place);
    // The way home is measured from the target to the leader's city, again at his speed and at
    // least 1 long.
    rally.back = call.now + std::max<int64_t>(
                                marchTime(call, rally.leader, MapCell::at(rally.target), MapCell::at(rally.from)), 1);
    noteChange(call, rally.from);
    noteChange(call, rally.target);
    realm.rallies[id] = std::move(rally);
}

void comeHomeTogether(Call& call, const std::string& id) {
    Realm& realm = realmOf(call);
    // Copied, because the rally is erased at the end. Until then its teams still count as on the
    // road; the erasing is what sets the heroes free for another march.
    const Realm::Rally rally = realm.rallies[id];
    for (const auto& [uid, member] : rally.members) {
        comeHome(call, uid, member.team);
        // Loot is handed over only on arrival at home, and only to real players.
        if (People::isReal(call, uid)) call.player(uid).give(toJson(member.loot), call.content());
    }
    noteChange(call, rally.from);
    noteChange(call, rally.target);
    realm.rallies.erase(id);
}

// Ties the requests to their handlers. Those with "defend" or "defende" are about reinforcements,
// and slg_half_muster_troop serves these and rallies alike.
void addRallies(Routes& routes) {
    routes.on(Req::slg_start_attack_muster, start);
    routes.on(Req::slg_join_attack_muster, join);
    routes.on(Req::slg_withdraw_attack_muster, leave);
    routes.on(Req::slg_send_attack_muster, sendOff);
    routes.on(Req::slg_join_defend_muster, reinforce);
    routes.on(Req::slg_withdraw_defende_muster, withdraw);
    routes.on(Req::slg_half_muster_troop, hurry);
}
