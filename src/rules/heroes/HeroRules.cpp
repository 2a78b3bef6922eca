/*
 * Computes a hero's stats and fight power, and what levels and refining make of its weapon and
 * treasure. In setStats, growth by level, stage and star comes first, then the shares that
 * multiply it, then the flat amounts, and last the treasure. The hero's baby, eq_attack and
 * skLvArr are read there, so they must be filled in before the call.
 */
#include "rules/heroes/HeroRules.h"

#include <algorithm>
#include <numeric>

namespace HeroRules {
namespace {

constexpr int purpleStage = 4, goldStage = 10;

// Of the bands of ten levels that hold the level, the highest counts.
double levelFactor(const Json& bands, int level) {
    constexpr int bandWidth = 10;
    // Rows are keyed by the first level of their band. Searching downwards from level 25 tries the
    // keys 25 to 16, so the first row found is the one that starts highest.
    for (int64_t first = level; level - first < bandWidth; --first)
        if (const Json factor = bands[std::to_string(first)]; factor.exists()) return factor.toReal();
    return 0;
}

// The four main stats as growth alone gives them.
Stats grown(const Makings& hero, const Json& factors) {
    constexpr Stats start{{.attack = 2.8, .defence = 1.7, .hp = 10, .mdefence = 1.7}};
    const double ofLevel = levelFactor(factors["card_lv_xishu"], hero.level);
    // A stage or star above the highest takes the factor of the highest.
    const double ofStage = factors["card_stage_xishu"][std::to_string(std::min(hero.stage, maxStage))].toReal();
    const double ofStar = factors["card_star_xishu"][std::to_string(std::min(hero.star, maxStar))].toReal();
    Stats stats;
    for (const Stat stat : mainStats) {
        const double g = hero.growth[stat];
        // The weights add up to 1. With a growth of 10 and all three factors at 1, a level is
        // worth 10, and a hero of level 20 has an attack of 200 + 2.8 + 20 = 222.8.
        const double perLevel = g * 0.3 * ofLevel + g * 0.3 * ofStage + g * 0.4 * ofStar;
        stats[stat] = hero.level * perLevel + start[stat] + hero.level;
    }
    return stats;
}

MainStats worthOfPotential(const MainStats& points, const Json& mainTable) {
    return {.attack = points.attack * mainTable["understandin_attack"].toReal(),
            .defence = points.defence * mainTable["understandin_defence"].toReal(),
            .hp = points.hp * mainTable["understandin_hp"].toReal(),
            .mdefence = points.mdefence * mainTable["understandin_mdefence"].toReal()};
}

// All but treasure and weapon, and not rounded.
Stats ownStats(const Makings& hero, const Json& factorTable, const Json& mainTable) {
    const Stats growth = grown(hero, factorTable);
    const Stats flat = Stats{worthOfPotential(hero.potential, mainTable)} +
                       Stats{{.attack = hero.starFaces.attack, .hp = hero.starFaces.hp}} + hero.armor +
                       Stats{{.attack = hero.officeAttack}};
    // The loop overwrites the four main stats, so only the others survive from secondary. The
    // shares are added together and multiply growth alone: 200 with shares of 0.1, 0.05 and 0.05
    // becomes 240, and the flat amounts and the suit come on top unmultiplied.
    Stats stats = hero.secondary;
    for (const Stat stat : mainStats)
        stats[stat] = growth[stat] * (1 + hero.gems[stat] + hero.bonds[stat] + hero.officeShare) + flat[stat];
    return stats + hero.suit;
}

}  // namespace

// Counts from the first purple or gold stage: 6 and 12 both give 2, while 4 and 10 give 0.
int stageAdd(int stage) {
    if (stage < purpleStage || stage > maxStage) return 0;
    return stage - (stage < goldStage ? purpleStage : goldStage);
}

// Stages 5 to 9 keep colour 4, and 10 to 15 have colour 5. A stage out of range falls back to 1.
int stageNew(int stage) {
    if (stage < 1 || stage > maxStage) return 1;
    return stage < goldStage ? std::min(stage, 4) : 5;
}

void setStats(HeroAttributes& hero, const Makings& makings, const Json& factorTable, const Json& mainTable) {
    const Stats own = ownStats(makings, factorTable, mainTable);
    hero.attack = wholeOf(own.attack);
    hero.defence = wholeOf(own.defence);
    hero.hp = wholeOf(own.hp);
    hero.mdefence = wholeOf(own.mdefence);

    // The power comes from the unrounded stats, not from the whole numbers stored above, so small
    // fractions still count towards it.
    const Stats total = own + hero.baby;
    hero.critical_hit = total.critical_hit;
    hero.hit_right = total.hit_right;
    hero.hit_void = total.hit_void;
    hero.luck = total.luck;
    const double skillLevels = std::accumulate(hero.skLvArr.begin(), hero.skLvArr.end(), 0.0);
    hero.fightPower = wholeOf(powerOf(total, hero.eq_attack) + skillLevels * 4);
}

int64_t weaponPower(double power, int level, int refineLevel, double refineRate) {
    // Each level adds one step more than the level before, and a hundred levels take 5050 steps.
    const double step = power * 0.4 * 100 / 5050;
    // This is step times the sum of 1 to level. At level 100 the sum is 5050, which makes growth
    // exactly 40 times the power.
    const double growth = step * (1.0 + level) * level / 2;
    return std::max<int64_t>(nearestWhole(growth * refineRate + 2.8 + level + refineLevel), 1);
}

int64_t treasureBonus(double offer, int level, double refineRate) {
    return nearestWhole(level * offer * 0.4 * refineRate);
}

// A missing row or quality gives 1, which leaves the value it multiplies unchanged.
double refineRate(const Json& table, int refineLevel, int quality) {
    return table[std::to_string(refineLevel)]["quality_" + std::to_string(quality)].toReal(1);
}

}  // namespace HeroRules
