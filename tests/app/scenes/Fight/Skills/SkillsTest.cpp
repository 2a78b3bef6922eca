// The skills' machinery: the catalogue and its tables, slots, target areas, events and triggers.

#include <gmock/gmock.h>

#include "app/Data/Heroes/CardModule.h"
#include "app/scenes/Fight/Buff/BaseBuff.h"
#include "app/scenes/Fight/Skill/CfgSkill.h"
#include "app/scenes/Fight/Skill/SkSoldierShift.h"
#include "app/scenes/Fight/Skills/SkillStage.h"
#include "app/scenes/Fight/Soldier/CallSoldier.h"

using namespace testing;

namespace {

using enum BuffType;

TEST(SkillTables, ARowAdjustsTheBuiltInValuesButGivesNoBuff) {
    TestStage stage;
    // The table must be in place before the lookups below, which merge its rows into the built-in
    // records.
    stage.setTable("skillconfig", R"({"1_a": {"baseValue": 1.5, "buffTime": 4}, "2_a": {"segrate": 0.5},
                                      "5_c": {"buffId": 1, "buffTime": 3}})");
    const SkillRecord adjusted = *CfgSkill::getSkCfgById("1_a");
    EXPECT_EQ(adjusted.baseValue, 1.5);
    // The row doesn't name this column, so the built-in value stays.
    EXPECT_EQ(adjusted.grow, 0.005);
    EXPECT_EQ(adjusted.buff->buffTime, 4);
    EXPECT_FALSE(adjusted.barrier) << "a row without the column switches it off";
    EXPECT_TRUE(CfgSkill::getSkCfgById("1_b")->barrier) << "without a row it stays";
    EXPECT_EQ(CfgSkill::getSkCfgById("2_a")->buff->baseValue, 0.08);
    EXPECT_EQ(CfgSkill::getSkCfgById("2_a")->buff->grow, 0);
    // Skill 5_c has no buff of its own, and the row's buffId and buffTime don't create one.
    EXPECT_FALSE(CfgSkill::getSkCfgById("5_c")->buff);
    EXPECT_FALSE(CfgSkill::getSkCfgById("44_a"));
}

TEST(SkillSlots, OpenByStageAndTakeTheirLevels) {
    // The values all differ, so each level found below tells where it came from: 5, 6 and 7 from
    // the skills, 20 from `lv`, 30 from `mlv`.
    const Json levels{{"skLvArr", {{"skill1", 5}, {"skill2", 6}, {"skill3", 7}}}, {"lv", 20}, {"mlv", 30}};
    SkillStage stage{
        {hero(1, {1, 1}, levels.with("stage", 1)), hero(1, {2, 1}, levels.with("stage", 3)), hero(1, {3, 1}, levels)},
        {hero(1, {7, 1}, levels), dummy({8, 1})}};
    // 0 for a slot that isn't open.
    const auto levelsOf = [](BaseSoldier& unit) {
        std::vector<int> found;
        // Two cases are kept apart: a unit without the skill gives a null pointer and adds
        // nothing, while a closed slot gives a record with an empty id and adds 0.
        for (const SkillSlot slot : {SkillSlot::Kong, SkillSlot::Sha, SkillSlot::Mie, SkillSlot::Ao})
            if (const SkillRecord* skill = unit.getBaseSkill().getSkill(slot))
                found.push_back(skill->skId.empty() ? 0 : skill->lv);
        return found;
    };
    EXPECT_THAT(levelsOf(stage.army(0)), ElementsAre(0, 0, 7, 20));
    EXPECT_THAT(levelsOf(stage.army(1)), ElementsAre(0, 6, 7, 20));
    EXPECT_THAT(levelsOf(stage.army(2)), ElementsAre(5, 6, 7, 20));
    EXPECT_THAT(levelsOf(stage.enemy(0)), ElementsAre(30, 30, 30, 30)) << "a wave's hero has all at its own level";
    EXPECT_THAT(levelsOf(stage.enemy(1)), IsEmpty());
    const SkillRecord& super = stage.record("1_c", stage.enemy());
    // Level 1 has the base value alone, so level 30 adds the growth 29 times.
    EXPECT_DOUBLE_EQ(super.valueRate, super.baseValue + 29 * super.grow);
}

