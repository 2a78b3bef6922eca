#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Json.h"

// What client and server both act by on the world map: a realm of 500 by 500 cells. Screens show by these rules, and
// the server refuses by them.

// A cell of the map, from (1, 1) to (500, 500). (0, 0) is nowhere: who has no city yet is there.
struct MapCell {
    int x = 0, y = 0;

    static MapCell at(std::string_view key);  // "376,420"; a part that is no number is 0
    static MapCell of(const Json& pair);      // [376, 420], also as texts
    std::string key() const;
    Json pair() const { return Json::array({x, y}); }
    bool isOnMap() const;

    auto operator<=>(const MapCell&) const = default;
};

// The table "slgcommonconfig". Times are in seconds, costs in diamonds.
struct MapSettings {
    static MapSettings of(const Json& table);

    int64_t war_prepare_period = 0, war_last_period = 259200;  // of a declaration: until it counts, and how long then
    int64_t scout_period = 60;
    int64_t moving_time = 10;  // a cell, before the guild's technology
    int64_t fill_wall_hp_cost = 1000;
    int64_t half_troop_time_cost = 10;
    int64_t instant_end_wall_up_cd_cost = 1;    // a started minute
    int64_t instant_end_office_up_cd_cost = 1;  // a started minute
    int64_t max_attack_cnt = 10, max_scout_cnt = 10;
    int64_t buy_scout_coin = 10;
    std::array<int, 3> office_skill_open_lv{99, 99, 99};
    double blood_wall_recover_hp = 0.1, ruined_wall_recover_hp = 0.3;  // points of a hundred, in each period
    int64_t wall_recover_period = 60;
    int64_t attack_muster_prepare_time = 3600;
    int64_t defend_muster_wait_time = 36000;
    int64_t mon_attack_range = 600;  // a march to a monster takes less
};

// Whose a player is, or what he looks at. A kingdom is 1 to 4, and 0 for none.
struct MapSide {
    int category = 0;
    std::string guild;
};

// What an office gives once the world map is open.
struct OfficeGifts {
    double share = 0;        // of each main stat's growth
    double attack = 0;       // on top
    double criticalFix = 0;  // the first skill's share, again, for critical damage
    double suppression = 0;  // against lower offices
};

namespace MapRules {

inline constexpr int size = 500;
inline constexpr int64_t wholeWall = 10000, wholeHero = 10000;  // hit points, in hundredths of a percent
int64_t percentLeft(int64_t hp);                // whole, and neither 0 nor 100 of who is neither dead nor unhurt
inline constexpr int64_t dropsADay = 5;         // of monsters
inline constexpr int64_t scoutIsFresh = 86400;  // after its arrival
inline constexpr int mostTogether = 10;         // in a rally, or as reinforcements of a city
inline constexpr int defenceDecks = 5, deckSize = 5;
constexpr int openDefenceDecks(int vipLv) {
    return vipLv >= 8 ? 5 : vipLv >= 6 ? 4 : 3;
}

// "wood", "stone" and "iron" for offices and wall, "herb" for wounds.
inline constexpr std::array<std::string_view, 4> resources{"wood", "stone", "iron", "herb"};
bool isOre(std::string_view buildingType);
constexpr int64_t resourcesBought(int64_t playerLv) {  // of each kind, in one pack
    return playerLv * 10 + 1000;
}

// Cells lie on a grid: nobody marches across. `hurry` is the guild technology's share.
int64_t marchTime(const MapSettings&, MapCell from, MapCell to, double hurry = 0);
int64_t timeForACell(const MapSettings&, double hurry);
// Until a damaged wall is whole again.
int64_t wallRecovery(const MapSettings&, int64_t hp, bool isRuined);
// What one hero of a deck costs to heal; a deck costs the sum, rounded up.
double herbsOf(double fightPower, double fractionLeft);
int64_t startedMinutes(int64_t seconds);

// A guild mate's place is one's own side; so is a city of one's kingdom, but not its ores and monsters.
bool isOwnSide(const MapSide& player, std::string_view buildingType, const MapSide& place);

// Whether who marches there, or joins a rally, gives up his own city's peace: for attacks on other lords. Monsters and
// free ores don't end it, nor do reinforcements.
bool endsPeace(std::string_view buildingType, bool isHeld);

// Whether a city may stand there, whatever lies on it now.
bool isCitySite(MapCell);
// Free land, neutral or of one's lord's kingdom.
bool mayMoveTo(MapCell, std::string_view lord, int category, int lordCategory);

// What is left of each side's strength after a fight, from 0 to 1. The loser has nothing left; equal sides have
// neither, and the defender keeps his place.
struct Clash {
    double attacker = 0, defender = 0;
};
Clash clash(double attack, double defence);

// Wounded heroes mend by themselves at home; one without hit points is whole after so many seconds.
inline constexpr int64_t restOfAHero = 30 * 3600;
int64_t restedHero(int64_t hp, int64_t seconds);
// A wall's hit points so long after it was left with `hp`.
int64_t mendedWall(const MapSettings&, int64_t hp, bool isRuined, int64_t seconds);
// From an ore of such an hourly output. `loot` is the guild technology's share.
int64_t gathered(int64_t speed, double loot, int64_t seconds);

struct War {
    int64_t start = 0, ready = 0, end = 0;

    static War declaredAt(const MapSettings&, int64_t start);
    bool lastsAt(int64_t now) const { return now < end; }
    bool isPreparingAt(int64_t now) const { return now < ready; }
    bool allowsAttackAt(int64_t now) const { return lastsAt(now) && !isPreparingAt(now); }
};

// An office of such a level, by its row of "officeconfig".
OfficeGifts officeGifts(const MapSettings&, int lv, const Json& row);

}  // namespace MapRules
