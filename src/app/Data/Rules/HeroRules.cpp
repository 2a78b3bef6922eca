/*
 * Computes hero stats, fight power and gear bonuses from levels, stages, stars and factor tables.
 * Factors::of looks up three multipliers, grown turns them and the growth into main stats, and
 * fightPower weighs finished stats into one number. For gear, the result of refineRate goes into
 * weaponPower or treasureBonus as a multiplier. The functions keep no state.
 */
#include "app/Data/Rules/HeroRules.h"

#include <numeric>

#include "app/Data/Rules/HFunc.h"

namespace HeroRules {
namespace {

constexpr int purpleStage = 4, goldStage = 10;

double levelFactor(const Json& bands, int level) {
    // Bands are keyed by a level, and the search goes down from the hero's own: level 25 tries
    // "25" to "16". The first hit is the highest band; without one the factor is 0.
    constexpr int bandWidth = 10;
    for (int64_t first = level; level - first < bandWidth; --first)
        if (const Json factor = bands[std::to_string(first)]; factor.exists()) return factor.toReal();
    return 0;
}

}  // namespace

int stageAdd(int stage) {
    if (stage < purpleStage || stage > maxStage) return 0;
    // The count restarts at each colour: stage 6 gives 2, stage 10 gives 0 and stage 12 gives 2.
    return stage - (stage < goldStage ? purpleStage : goldStage);
}

int stageNew(int stage) {
    if (stage < 1 || stage > maxStage) return 1;
    // Stages 1 to 4 are their own colour, 5 to 9 stay at 4, and 10 to 15 give 5.
    return stage < goldStage ? std::min(stage, 4) : 5;
}

Factors Factors::of(const Json& table, int level, int stage, int star) {
    return {levelFactor(table["card_lv_xishu"], level), table["card_stage_xishu"][std::to_string(stage)].toReal(),
            table["card_star_xishu"][std::to_string(star)].toReal()};
}

Stats grown(const Stats& growth, int level, const Factors& factors) {
    constexpr Stats start{{.attack = 2.8, .defence = 1.7, .hp = 10, .mdefence = 1.7}};
    Stats stats;
    for (const Stat stat : mainStats) {
        const double g = growth[stat];
        // The weights add up to 1. With growth 10, level 10 and all factors 1, this is 10, and
        // attack becomes 100 + 2.8 + 10 = 112.8.
        const double perLevel = g * 0.3 * factors.level + g * 0.3 * factors.stage + g * 0.4 * factors.star;
        stats[stat] = level * perLevel + start[stat] + level;
    }
    return stats;
}

int64_t fightPower(const Stats& total, double weaponAttack, const std::array<int, 3>& skillLevels) {
    // Each skill level is worth 4 points, and the sum is rounded down.
    return wholeOf(powerOf(total, weaponAttack) + std::accumulate(skillLevels.begin(), skillLevels.end(), 0.0) * 4);
}

int64_t weaponPower(double power, int level, int refineLevel, double refineRate) {
    // Each level adds one step more than the level before, and a hundred levels take 5050 steps.
    const double step = power * 0.4 * 100 / 5050;
    const double growth = step * (1.0 + level) * level / 2;
    // Refining scales the growth but not the flat part. Power 10 at level 100 grows by 400; with
    // rate 1 and no refine level that makes 502.8, rounded to 503.
    return std::max<int64_t>(HFunc::getSWNumber(growth * refineRate + 2.8 + level + refineLevel), 1);
}

int64_t treasureBonus(double offer, int level, double refineRate) {
    return HFunc::getSWNumber(level * offer * 0.4 * refineRate);
}

double refineRate(const Json& table, int refineLevel, int quality) {
    // The fallback of 1 leaves the bonus unscaled.
    return table[std::to_string(refineLevel)]["quality_" + std::to_string(quality)].toReal(1);
}

}  // namespace HeroRules