TEST(SkillSlots, ThePlayersJointSkillHasTheLevelThatHisCardShows) {
    TestStage stage;
    CardModule card("1_card");
    card.update(Json::parse(R"({"lv": 40, "skill_system": [{"sk_id": "1_c", "lv": 7}, {"sk_id": "1_d", "lv": 9}]})"));
    // The two skills that the card doesn't list count as level 1, and the joint skill takes its
    // listed 9, not the card's level of 40.
    EXPECT_THAT(CardInfo::ofCard(card).skLvArr, ElementsAre(1, 1, 7, 9));
}

TEST(SkillChances, AddUpByTheKindOfSkill) {
    SkillStage stage{{hero(1)}, {dummy({4, 2})}};
    BaseSkill& skills = stage.army().getBaseSkill();
    skills.addRealBuffRate(0.1);
    skills.addMieAoBuffRateAdd(0.2);
    // The bonuses are added together and then scale the skill's own rate: 0.35 × (1 + 0.1 + 0.2) =
    // 0.455. The second bonus doesn't apply to an "a" skill, which gets 0.35 × 1.1 = 0.385.
    EXPECT_DOUBLE_EQ(skills.getRealBuffRate({.skId = "1_c", .buffRate = 0.35}), 0.455);
    EXPECT_DOUBLE_EQ(skills.getRealBuffRate({.skId = "1_a", .buffRate = 0.35}), 0.385);
    // Far more than the rate can lose, to show that it stops at 0 instead of turning negative.
    skills.addBuffRateBySkType(SkillSlot::Sha, -5);
    EXPECT_EQ(stage.record("1_b").buffRate, 0);

    skills.addShaSkOdds(0.125);
    EXPECT_DOUBLE_EQ(skills.getRealShaSkOdds(), stage.record("1_b").odds + 0.125);
    // The lock overrides the skill's odds and the bonus alike.
    skills.setShaSkOddsLock(true);
    EXPECT_EQ(skills.getRealShaSkOdds(), 0);
}

TEST(SkillChances, ABadBuffNeedsARateAndTenLevelsMakeItSure) {
    // Against a skill of level 45 the first enemy is ten levels lower and the second nine, one on
    // each side of the limit.
    SkillStage stage{{hero(1)}, {dummy({4, 2}, {{"mlv", 35}}), dummy({3, 1}, {{"mlv", 36}})}};
    SkillRecord skill = stage.record("1_a");
    skill.setSkillData(45);
    // The battle isn't reset between calls, so a stun from one call can still be there in the
    // next. The rates must be tried from the weakest to the strongest.
    const auto stunned = [&](std::optional<double> rate) {
        skill.buffRate = rate;
        stage.army().getBaseSkill().triggerSkill(skill, "BUFF");
        return std::pair(stage.enemy(0).buffList.isHeld(), stage.enemy(1).buffList.isHeld());
    };
    // Without a rate even ten levels don't help. A rate of 0 is enough for the enemy ten levels
    // lower but not for the other, and 2 is sure for both.
    EXPECT_EQ(stunned({}), std::pair(false, false));
    EXPECT_EQ(stunned(0), std::pair(true, false));
    EXPECT_EQ(stunned(2), std::pair(true, true));
}

TEST(SkillEvents, AnEffectOutlivesItsCasterButNotTheFight) {
    // The second unit keeps the army alive when the caster is killed, so that the fight goes on
    // and the effect can land.
    SkillStage stage{{hero(3), dummy({1, 1})}, {dummy({7, 2})}};
    stage.release("3_b");
    stage.playUntil([&] { return stage.isOpen<SpecialSkEffect>(); });
    stage.army().kill();
    stage.playOut();
    EXPECT_DOUBLE_EQ(stage.lost(stage.enemy()), stage.value("3_b"));

    stage.setUp({hero(3)}, {dummy({7, 2})});
    stage.release("3_c");
    stage.playUntil([&] { return stage.isOpen<SpecialSkEffect>(); });
    // Here the only enemy dies while the effect is in flight, so the wave is over and the attack
    // event must not come.
    stage.enemy().kill();
    stage.playOut();
    EXPECT_EQ((stage.events[{"3_c", SkillEvent::attack}]), 0);
}

