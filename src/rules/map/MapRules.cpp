/*
 * The arithmetic of the world map: cells and their keys, marches, fights, recovery, gathering and
 * who may settle where. MapSettings::of lays a table over the default settings, and the functions
 * for times and walls work from the result. Hit points are counted in hundredths of a percent,
 * which is why factors of 100 turn up wherever they meet a percentage or a rate.
 */
#include "rules/map/MapRules.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

namespace {

// The whole text must be a number that fits an int. Empty text, "12a" or too many digits give 0,
// which as a coordinate lies off the map.
int numberIn(std::string_view text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? number : 0;
}

// Up to the next whole number, but for what binary fractions add.
int64_t roundedUp(double value) {
    // A value such as 3.0000000001, which should have been 3, stays 3 instead of becoming 4.
    return int64_t(std::ceil(value - 1e-9));
}

}  // namespace

MapCell MapCell::at(std::string_view key) {
    // The bounds keep substr within the text. Without a comma the whole key is read as x, and y
    // becomes 0.
    const size_t comma = std::min(key.find(','), key.size());
    return {numberIn(key.substr(0, comma)), numberIn(key.substr(std::min(comma + 1, key.size())))};
}

MapCell MapCell::of(const Json& pair) {
    return {int(pair[0].toInt()), int(pair[1].toInt())};
}

std::string MapCell::key() const {
    return std::to_string(x) + ',' + std::to_string(y);
}

bool MapCell::isOnMap() const {
    return x >= 1 && x <= MapRules::size && y >= 1 && y <= MapRules::size;
}

MapSettings MapSettings::of(const Json& table) {
    MapSettings settings;
    // The field's present value is passed as the fallback, so a key that the table lacks leaves
    // the default in place.
    const auto number = [&](int64_t& field, std::string_view key) { field = table[key].toInt(field); };
    number(settings.war_prepare_period, "war_prepare_period");
    number(settings.war_last_period, "war_last_period");
    number(settings.scout_period, "scout_period");
    number(settings.moving_time, "moving_time");
    number(settings.fill_wall_hp_cost, "fill_wall_hp_cost");
    number(settings.half_troop_time_cost, "half_troop_time_cost");
    number(settings.instant_end_wall_up_cd_cost, "instant_end_wall_up_cd_cost");
    number(settings.instant_end_office_up_cd_cost, "instant_end_office_up_cd_cost");
    number(settings.max_attack_cnt, "max_attack_cnt");
    number(settings.max_scout_cnt, "max_scout_cnt");
    number(settings.buy_scout_coin, "buy_scout_coin");
    number(settings.wall_recover_period, "wall_recover_period");
    number(settings.attack_muster_prepare_time, "attack_muster_prepare_time");
    number(settings.defend_muster_wait_time, "defend_muster_wait_time");
    number(settings.mon_attack_range, "mon_attack_range");
    settings.blood_wall_recover_hp = table["blood_wall_recover_hp"].toReal(settings.blood_wall_recover_hp);
    settings.ruined_wall_recover_hp = table["ruined_wall_recover_hp"].toReal(settings.ruined_wall_recover_hp);
    for (size_t i = 0; i < settings.office_skill_open_lv.size(); ++i) {
        int& level = settings.office_skill_open_lv[i];
        level = int(table["office_skill_open_lv"][i].toInt(level));
    }
    return settings;
}

int64_t MapRules::percentLeft(int64_t hp) {
    // Between nothing and whole, the rounded percentage is held to 1 to 99. A hero with 30 points
    // left shows 1 and not 0, and one that is barely hurt doesn't show as whole.
    return hp <= 0 || hp >= wholeHero ? std::max<int64_t>(hp, 0) / 100 : std::clamp<int64_t>((hp + 50) / 100, 1, 99);
}

bool MapRules::isOre(std::string_view buildingType) {
    return std::ranges::count(resources, buildingType) > 0;
}

// A hurry of 0.25 brings a moving_time of 10 down to 8.
int64_t MapRules::timeForACell(const MapSettings& settings, double hurry) {
    return roundedUp(double(settings.moving_time) / (1 + hurry));
}

int64_t MapRules::marchTime(const MapSettings& settings, MapCell from, MapCell to, double hurry) {
    // The way is measured along the two axes, without diagonals: from 3,5 to 7,2 it is 4 + 3 = 7
    // cells. The time for a cell is already rounded up, so rounding adds to every cell of the
    // march.
    return (std::abs(from.x - to.x) + std::abs(from.y - to.y)) * timeForACell(settings, hurry);
}

