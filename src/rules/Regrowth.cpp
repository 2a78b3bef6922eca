/*
 * Works out what time gives back to the player: counts that regrow, and the free meals. The
 * `of...` functions read a period and a cap from the configuration, and `catchUp` applies them to
 * a count that the caller keeps. The two `Meal` functions compare an hour with each meal's opening
 * and closing hour and with the list of claimed names. None of this reads a clock; the time is
 * passed in.
 */
#include "rules/Regrowth.h"

#include <algorithm>
#include <map>

namespace {

// In the order of the day: `Meal::at` relies on it to find the coming meal, and `Meal::missed` to
// find the earliest.
constexpr std::string_view meals[]{"lunch", "supper", "late_supper"};
constexpr int endOfNight = 5;  // until this hour, all meals count as past

bool isClaimed(const Json& claimed, std::string_view meal) {
    return std::ranges::any_of(claimed.items(), [meal](const Json& name) { return name.toText() == meal; });
}

// The thresholds are texts in the table, and the map sorts them as numbers; as texts, "10" would
// come before "9". With caps 5 from level 1 and 8 from level 20, level 15 gets 5 and level 20 gets
// 8.
int64_t starStaminaCap(const Json& capsByLevel, int level) {
    std::map<int64_t, int64_t> capFromLevel;
    for (const auto& [threshold, cap] : capsByLevel.members()) capFromLevel[Json(threshold).toInt()] = cap.toInt();
    if (capFromLevel.empty()) return 1;
    // The first threshold above the level; the one before it is the one reached. A level below
    // them all gets the lowest threshold's cap.
    const auto above = capFromLevel.upper_bound(level);
    return (above == capFromLevel.begin() ? above : std::prev(above))->second;
}

}  // namespace

Regrowth Regrowth::ofStamina(const Json& mainConfig) {
    return {mainConfig["stamina_gap"].toInt(), mainConfig["max_stamina"].toInt()};
}

Regrowth Regrowth::ofTickets(const Json& mainConfig) {
    return {mainConfig["ticket_gap"].toInt(), mainConfig["max_ticket"].toInt()};
}

Regrowth Regrowth::ofSkillPoints(const Json& mainConfig, int vipLevel) {
    // The period depends on the VIP level, while the cap is the same for everyone.
    return {mainConfig["skill_point_vip_cd"][std::to_string(vipLevel)].toInt(), maxSkillPoints};
}

Regrowth Regrowth::ofStarStamina(const Json& mainConfig, int playerLevel) {
    return {mainConfig["star_stamina_gap"].toInt(), starStaminaCap(mainConfig["max_star_stamina_lv"], playerLevel)};
}

// With period 300, cap 100, count 90, `lastStep` 1000 and `now` 1700, two steps are due: the count
// becomes 92, `lastStep` 1600, and the next step is 200 seconds away.
int64_t Regrowth::catchUp(int64_t& count, int64_t& lastStep, int64_t now) const {
    // Also guards the division below against a zero period and the `clamp` against an upper bound
    // under 0. `lastStep` stays as it is while the count is full, so time spent full counts as
    // growth unless the caller sets it anew when the count drops.
    if (period <= 0 || count >= cap) return idle;
    // The lower bound keeps a `now` before `lastStep` from taking anything away.
    const int64_t steps = std::clamp<int64_t>((now - lastStep) / period, 0, cap - count);
    count += steps;
    // Moves on by the steps taken and not to `now`, or the part of a period already waited would
    // be lost at each call.
    lastStep += steps * period;
    return count >= cap ? idle : lastStep + period - now;
}

// A meal is served from its first hour up to, but not including, its second. With lunch from 12 to
// 14, hour 13 gives lunch as ready, or supper as coming once lunch is claimed. After the last meal
// has closed, the answer is none.
Meal Meal::at(const Json& mainConfig, int hour, const Json& claimed) {
    for (size_t i = 0; i < std::size(meals); ++i) {
        const Json hours = mainConfig[meals[i]];
        if (hour < hours[0].toInt()) return {false, meals[i]};
        if (hour >= hours[1].toInt()) continue;
        // The remainder wraps around, so a claimed late supper points to the next day's lunch.
        return isClaimed(claimed, meals[i]) ? Meal{false, meals[(i + 1) % std::size(meals)]} : Meal{true, meals[i]};
    }
    return {};
}

// The closing hour itself already counts as past. Before `endOfNight` the hours aren't compared at
// all, so at 3 the first unclaimed meal is the answer.
Meal Meal::missed(const Json& mainConfig, int hour, const Json& claimed) {
    for (const std::string_view meal : meals)
        if ((hour < endOfNight || hour >= mainConfig[meal][1].toInt(24)) && !isClaimed(claimed, meal))
            return {true, meal};
    return {};
}