TEST(SkillEvents, ABlowPassesOverWhoHasJustLeftTheField) {
    SkillStage stage{{dummy({3, 2})}, {hero(7, {7, 2})}};
    BaseSoldier& summon = CallSoldier::showSoldier({stage.army().getFightFactor().getModuleData(), stage.army()});
    stage.director().resetArmyArr(summon);
    // A hundred times the 10,000 hit points of the unit it is made from, so a blow that counted
    // would show as a death. The heal is there to show that it passes without harm too.
    summon.underSkAtk(stage.enemy(), {.attack = 1e6});
    summon.underBuffAtk(1e6, nullptr);
    summon.recoverHp(100);
    EXPECT_FALSE(summon.getBDead());
}

TEST(SkillEvents, ACastThatIsCutShortShowsItsCasterWhereHeIs) {
    SkillStage stage{{hero(5)}, {dummy({7, 3})}};
    BaseSoldier& caster = stage.army();
    stage.release("5_c");
    // Interrupts the cast at its most delicate moment, while the caster is hidden.
    stage.playUntil([&] { return !caster.visible; });
    caster.doEvent(SoldierEvent::tostop);
    EXPECT_TRUE(caster.visible);
    EXPECT_LT(caster.z, designSize.height);
    // He stays in row 3, the target's, where the cast had brought him, and doesn't return to his
    // starting cell {3, 2}.
    EXPECT_EQ(caster.cell(), (Cell{1, 3}));

    stage.cast("5_c");
    // Losses add up from the set-up on, so a single value also proves that the interrupted cast
    // did no damage.
    EXPECT_DOUBLE_EQ(stage.lost(stage.enemy()), stage.value("5_c")) << "the next cast counts from its first event";
}

// Enemies by their place in the director's list; 9 is the obstacle.
std::vector<int> places(const Soldiers& units) {
    const Soldiers enemies = the<FightDirector>().getEnemyArr();
    std::vector<int> found;
    for (const BaseSoldier* unit : units)
        found.push_back(unit->isHinder() ? 9 : int(std::ranges::find(enemies, unit) - enemies.begin()));
    return found;
}

TEST(TargetAreas, CoverTheirCells) {
    //  row 3   . . . . 4 5
    //  row 2   . 0 . A 1 2 . 3
    //  row 1   . . . 6 9
    std::vector<Fighter> enemies;
    // The order of this list gives the digits in the drawing above.
    for (const Cell cell : {Cell{2, 2}, {5, 2}, {6, 2}, {8, 2}, {5, 3}, {6, 3}, {4, 1}}) enemies.push_back(dummy(cell));
    SkillStage stage{{hero(1, {4, 2})}, enemies, {{5, 1}}};
    SkillRangeFunc& range = stage.army().getSkRangeFunc();
    // All the calls run here, before the flag and the facing change below. The row and column
    // searches pass over the obstacle, while the patterns around a cell include it: the 3 by 3
    // cells about {4, 2} hold 1, 4, 6 and 9. The order of the units is compared as well.
    const std::pair<Soldiers, std::vector<int>> cases[] = {
        {range.getAllOPPLiveArrWithMyPosInYLine(2), {1, 2}},
        {range.getAllOPPLiveArrWithMyPosInYLine(), {1, 2, 3}},
        {range.getOppLiveInSoldierLine(), {0, 1, 2, 3}},
        {range.getAllOPPLiveArrWithMyPosInYX(1, 1), {1, 4, 6}},
        {range.getFrontAtkArr(4), {3}},
        {range.getFrontAtkArr(6), {}},
        {range.getRowOppArr(6), {2, 5}},
        {range.get4DirectionsArr(), {1, 6}},
        {range.get4DirectionsArr(SkillRangeFunc::Arms::far), {0, 1, 2, 6}},
        {range.getNear3p3Arr(), {1, 4, 6, 9}},
        {range.getNear1RectOppArr(Cell{5, 2}), {2, 4, 9}},
        {range.getFrontVShapeArr(), {1, 2, 4, 6, 9}},
        {range.getFrontNumLineArr(2, 3), {4, 5}},
        {range.get23OppArrBySoldier(stage.enemy(1)), {1, 2, 4, 5, 9}},
        {range.get23OppArrByVp({5, 2}), {1, 4, 6, 9}},
        {range.getAllOPPLiveArrMaxInLine().units, {0, 1, 2, 3}},
        {{range.getLineNearestSoldier(), range.getLineFarestSoldier(), range.getMinHPOPPPerson()}, {1, 3, 6}},
        {range.getNumOpp(7), {0, 1, 2, 3, 4, 5, 6}},
        {range.getAllOPPAnotherDimension().rest, {3, 4, 5, 6}},
    };
    for (size_t i = 0; i < std::size(cases); ++i) EXPECT_EQ(places(cases[i].first), cases[i].second) << "case " << i;

    range.setBContainHinder(true);
    // With the flag set, a column search finds the obstacle too: column 5 holds 1, 4 and 9.
    EXPECT_THAT(places(range.getRowOppArr(5)), ElementsAre(1, 4, 9));
    // Turned to the left, he has only the enemy at {2, 2} before him.
    stage.army().setReverse({0, 0});
    EXPECT_THAT(places(range.getAllOPPLiveArrWithMyPosInYLine()), ElementsAre(0));
    // A place outside the grid has no cells around it, and the search must come back empty.
    stage.army().pos = {10, 700};
    EXPECT_THAT(range.getNear3p3Arr(), IsEmpty());
}

