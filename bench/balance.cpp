// How often each hero's teams win among random teams of like level, stars and quality: `balance [DUELS [FIRST_SEED]]`.
// No hero's are to win under a quarter or over three quarters; the program fails when one's do.

#include <cstdio>

#include "BenchArena.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/draw/Pictures.h"

namespace {

// Also the number of places in lineUp(), so a larger team needs more cells there.
constexpr size_t teamSize = 5;
// fight() advances the battle by 30 steps a second, half the rate of BenchArena::frameTime. A duel
// still undecided after 240 seconds is a draw.
constexpr double step = 1.0 / 30, longestDuel = 240;
constexpr double crystalTime = 6, superSkillRest = 15;  // in seconds: of a side, and of a hero

using Team = std::vector<const CardModule*>;

// Both sides' records are read, so it holds a monster's members as well. Anger releases nothing.
Fighter fighterOf(const CardModule& card, const HeroOverrides& growth, Cell cell) {
    const HeroAttributes hero = card.getAttributes(growth, WithWeapon::no, {});
    // The attributes come without a weapon, so each hero gets a made-up one worth an eighth of his
    // attack: an attack of 800 gives 100, as eq_attack and as power alike.
    const double weapon = double(hero.attack) / 8;
    return {.cell = cell,
            .id = card.cid_,
            .hp = double(hero.hp),
            .attack = double(hero.attack),
            .range = hero.range,
            .atkCD = hero.atkCD,
            .speed = hero.speed,
            .more = {{"lv", hero.lv},
                     {"mlv", hero.lv},
                     {"stage", hero.stage},
                     {"star", hero.star},
                     {"defence", hero.defence},
                     {"mdefence", hero.mdefence},
                     {"critical_hit", hero.critical_hit},
                     {"hit_right", hero.hit_right + 60},
                     {"hit_void", hero.hit_void},
                     {"luck", hero.luck},
                     {"eq_attack", weapon},
                     {"power", weapon},
                     {"left_weapon", hero.left_weapon},
                     {"ctype", hero.ctype},
                     {"sex", hero.sex},
                     {"countryType", hero.countryType},
                     {"belong", hero.countryType},
                     {"base_anger", -1e9}}};
}

// Those of the shortest reach stand in front.
std::vector<Fighter> lineUp(Team team, const HeroOverrides& growth, SoldierGroupType side) {
    // Filled in this order: column 3, the front one, from its middle row outwards, then the
    // columns behind. A team may hold teamSize heroes at most, as there are no more places.
    constexpr Cell places[teamSize] = {{3, 2}, {3, 1}, {3, 3}, {2, 2}, {1, 2}};
    // Stable, so that heroes of equal reach keep the order in which they were dealt.
    std::ranges::stable_sort(team, {}, &CardModule::range_);
    std::vector<Fighter> fighters;
    for (size_t i = 0; i < team.size(); ++i) {
        // The enemy stands mirrored: column 1 becomes the last one and column 3 the third from the
        // end, while the rows stay.
        const int column = side == SoldierGroupType::Army ? places[i].x : Cell::columns + 1 - places[i].x;
        fighters.push_back(fighterOf(*team[i], growth, {column, places[i].y}));
    }
    return fighters;
}

// Each hero of the one meets one of its quality in the other.
std::array<Team, 2> deal(Team all, Random& random) {
    // The deck is this function's own copy, so the caller's stays whole for the next duel.
    random.shuffle(all);
    std::array<Team, 2> teams;
    // Needs a deck with at least five pairs of like quality, since back() must find a hero each
    // time.
    while (teams[0].size() < teamSize) {
        const CardModule* hero = all.back();
        all.pop_back();
        const auto peer = std::ranges::find(all, hero->qualification_, &CardModule::qualification_);
        // A hero without a peer is out of the deck already and just sits this duel out.
        if (peer == all.end()) continue;
        teams[0].push_back(hero);
        teams[1].push_back(*peer);
        all.erase(peer);
    }
    return teams;
}

// Whether the army wins; nothing for a draw.
std::optional<bool> fight(BenchArena& arena, Random& random) {
    FightDirector& director = the<FightDirector>();
    std::map<const BaseSoldier*, double> restsUntil;
    double nextCrystal[] = {random.real(0, crystalTime), random.real(0, crystalTime)};
    for (double time = 0; director.getIsFightState(); time += step) {
        // The empty result keeps a draw apart from a defeat of the army, which is false.
        if (time > longestDuel) return {};
        arena.step(step);
        for (const int side : {0, 1}) {
            if (time < nextCrystal[side] || director.getFightLayer()->fightNode().paused()) continue;
            Soldiers ready = side ? director.getLiveEnemyArr() : director.getLiveArmyArr();
            // Filters this side's list down to those who could release at this moment and have had
            // their rest. A hero not yet in restsUntil gets 0 there, so he is rested from the
            // start.
            std::erase_if(ready, [&](BaseSoldier* unit) {
                return unit->bCallSoldier || unit->getBShift() || unit->getAttackEventBlock() || unit->getBSilence() ||
                       time < restsUntil[unit] || !unit->getBaseSkill().checkMieAoRelease();
            });
            if (ready.empty()) continue;
            BaseSoldier* hero = random.pick(ready);
            hero->checkReleaseMie();
            restsUntil[hero] = time + superSkillRest;
            // Counted from the release, not from when the crystal was due. If it is due at 6 and
            // nobody is ready until 7.5, it stays due, and the next comes at 13.5.
            nextCrystal[side] = time + crystalTime;
        }
    }
    return !director.getLiveArmyArr().empty();
}

}  // namespace

