// What the client is told of the map: cells as records, in which troops, rallies and reinforcements stand with the
// cities that they belong to.

#include <algorithm>
#include <cmath>

#include "rules/Calendar.h"
#include "server/families/guild/GuildTechnology.h"
#include "server/families/map/Cities.h"
#include "server/families/map/Fights.h"
#include "server/people/People.h"

namespace {

constexpr int64_t lately = 10 * Calendar::minute;  // a client asks again at least every half a minute

// Cells are stored in the realm as key text; the march records give them as the pair that MapCell
// makes of it.
Json pairOf(const std::string& cell) {
    return MapCell::at(cell).pair();
}

// As far as their wounds leave it to them.
Json powersOf(const Realm::Team& team) {
    std::vector<Json::Member> powers;
    for (const auto& [cid, hero] : team) powers.push_back({cid, std::llround(strengthOf(hero))});
    return Json::object(powers);
}

// Everything that a reply tells, for one player.
class MapNews {
public:
    // Built anew for each reply, so that guild and city are those of this moment. Actions change
    // the realm first and call tellMap last.
    explicit MapNews(Call& call)
        : call_(call), realm_(realmOf(call)), land_(call), me_(call.account.uid), guild_(guidOf(call, me_)) {}

    Json cells(const std::vector<MapCell>& asked) {
        // The set drops duplicates, so a cell that is asked for and also concerns the player is
        // told once. With nothing asked, the player still gets what addConcerning finds.
        std::set<std::string> keys;
        for (const MapCell cell : asked) keys.insert(cell.key());
        addConcerning(keys);
        std::vector<Json::Member> records;
        for (const std::string& key : keys) records.push_back({key, recordOf(MapCell::at(key))});
        return Json::object(records);
    }

private:
    // The player is his own mate even without a guild. The check for an empty guild_ keeps two
    // lords without guilds from counting as mates, since both have the same empty id.
    bool isMate(const std::string& uid) { return uid == me_ || (!guild_.empty() && guildOfLord(uid) == guild_); }

    // Also after he has left the guild that it belongs to.
    bool concernsMe(const Realm::Rally& rally) { return isMate(rally.leader) || rally.members.contains(me_); }

    // Looks each lord's guild up once per reply and keeps it in guilds_. An empty uid gets an
    // empty guild without a lookup. The reference stays valid while more lords are added, because
    // a std::map doesn't move its entries.
    const std::string& guildOfLord(const std::string& uid) {
        const auto [known, isNew] = guilds_.try_emplace(uid);
        if (isNew && !uid.empty()) known->second = guidOf(call_, uid);
        return known->second;
    }

    // Both ends of whatever the player has a part in, his guild's cities with troops, and what has changed lately.
    void addConcerning(std::set<std::string>& keys) {
        // Without a city of his own the player is told just the cells he asked for, not even the
        // latest changes.
        const Realm::City* own = realm_.cities.find(me_);
        if (!own) return;
        keys.insert(own->at);
        for (const auto& [target, scout] : own->scouts) keys.insert(target);
        // A mate's troop counts here only if it helps: his reinforcement for another mate is told,
        // his march onto an ore isn't. Both ends go in, because the troop hangs on the city it
        // comes from and matters where it goes.
        for (const auto& [id, troop] : realm_.troops)
            if (troop.lord == me_ || troop.target == own->at || (troop.helps && isMate(troop.lord)))
                keys.insert({troop.from, troop.target});
        for (const auto& [id, rally] : realm_.rallies)
            if (concernsMe(rally) || rally.target == own->at) keys.insert({rally.from, rally.target});
        // A troop that has come home is no longer in `troops`, so the loop above can't find its
        // cells; the changes noted for them still bring fresh records to the client. One that is
        // exactly `lately` old is left out.
        for (const Realm::Change& change : realm_.changed)
            if (change.time + lately > call_.now) keys.insert(change.cell);
    }

    Json recordOf(MapCell cell) {
        const RealmPlace place = placeAt(call_, cell);
        Json record{{"category", place.kingdom}, {"building_type", place.kind}, {"lord", place.lord}};
        // Cities leave before `lv` is set below, since cityPart takes their level from the wall.
        if (place.isCity()) return record.with(cityPart(place)).with(ralliesOn(cell.key()));
        record = record.with("lv", place.lv);
        if (place.isMonster()) return record.with("mon_hp", healthOf(call_, place)).with(ralliesOn(cell.key()));
        if (!place.isOre()) return record;
        const auto holder = holderOf(call_, place);
        // A free ore has the same fields as a held one, with empty texts and zeros, so the client
        // needn't tell a missing field from an old value.
        return record.with({{"resources", {{place.kind, leftOf(call_, place)}}},
                            {"occupied_by", holder ? holder->uid : ""},
                            {"user_guild", holder ? guildOfLord(holder->uid) : ""},
                            {"occupied_start", holder ? holder->since : 0},
                            {"occupied_end", holder ? holder->until : 0}});
    }

