/*
 * Gives the test server's map a past: marches, rallies and reinforcements that stand there when
 * the player looks. Searches start from his own city, so it must be founded first. matesOf settles
 * his guild, then gatherMates writes straight into the realm with times set around call.now, while
 * sendOut goes through sendTroop. Where no place or guild fits, they throw.
 */
#include "app/scenes/SLG/MapHistory.h"

#include "server/families/guild/Guilds.h"
#include "server/families/map/MapClock.h"
#include "server/people/People.h"

namespace {

// Some minutes away.
RealmPlace freeOre(Call& call) {
    // Nearness is counted in cells but the march is measured by marchTime, so close ore with a
    // march of 200 or less is passed over.
    const MapCell home = MapCell::at(ownCity(call).at);
    return nearest(call, [&](const RealmPlace& place) {
        return place.isOre() && !holderOf(call, place) && marchTime(call, call.account.uid, home, place.cell) > 200;
    });
}

Realm::Team teamOf(const std::vector<std::string>& heroes) {
    Realm::Team team;
    for (const std::string& cid : heroes) team[cid] = {1000, MapRules::wholeHero};
    return team;
}

// A rally that gathers, with these members. The first leads it.
void rally(Call& call, const std::vector<std::string>& members, const RealmPlace& target) {
    Realm& realm = realmOf(call);
    // Begun 600 before now and gathering for 3000 more, so it is still open when the player looks.
    Realm::Rally rally{.leader = members.front(),
                       .from = cityOf(call, members.front())->key(),
                       .target = target.cell.key(),
                       .start = call.now - 600,
                       .gathersUntil = call.now + 3000};
    // The count is read before the new entry goes in, so three members get now - 500, now - 499
    // and now - 498, in list order.
    for (const std::string& uid : members)
        rally.members[uid] = {call.now - 500 + std::ssize(rally.members),
                              People::isMadeUp(uid) ? teamOfMadeUp(call, uid) : teamOf({"13_card", "14_card"})};
    realm.rallies[realm.newId()] = rally;
}

// They stay in that lord's city.
void reinforce(Call& call, const std::string& lord, const std::vector<std::string>& helpers) {
    Realm& realm = realmOf(call);
    for (const std::string& uid : helpers)
        realm.troops[realm.newId()] = {
            .lord = uid,
            .from = cityOf(call, uid)->key(),
            .target = cityOf(call, lord)->key(),
            .helps = true,
            .start = call.now - 900,
            .end = call.now - 600,
            .until = call.now + 30'000,
            .team = People::isMadeUp(uid) ? teamOfMadeUp(call, uid) : teamOf({"20_card", "27_card"})};
}

}  // namespace

RealmPlace nearest(Call& call, const std::function<bool(const RealmPlace&)>& fits) {
    const MapCell home = MapCell::at(ownCity(call).at);
    // Goes outward in diamonds, leaving out the city's own cell. With home at 10,10 and reach 2, x
    // = 9 gives y = 9 and 11, while x = 8 gives y = 10 twice.
    for (int reach = 1; reach < 60; ++reach)
        for (int x = home.x - reach; x <= home.x + reach; ++x)
            for (const int side : {-1, 1}) {
                const MapCell cell{x, home.y + side * (reach - std::abs(x - home.x))};
                if (const RealmPlace place = placeAt(call, cell); cell.isOnMap() && fits(place)) return place;
            }
    throw std::runtime_error("there is no such place");
}

void sendOut(Call& call, const std::vector<std::string>& heroes) {
    sendTroop(call, {.lord = call.account.uid, .target = freeOre(call).cell.key(), .team = teamOf(heroes)});
}

std::vector<std::string> matesOf(Call& call) {
    for (auto& [guid, guild] : guildsOf(call)) {
        std::vector<std::string> mates;
        for (const auto& [uid, member] : guild.members)
            if (People::isMadeUp(uid) && cityOf(call, uid)) mates.push_back(uid);
        // Five, because gatherMates uses mates[0] to mates[4]. A player without a guild joins the
        // first that passes; one who has a guild goes on until his own comes up.
        if (mates.size() < 5 || guild.isFull(call.content())) continue;
        if (guidOf(call, call.account.uid).empty()) admit(call, guild, call.account.uid);
        if (guidOf(call, call.account.uid) == guid) return mates;
    }
    throw std::runtime_error("no guild has enough cities");
}

void gatherMates(Call& call, Realm::City&) {
    const std::string me = call.account.uid;
    const std::vector<std::string> mates = matesOf(call);
    const RealmPlace prey = nearest(call, isMonster);
    rally(call, {me, mates[0], mates[1], mates[2]}, prey);
    rally(call, {mates[3], mates[4]},
          nearest(call, [&](const RealmPlace& place) { return place.isMonster() && place.cell != prey.cell; }));
    reinforce(call, me, {mates[0], mates[1], mates[2]});
    reinforce(call, mates[3], {me, mates[4]});
    reinforce(call, mates[4], {mates[1]});
}
