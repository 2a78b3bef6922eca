#pragma once

#include "app/scenes/Fight/BattleStage.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/SkillWatch.h"

// A unit with 100 attack, 10,000 hit points and no defence, which stays where it is put: on any cell of the grid.
Fighter dummy(Cell, Json more = {}, std::string id = "M02");
// The same as a hero with all its slots open and no talent: `hero(13, {3, 2}, {{"star", 10}})`.
Fighter hero(int number, Cell = {3, 2}, Json more = {});

// A battle in which nobody acts until the test says so, and a hit takes exactly the attack less the defence. Both sides
// are in the order given.
//     SkillStage stage{{hero(7)}, {dummy({4, 2})}};
//     stage.cast("7_c");
//     EXPECT_DOUBLE_EQ(stage.lost(stage.enemy()), stage.value("7_c"));
class SkillStage : public BattleStage {
public:
    SkillStage();
    SkillStage(std::vector<Fighter> army, std::vector<Fighter> enemies, std::vector<Cell> obstacles = {});

    // Ends the battle before it, if any.
    void setUp(std::vector<Fighter> army, std::vector<Fighter> enemies, std::vector<Cell> obstacles = {},
               uint64_t seed = 1);

    void release(SkillId, BaseSoldier& caster = army());
    void cast(SkillId, BaseSoldier& caster = army());  // and plays it out
    void playOut(BaseSoldier& caster = army());        // until its cast, effects and bullets have ended

    static const SkillRecord& record(SkillId, BaseSoldier& caster = army());
    static double value(SkillId id, BaseSoldier& caster = army());  // its attack times the skill's rate
    static double lost(const BaseSoldier& unit) { return unit.hp - unit.curHp; }
    static std::vector<double> enemiesLost();  // rounded
    // All that buffs and talents can change of its stats, rounded.
    static std::vector<double> statsOf(const BaseSoldier&);

    // Since the set-up.
    std::map<std::pair<SkillId, SkillEvent>, int> events;
    std::vector<std::pair<BuffType, Weak<BaseSoldier>>> laid;
    std::set<GiftId> talentsRun;
    Callback<SkillEvent> onEvent;
};