TEST(TargetAreas, PickByStatsAndByChance) {
    SkillStage stage{{hero(1)},
                     {dummy({7, 1}, {{"hp", 500}, {"defence", 9}}), dummy({7, 2}, {{"attack", 300}, {"mdefence", 9}})},
                     {{5, 2}}};
    SkillRangeFunc& range = stage.army().getSkRangeFunc();
    // Sets the two measures of hit points against each other: the first enemy has the lower
    // maximum, 500 against 10,000, and the second the lower current value, 400 against 500.
    stage.enemy(1).setCurrentHp(400);
    // Even with obstacles allowed, none of the choices by stats below may return one.
    range.setBContainHinder(true);
    EXPECT_THAT(places({range.getMinHPOPPPerson(), range.getOPPMinCurHpSolder(), range.getMaxAttackPerson(),
                        range.getMinDefendSoldier(), range.getMinMDefendSoldier(), range.getMinHpNumOpp(1).at(0)}),
                ElementsAre(0, 1, 1, 1, 0, 1));

    range.setBContainHinder(false);
    std::set<std::vector<int>> drawn;
    for (int i = 0; i < 60; ++i) drawn.insert(places(range.getRandomNumSoldier(2)));
    // Asked for two, the draw may give only one, but never the same unit twice. Sixty draws are
    // meant to show each of the four outcomes, both orders of the pair included.
    EXPECT_EQ(drawn, (std::set<std::vector<int>>{{0}, {0, 1}, {1}, {1, 0}}));
    const std::vector<Cell> cells = SkillRangeFunc::getRandomPos(18);
    // The 18 cells are all different and lie in the first six columns, so with three rows they
    // fill that half completely.
    for (const Cell cell : cells) EXPECT_TRUE(cell.x <= 6 && std::ranges::count(cells, cell) == 1);
}

TEST(TargetAreas, ABigBossIsFourUnitsInAPatternButOneInABandAndIsNeverMoved) {
    SkillStage stage{{hero(1, {6, 2})}, {dummy({7, 1}), dummy({8, 2}, {}, "s06")}};
    // Moved out of the pattern's reach, so the four entries counted next can only be the boss.
    stage.enemy(0).pos = FightData::getRealPos({2, 1});
    SkillRangeFunc& range = stage.army().getSkRangeFunc();
    EXPECT_THAT(range.getNear3p3Arr(Cell{7, 2}), SizeIs(4));
    EXPECT_THAT(range.getAllOPPLiveArrWithMyPosInYX(3, 1), SizeIs(1));
    // Lines up the ordinary enemy, which goes from {2, 1} to {9, 2}, while the boss stays on {8,
    // 2}.
    range.setSolderInLine({&stage.enemy(0), &stage.enemy(1)}, {});
    EXPECT_EQ(stage.enemy(0).cell(), (Cell{9, 2}));
    EXPECT_EQ(stage.enemy(1).cell(), (Cell{8, 2}));
}

