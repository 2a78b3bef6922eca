#pragma once

#include <optional>

#include "server/Routes.h"
#include "server/families/map/Land.h"

// What has happened on an area's map. Everything else follows from its seed: see Land.h. Cells are named by their keys,
// and players, real or made up, by their uids.
struct Realm {
    SAVED_AS("realm")

    struct Hero {
        int64_t power = 0;  // in full health
        int64_t hp = MapRules::wholeHero;
        RECORD(power, hp)
    };
    using Team = std::map<std::string, Hero, std::less<>>;  // by card id

    // What those who have been sent out do. It follows from their times.
    enum Phase { gathering, marching, staying, returning };

    // What a player has sent out alone: to an ore, against a city, or to reinforce a guild mate's.
    struct Troop {
        Phase phase() const { return back > 0 ? returning : until > 0 ? staying : marching; }

        std::string lord, from, target;
        bool helps = false;
        int64_t start = 0, end = 0, back = 0;  // back home; 0 until it turns round
        int64_t until = 0;                     // once it has arrived and stays
        Team team{};
        Amounts loot{};
        RECORD(lord, from, target, helps, start, end, back, until, team, loot)
    };
    struct Member {
        int64_t joined = 0;  // made-up guild mates may be on their way to it still
        Team team{};
        Amounts loot{};
        RECORD(joined, team, loot)
    };
    struct Rally {
        Phase phase() const { return back > 0 ? returning : attack > 0 ? marching : gathering; }

        std::string leader, from, target;
        int64_t start = 0, gathersUntil = 0;
        int64_t attack = 0, end = 0, back = 0;  // 0 until it marches, and until it turns round
        std::map<std::string, Member, std::less<>> members{};
        RECORD(leader, from, target, start, gathersUntil, attack, end, back, members)
    };
    struct Wound {
        int64_t hp = 0, since = 0;
        RECORD(hp, since)
    };
    struct Scout {
        int64_t start = 0, end = 0;
        bool reported = false;
        RECORD(start, end, reported)
    };
    struct War {
        int64_t start = 0;
        std::string pos{};  // only in older saves
        RECORD(start, pos)
    };
    // A real player's city. A made-up lord has one from the moment when he first loses something.
    struct City {
        std::string at;
        int kingdom = 0;  // the one that he has chosen
        int wall = 1;
        int64_t hp = MapRules::wholeWall, hitAt = 0;
        bool ruined = false;
        int64_t wallUpEnd = 0, collectedOn = 0;
        std::map<std::string, std::vector<std::string>, std::less<>> decks{};  // by their numbers
        std::map<std::string, Wound, std::less<>> wounds{};                    // of heroes at home
        int64_t moves = 0, freeMoveAt = 0, shields = 0, shieldEnd = 0;
        std::map<std::string, Scout, std::less<>> scouts{};  // by their target
        std::map<std::string, War, std::less<>> wars{};      // by the lord
        int64_t nextEvent = 0, events = 0;                   // of what others do to him of their own accord
        int64_t plundered = 0, plunderedOn = 0;              // a made-up lord's, on that game day
        RECORD(at, kingdom, wall, hp, hitAt, ruined, wallUpEnd, collectedOn, decks, wounds, moves, freeMoveAt, shields,
               shieldEnd, scouts, wars, nextEvent, events, plundered, plunderedOn)
    };
    // An ore or a monster that isn't as it lies there by itself.
    struct Spot {
        int64_t left = 0, since = 0;  // what was left of it then
        std::string troop{};          // that holds it
        int64_t freeUntil = 0;        // from made-up lords, or of the slain monster
        RECORD(left, since, troop, freeUntil)
    };
    struct News {
        int64_t time = 0;
        std::string type, attacker, defender;
        RECORD(time, type, attacker, defender)
    };
    struct Change {
        std::string cell;
        int64_t time = 0;
        RECORD(cell, time)
    };

    int64_t lastId = 0;
    Rows<City> cities;        // by their lords
    Rows<std::string> sites;  // the lords, by their cells
    Rows<Troop> troops;
    Rows<Rally> rallies;
    Rows<Spot> spots;             // by their cells
    std::vector<News> news;       // the latest last
    std::vector<Change> changed;  // cells, lately
    RECORD(lastId, cities, sites, troops, rallies, spots, news, changed)

    std::string newId() { return std::to_string(++lastId); }
};
Realm& realmOf(Call&);

// ---- Places ----

struct RealmPlace {
    MapCell cell;
    std::string kind;  // "city", an ore's resource, "mon", or nothing
    int lv = 0;        // of an ore or monster
    std::string lord;  // of a city
    int kingdom = 0;   // whose land it is

    bool isCity() const { return kind == "city"; }
    bool isMonster() const { return kind == "mon"; }
    bool isOre() const { return MapRules::isOre(kind); }
};
RealmPlace placeAt(Call&, MapCell);
MapCell cellNamedBy(const Call&, std::string_view field);  // refuses what isn't on the map
std::optional<MapCell> cityOf(Call&, std::string_view uid);
Realm::City& ownCity(Call&);  // refuses who hasn't chosen a kingdom yet
// For others than made-up lords who were never harmed, a copy of what is kept.
Realm::City cityRecordOf(Call&, std::string_view uid);

struct OreHolder {
    std::string uid;
    int64_t since = 0, until = 0;
    std::string troop{};  // of a made-up lord who was never met: none
};
std::optional<OreHolder> holderOf(Call&, const RealmPlace& ore);
int64_t leftOf(Call&, const RealmPlace& ore);        // resources
int64_t healthOf(Call&, const RealmPlace& monster);  // of 10000; 0 while it is slain

MapSide sideOf(Call&, std::string_view uid);
bool isOwnSide(Call&, std::string_view uid, const RealmPlace&);            // his own places are, too
bool areMates(Call&, std::string_view uid, std::string_view other);        // of one guild
int64_t marchTime(Call&, std::string_view uid, MapCell from, MapCell to);  // with his guild's technology
MapSettings mapSettings(const Call&);

// ---- Teams ----

double strengthOf(const Realm::Hero&);  // by his health
double strengthOf(const Realm::Team&);
void scale(Realm::Team&, double left);  // its health
// The ids in a request's list of up to five, where some may be blank. A longer one is refused unread.
std::vector<std::string> deckOf(const Json& list);
Realm::Team teamNamedBy(Call&, std::string_view field);  // refuses heroes who aren't at home, or can't stand
Realm::Team teamOfMadeUp(Call&, std::string_view uid, size_t first = 0);  // five heroes, from the strongest on
std::set<std::string> heroesOut(const Realm&, std::string_view uid);
std::map<std::string, int64_t> healthOfHeroes(Call&, std::string_view uid);  // of all that he has
void comeHome(Call&, std::string_view uid, const Realm::Team&);

// ---- News ----

void noteChange(Call&, const std::string& cell);  // for those who look at the map now
// The types are those of the text "SLGSevenTop5".
void noteNews(Call&, const std::string& type, const std::string& attacker, const std::string& defender);
std::string lordsName(Call&, std::string_view uid);
std::string nameOfPlace(Call&, const RealmPlace&);
// Sends a letter of content/server/map.json.
void report(Call&, std::string_view uid, std::string_view letter, const std::vector<Json>& values,
            const Json& award = {});
// The reply's "map_info" and "slg_msg": the own city, whatever concerns the sender, and these cells.
void tellMap(Call&, const std::vector<MapCell>& asked = {});