    Json cityPart(const RealmPlace& place) {
        const bool isMadeUp = People::isMadeUp(place.lord);
        // Either the resident or the account is looked up, depending on the kind of lord, and both
        // may be null. Then the level is told as 1 and the fashion as "-1".
        const Resident* resident =
            isMadeUp ? call_.world.inhabitants.resident(call_.account.areaId, place.lord, call_.content()) : nullptr;
        const Account* player = isMadeUp ? nullptr : People::find(call_, place.lord);
        // Asked through cityRecordOf and not looked up in realm_.cities, where a made-up lord may
        // have no entry: tidyUp in MapClock.cpp erases those some time after the last hit.
        const Realm::City city = cityRecordOf(call_, place.lord);
        // The wall's present strength also decides on `wall_ruined`: the city's own `ruined` mark
        // counts only while the wall is below wholeWall, so a mended wall is told as whole even if
        // the mark is still set.
        const int64_t hp = wallOf(call_, city);
        Json record{{"lv", city.wall},
                    {"lord_name", lordsName(call_, place.lord)},
                    {"lord_lv", resident ? resident->lv
                                : player ? player->property.lv
                                         : 1},
                    {"lord_category", city.kingdom},
                    {"user_guild", guildOfLord(place.lord)},
                    {"city_fashion", player ? player->property.city_fashion : "-1"},
                    {"wall_hp", hp},
                    {"wall_ruined", int(city.ruined && hp < MapRules::wholeWall)},
                    {"war_avoid_end", city.shieldEnd}};
        // What a city sends out and who stands in it is told by degrees: rallies only if they
        // concern the player, helpers only to mates, and ownPart only to the city's lord. Fields
        // that don't apply are left out, not sent empty.
        if (const Json rallies = ralliesFrom(place.cell.key()); !rallies.empty())
            record = record.with("muster_troop", rallies);
        if (isMate(place.lord)) record = record.with("other_reinforce_troop", helpersIn(place.cell.key()));
        return place.lord == me_ ? record.with(ownPart(city)) : record;
    }

    Json ownPart(const Realm::City& city) {
        std::vector<Json::Member> mine, helping, enemies, heroes, scouts, wars;
        // One pass sorts all troops. The player's own are told in every phase, with their id
        // inside the record too. Those of others count as enemies only while they march on his
        // city; reinforcements and troops on their way home don't.
        for (const auto& [id, troop] : realm_.troops) {
            if (troop.lord == me_)
                (troop.helps ? helping : mine).push_back({id, troopRecord(troop).with("troop_id", id)});
            else if (troop.target == city.at && !troop.helps && troop.phase() == Realm::marching)
                enemies.push_back({id, troopRecord(troop)});
        }
        // A rally joins the enemies once it marches, and its way then counts from `attack`, not
        // from `start`. While it still gathers, the city's lord learns of it through ralliesOn.
        for (const auto& [id, rally] : realm_.rallies)
            if (rally.target == city.at && rally.phase() == Realm::marching)
                enemies.push_back({id,
                                   {{"target", pairOf(rally.target)},
                                    {"from", pairOf(rally.from)},
                                    {"start_stamp", rally.attack},
                                    {"end_stamp", rally.end},
                                    {"back_stamp", 0}}});
        for (const auto& [cid, hp] : healthOfHeroes(call_, me_)) heroes.push_back({cid, {{"hp", hp}}});
        for (const auto& [target, scout] : city.scouts)
            scouts.push_back(
                {target, {{"target", pairOf(target)}, {"start_stamp", scout.start}, {"deck", Json::object()}}});
        // A war against a lord who has no city at present is left out, as there is no place to
        // show.
        for (const auto& [lord, war] : city.wars)
            if (const std::optional<MapCell> at = cityOf(call_, lord))  // his city may have moved since
                wars.push_back({lord, {{"start_stamp", war.start}, {"pos", at->key()}}});
        // `wall_up_cd` is the time left and not a stamp: with wallUpEnd 120 seconds ahead it is
        // 120, and once that has passed it stays 0. `can_collect` says no with 2, not with 0.
        return {{"max_event", marchSlotsOf(call_)},
                {"attack_cnt", amountIn(call_.account.today, attacksToday)},
                {"scout_cnt", amountIn(call_.account.today, scoutsToday)},
                {"mon_p_drop_cnt", amountIn(call_.account.today, dropsToday)},
                {"guild_tech", technologyInfo(call_, me_)},
                {"wall_up_cd", std::max<int64_t>(city.wallUpEnd - call_.now, 0)},
                {"can_collect", mayCollect(city, call_.now) ? 1 : 2},
                {"migrate_cnt", city.moves},
                {"free_migrate_time", city.freeMoveAt},
                {"war_avoid_cnt", city.shields},
                {"decks", toJson(city.decks)},
                {"card_info", Json::object(heroes)},
                {"my_troop", Json::object(mine)},
                {"my_reinforce_troop", Json::object(helping)},
                {"enemy_troop", Json::object(enemies)},
                {"scout_time", Json::object(scouts)},
                {"war_declare_time", Json::object(wars)}};
    }