// Asking isn't free of effects: a true answer is a release, which starts the rest and counts
// towards the limit. The order of the calls in a test therefore matters.
bool fires(BaseSoldier& unit, KongSkillType trigger, double param = 0) {
    return unit.getBaseSkill().checkKongSkRelease(trigger, param);
}

TEST(KongTriggers, RestAfterEachReleaseAndRunOut) {
    SkillStage stage{{hero(1)}, {dummy({6, 2})}};
    BaseSoldier &hero = stage.army(), &foe = stage.enemy();
    foe.addBuff({AtkUp, 999});
    EXPECT_FALSE(fires(hero, KongSkillType::Listen)) << "three cells away";
    stage.put(foe, {5, 2});
    // The enemy is near enough now, but this hero listens for nearness, so a change of hit points
    // doesn't set the skill off.
    EXPECT_FALSE(fires(hero, KongSkillType::HpChange));
    for (int release = 1; release <= 3; ++release) {
        EXPECT_TRUE(fires(hero, KongSkillType::Listen)) << release;
        // The rest must not depend on the unit's actions, or cancelling them would end it early or
        // keep it from ending.
        hero.cancelActions();  // as the walk into a wave does
        // 58 frames of 0.25 seconds make 14.5, still within the rest. The 0.6 that follow bring it
        // to 15.1, when the skill is ready again.
        for (int second = 0; second < 58; ++second) stage.frame(0.25);
        EXPECT_FALSE(fires(hero, KongSkillType::Listen));
        stage.wait(0.6);
    }
    // Ready by time, but the three releases are used up.
    EXPECT_FALSE(fires(hero, KongSkillType::Listen));
}

TEST(KongTriggers, ADeathKeepsTheLock) {
    SkillStage stage{{hero(6), dummy({1, 1})}, {dummy({8, 1})}};
    BaseSoldier& hero = stage.army();
    stage.enemy().setCurrentHp(3000);
    EXPECT_TRUE(fires(hero, KongSkillType::Listen)) << "who is in neither its row nor its column counts as near";
    hero.kill();
    hero.revive();
    // Twelve seconds after the revival the skill is still resting, so neither death nor return has
    // cleared the lock.
    for (int i = 0; i < 48; ++i) stage.frame(0.25);
    EXPECT_FALSE(fires(hero, KongSkillType::Listen));
}

TEST(KongTriggers, HitPointsAndTurns) {
    SkillStage stage{{hero(2), hero(7, {3, 1})}, {dummy({7, 2})}};
    // Of 10,000 hit points, 4,100 is still too many and 3,900 low enough, which puts the limit
    // between 39 and 41 percent.
    stage.army().setCurrentHp(4100);
    EXPECT_FALSE(fires(stage.army(), KongSkillType::HpChange));
    stage.army().setCurrentHp(3900);
    EXPECT_TRUE(fires(stage.army(), KongSkillType::HpChange));
    EXPECT_FALSE(fires(stage.army(), KongSkillType::HpChange)) << "once in a battle";

    const int step = stage.record("7_a", stage.army(1)).CDStep;
    // One turn short of the skill's step gives nothing, the exact step releases it.
    EXPECT_FALSE(fires(stage.army(1), KongSkillType::CDStep, step - 1));
    EXPECT_TRUE(fires(stage.army(1), KongSkillType::CDStep, step));
}

TEST(KongTriggers, ATurnThatPassesInSilenceIsMadeUpFor) {
    Fighter wall = dummy({4, 2});
    // Enough hit points to outlast all the turns counted below at 100 a blow.
    wall.hp = 1'000'000;
    SkillStage stage{{hero(7)}, {wall}};
    BaseSoldier& unit = stage.army();
    unit.addBuff({BuffType::Silence, 1000});
    // The stage locks attacks, but here the unit has to take its turns by itself.
    unit.setAtkUpdateLock(false);
    // One more than the step, so the turn that should have released the skill has passed under the
    // silence.
    const int turns = stage.record("7_a").CDStep + 1;
    stage.playUntil([&] { return stage.lost(stage.enemy()) >= 100 * turns; });
    unit.buffList.removeAllBuff();
    // Time for one more attack, at which the missed release is made up for, exactly once.
    stage.wait(unit.getFightFactor().getRealAtkCD() + 1);
    EXPECT_EQ((stage.events[{"7_a", SkillEvent::start}]), 1);
}