int main(int count, char** arguments) {
    const uint64_t duels = count > 1 ? std::stoull(arguments[1]) : 2000,
                   first = count > 2 ? std::stoull(arguments[2]) : 1;
    BenchArena arena;
    the<Pictures>().lazy = true;
    std::vector<CardModule> cards;
    for (const auto& [cid, row] : the<DICT>().getAllBaseCard().members())
        if (cid != "31_card") cards.emplace_back(cid);
    Team all;
    // Pointers are taken only now that the vector is filled; while it grew, its cards could still
    // move.
    for (const CardModule& card : cards) all.push_back(&card);

    std::map<const CardModule*, std::array<int, 2>> tally;  // lost, won
    double seconds = 0;
    int draws = 0;
    // Level, stars and teams follow from the seed alone, so `balance 1 57` deals the teams of seed
    // 57 again.
    for (uint64_t seed = first; seed < first + duels; ++seed) {
        Random random(seed);
        const int level = int(random.between(20, 80));
        // Both teams share this growth. The division drops the remainder: level 47 gives stage 6.
        const HeroOverrides growth{.stage = 2 + level / 10, .star = int(random.between(3, 10)), .level = level};
        const std::array<Team, 2> teams = deal(all, random);
        arena.startBattle({.army = lineUp(teams[0], growth, SoldierGroupType::Army),
                           .waves = {{lineUp(teams[1], growth, SoldierGroupType::Enemy)}},
                           .seed = seed});
        const std::optional<bool> armyWon = fight(arena, random);
        seconds += the<FightDirector>().getFSTime();
        draws += !armyWon;
        // Draws are left out of the tally. The index is 1 when the side is the winner's: with
        // armyWon false, side 1 gives false == false, a win.
        for (size_t side = 0; armyWon && side < teams.size(); ++side)
            for (const CardModule* hero : teams[side]) ++tally[hero][*armyWon == (side == 0)];
    }

    bool fair = true;
    // A hero gets an entry only by a decided duel, so played is never 0.
    for (const auto& [hero, results] : tally) {
        const int played = results[0] + results[1];
        const double share = double(results[1]) / played;
        // Judged by the exact share, not the rounded one printed: 0.754 shows as 75 % and still
        // fails.
        fair = fair && share >= 0.25 && share <= 0.75;
        std::printf("%-8s %-16s quality %d: %3.0f %% of %d\n", hero->cid_.c_str(), hero->name_.c_str(),
                    hero->qualification_, share * 100, played);
    }
    std::printf("%.0f seconds a duel, %d draws\n", seconds / double(duels), draws);
    return fair ? 0 : 1;
}