int64_t MapRules::wallRecovery(const MapSettings& settings, int64_t hp, bool isRuined) {
    const double rate = isRuined ? settings.ruined_wall_recover_hp : settings.blood_wall_recover_hp;
    if (rate <= 0 || hp >= wholeWall) return 0;
    // The time until the wall is whole, in full periods: at 4000 points and a rate of 2.5, the
    // missing 60 percent take 24 periods. The result is 0 for a whole wall and also for one that
    // has no recovery rate.
    return roundedUp((100 - double(hp) / 100) / rate) * settings.wall_recover_period;
}

double MapRules::herbsOf(double fightPower, double fractionLeft) {
    // The loss is what counts: a power of 50000 with 0.4 left takes 50 * 0.6 = 30.
    return fightPower / 1000 * (1 - fractionLeft);
}

int64_t MapRules::startedMinutes(int64_t seconds) {
    // 61 seconds count as 2 minutes, and a time already past as 0.
    return (std::max<int64_t>(seconds, 0) + 59) / 60;
}

bool MapRules::isOwnSide(const MapSide& player, std::string_view buildingType, const MapSide& place) {
    // Two players without a guild both have an empty name, which must not make them allies. The
    // test for a category above 0 does the same for cities.
    if (!player.guild.empty() && player.guild == place.guild) return true;
    return buildingType == "city" && player.category > 0 && player.category == place.category;
}

bool MapRules::endsPeace(std::string_view buildingType, bool isHeld) {
    return buildingType == "city" || (isHeld && isOre(buildingType));
}

bool MapRules::isCitySite(MapCell cell) {
    // One coordinate divisible by 4 is enough, so the sites form a grid of lines: 8,3 is one and
    // 7,3 is not.
    return cell.isOnMap() && (cell.x % 4 == 0 || cell.y % 4 == 0);
}

bool MapRules::mayMoveTo(MapCell cell, std::string_view lord, int category, int lordCategory) {
    // A category of 0 is open to every lord; any other must match his own.
    return lord.empty() && isCitySite(cell) && (category == 0 || category == lordCategory);
}

MapRules::Clash MapRules::clash(double attack, double defence) {
    const double stronger = std::max(attack, defence), weaker = std::min(attack, defence);
    // With no strength on either side the defender keeps everything, and the division below never
    // meets a zero.
    if (stronger <= 0) return {0, 1};
    // The loss grows with the square of the ratio: 100 against 60 leaves the winner sqrt(1 - 0.36)
    // = 0.8. Equal sides leave nothing to either.
    const double left = std::sqrt(1 - (weaker / stronger) * (weaker / stronger));
    return attack > defence ? Clash{left, 0} : Clash{0, left};
}

int64_t MapRules::restedHero(int64_t hp, int64_t seconds) {
    // Multiplying before dividing keeps the points of short rests, which a rate in whole points
    // per second would lose.
    return std::min(wholeHero, hp + std::max<int64_t>(seconds, 0) * wholeHero / restOfAHero);
}

int64_t MapRules::mendedWall(const MapSettings& settings, int64_t hp, bool isRuined, int64_t seconds) {
    const double rate = isRuined ? settings.ruined_wall_recover_hp : settings.blood_wall_recover_hp;
    if (rate <= 0) return hp;
    // Only completed periods mend the wall. With a period of 60, 150 seconds make 2 periods, and a
    // rate of 1.5 then gives 300 points.
    const int64_t periods = std::max<int64_t>(seconds, 0) / std::max<int64_t>(settings.wall_recover_period, 1);
    return std::min<int64_t>(wholeWall, hp + std::llround(double(periods) * rate * 100));
}

int64_t MapRules::gathered(int64_t speed, double loot, int64_t seconds) {
    // The speed is per hour, and loot is a share on top of it: 1000 with 0.15 for 1800 seconds
    // gives 1150 / 2 = 575. The tiny addition keeps a product just under a whole number from
    // losing one.
    return (speed + int64_t(loot * double(speed) + 1e-9)) * std::max<int64_t>(seconds, 0) / 3600;
}

MapRules::War MapRules::War::declaredAt(const MapSettings& settings, int64_t start) {
    const int64_t ready = start + settings.war_prepare_period;
    return {start, ready, ready + settings.war_last_period};
}

OfficeGifts MapRules::officeGifts(const MapSettings& settings, int lv, const Json& row) {
    // Each threshold opens its own gifts and those below it stay. The column office_add is used
    // twice, as the share from the first and as criticalFix from the second.
    const auto& opensAt = settings.office_skill_open_lv;
    OfficeGifts gifts;
    if (lv >= opensAt[0]) gifts.share = row["office_add"].toReal();
    if (lv >= opensAt[1]) {
        gifts.attack = row["office_realhurt"].toReal();
        gifts.criticalFix = row["office_add"].toReal();
    }
    // The table has this one in percent, and the gift is a fraction.
    if (lv >= opensAt[2]) gifts.suppression = row["office_suppress"].toReal() / 100;
    return gifts;
}