TEST(KongTriggers, Hero17RisesOnTheGridAndThreeTimesAtMost) {
    SkillStage stage;
    std::set<int> rises;
    // The number of revivals depends on chance, so sixteen seeds are played to meet every outcome.
    for (uint64_t seed = 1; seed <= 16; ++seed) {
        stage.setUp({hero(17, {3, 2}, {{"star", 5}}), dummy({1, 1})}, {dummy({7, 2})}, {}, seed);
        BaseSoldier& unit = stage.army();
        // Dies to the left of the grid, and must rise on its nearest cell, in column 1 of the same
        // row.
        unit.pos.x = -200;
        int count = 0;
        // Each round is one revival followed by another death. The bound of 9 only keeps a hero
        // who could always return from looping for ever.
        for (unit.kill(); unit.getCanRevive() && count < 9; unit.kill(), ++count) {
            unit.getBaseSkill().doRevive();
            EXPECT_EQ(unit.cell(), (Cell{1, 2}));
            EXPECT_DOUBLE_EQ(unit.getHpPer(), stage.record("17_a").valueRate);
        }
        rises.insert(count);
    }
    // Across these seeds he always rises at least once and never more than three times.
    EXPECT_THAT(rises, ElementsAre(1, 2, 3));
}

TEST(SuperSkills, SomeWaitUntilTheyWouldReachSomebody) {
    SkillStage stage{{hero(2), hero(7, {3, 1}), hero(5, {1, 1})}, {dummy({7, 2})}};
    const auto ready = [&] {
        std::vector<bool> all;
        for (BaseSoldier* unit : stage.director().getArmyArr()) all.push_back(unit->getBaseSkill().checkMieAoRelease());
        return all;
    };
    // Only the third hero needs nobody within reach. The other two get an enemy in range in turn,
    // by the moves below.
    EXPECT_THAT(ready(), ElementsAre(false, false, true));
    stage.put(stage.enemy(), {6, 3});
    EXPECT_THAT(ready(), ElementsAre(true, false, true));
    stage.put(stage.enemy(), {2, 2});
    EXPECT_THAT(ready(), ElementsAre(false, true, true));
}

TEST(LeaderShots, LandAWholeHitAndThenTheSegmentsUntilTheTargetDies) {
    // The second enemy keeps the wave going after the first has died.
    SkillStage stage{{dummy({3, 2}, {}, "a04")}, {dummy({6, 2}), dummy({9, 1})}};
    BaseSoldier& foe = stage.enemy();
    const auto shoot = [&] {
        stage.army().underAtker = foe;
        stage.army().doEvent(SoldierEvent::toattack);
        stage.wait(1.6);
    };
    shoot();
    // The whole hit of 100 comes first, then three segments that grow from 40 to 48, 233 in all.
    EXPECT_DOUBLE_EQ(stage.lost(foe), 100 + 40 + 45 + 48);

    // Less than the first hit takes, so the target is dead before the segments. A single attack
    // sound proves that they were dropped.
    foe.setCurrentHp(50);
    stage.audio().effects.clear();
    shoot();
    EXPECT_EQ(
        std::ranges::count_if(stage.audio().effects, [](const auto& sound) { return sound.ends_with("Atk.mp3"); }), 1);
}

TEST(Forms, EndWithTheirBonusesAndAllBuffs) {
    SkillStage stage{{hero(37)}, {dummy({8, 2})}};
    BaseSoldier& unit = stage.army();
    int ends = 0;
    unit.getSkSoldierShift().playShift(3);
    unit.getSkSoldierShift().atFormEnd([&] { ++ends; });
    // No time passes before the form ends, so the buff can't have run out by itself when the list
    // is found empty.
    unit.addBuff({AtkUp, 99, 0.5});
    EXPECT_EQ(unit.armature->id(), "37C3");
    EXPECT_EQ(unit.atkRange, 2);

    unit.getSkSoldierShift().shapeBack();
    // The second call finds no form to end and must not run the callback again.
    unit.getSkSoldierShift().shapeBack();
    EXPECT_EQ(unit.armature->id(), "37");
    EXPECT_EQ(unit.atkRange, 1);
    EXPECT_EQ(ends, 1);
    EXPECT_THAT(unit.buffList.getAllBuff(), IsEmpty());
}

}  // namespace