    static Json troopRecord(const Realm::Troop& troop) {
        return {{"target", pairOf(troop.target)}, {"from", pairOf(troop.from)}, {"start_stamp", troop.start},
                {"end_stamp", troop.end},         {"back_stamp", troop.back},   {"deck", powersOf(troop.team)}};
    }

    // Gives an empty object for a lord without an account. The callers add `uid` or `join_time` to
    // it, so he still appears in their lists.
    Json lookOf(const std::string& uid) {
        const Account* lord = People::find(call_, uid);
        if (!lord) return Json::object();
        return {{"lv", lord->property.lv},
                {"leader_id", lord->property.leader},
                {"shaper", lord->property.shaper},
                {"name", lord->property.username}};
    }

    Json helpersIn(const std::string& cell) {
        std::vector<Json::Member> helpers;
        // sendTroop may give a troop a start in the future; until then it isn't shown. The phase
        // isn't asked, so a helper is listed on the way, in the city and on the way back, until
        // arriveHome erases him.
        for (const auto& [id, troop] : realm_.troops)
            if (troop.helps && troop.target == cell && troop.start <= call_.now)
                helpers.push_back({id, troopRecord(troop).with(lookOf(troop.lord)).with("uid", troop.lord)});
        return Json::object(helpers);
    }

    Json ralliesFrom(const std::string& cell) {
        std::vector<Json::Member> rallies;
        // Keyed by the target's cell, with the rally's id inside as `troop_id`.
        for (const auto& [id, rally] : realm_.rallies) {
            if (rally.from != cell || !concernsMe(rally)) continue;
            std::vector<Json::Member> decks, members;
            for (const auto& [uid, member] : rally.members) {
                // A member whose joining time is still to come is passed over in both lists, so
                // that `decks` and `userinfo` name the same lords.
                if (member.joined > call_.now) continue;
                decks.push_back({uid, powersOf(member.team)});
                members.push_back({uid, lookOf(uid).with("join_time", member.joined)});
            }
            rallies.push_back({rally.target,
                               {{"troop_id", id},
                                {"target", pairOf(rally.target)},
                                {"from", pairOf(rally.from)},
                                {"start_stamp", rally.start},
                                {"attack_stamp", rally.attack},
                                {"end_stamp", rally.end},
                                {"back_stamp", rally.back},
                                {"decks", Json::object(decks)},
                                {"userinfo", Json::object(members)}}});
        }
        return Json::object(rallies);
    }

    // Everybody who sees the cell is told of these, mates or not, so there is only the origin and
    // the guild, no heroes or times. Rallies on their way home no longer threaten the place. The
    // field is there even when it is empty.
    Json ralliesOn(const std::string& cell) {
        std::vector<Json::Member> rallies;
        for (const auto& [id, rally] : realm_.rallies)
            if (rally.target == cell && rally.phase() != Realm::returning)
                rallies.push_back(
                    {rally.leader, {{"from", pairOf(rally.from)}, {"guild_id", guildOfLord(rally.leader)}}});
        return {{"attacked_by_muster", Json::object(rallies)}};
    }

    Call& call_;
    const Realm& realm_;
    const Land land_;
    // guild_ is worked out from me_ in the constructor, and members are initialised in the order
    // of their declaration: me_ has to stay in front.
    const std::string me_, guild_;
    std::map<std::string, std::string> guilds_;
};

}  // namespace

void tellMap(Call& call, const std::vector<MapCell>& asked) {
    // The area's news goes to every player alike, each item as a text that holds JSON, not as an
    // object.
    std::vector<Json> news;
    for (const Realm::News& one : realmOf(call).news)
        news.push_back(Json{
            {"time", one.time}, {"type", one.type}, {"attacker_name", one.attacker}, {"defender_name", one.defender}}
                           .dump());
    call.reply("map_info", MapNews(call).cells(asked));
    call.reply("slg_msg", Json::array(news));
}
