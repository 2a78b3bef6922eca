// What single units do: reach, search, strike, take harm, and release their super skills.

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/BattleStage.h"
#include "app/scenes/Fight/FightCommon/Stats/FightHurtRecord.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/LeaderAi.h"
#include "app/scenes/Fight/Soldier/Pet.h"

using namespace testing;

namespace {

// It outlasts any test, and as good as stays where it is.
Fighter post(Cell cell, std::string id = "M02") {
    // With no attack of its own, a post doesn't disturb the losses that a test measures on the
    // other side.
    return {.cell = cell, .id = std::move(id), .hp = 1e6, .attack = 0, .speed = 0.01};
}

// Unlike a post it keeps the default attack and speed of a Fighter, so it walks to its foe and
// strikes.
Fighter walker(Cell cell, std::string id = "M02") {
    return {.cell = cell, .id = std::move(id), .hp = 1e6};
}

// Hits take exactly the attack.
struct ExactBattle : BattleStage {
    // Chance is switched off before the start, so that no roll changes a blow. The second wave
    // holds one lone post: once the first wave is dead the battle goes on, and tests can wait for
    // FightState::fight to come again.
    ExactBattle(std::vector<Fighter> army, WavePlan wave, DungeonType mode = DungeonType::Time) {
        withoutChance();
        start({.army = std::move(army), .waves = {wave, {{post({9, 1})}}}, .mode = mode});
    }

    // Returns the seconds until the next loss of hit points, counted from the call. Two calls in a
    // row thus measure the gap between two blows. If none falls within 30 seconds, playUntil
    // throws and the test fails.
    double untilHurt(const BaseSoldier& unit) {
        return playUntil([&, before = unit.curHp] { return unit.curHp < before; }, 30);
    }
};

// This is the net loss: healing makes it smaller again.
double lost(const BaseSoldier& unit) {
    return unit.hp - unit.curHp;
}

TEST(Reach, CountsCellsAlongRowsAndColumnsOnly) {
    ExactBattle stage{{post({1, 1})}, {{post({7, 1}), post({8, 2}, "s06")}}};
    const struct {
        // Positions are in pixels, and an empty count means that the other stands neither in the
        // row nor in the column. From the unit in cell {1, 1}, x = 305 is still 1 cell away and
        // 315 already 2, while {255, 362} is off both lines and has no distance.
        Point other;
        std::optional<int> cells;
    } cases[] = {{{105, 230}, 0}, {{110, 230}, 1}, {{246, 230}, 1}, {{305, 230}, 1},  {{315, 230}, 2},
                 {{387, 230}, 2}, {{117, 362}, 1}, {{117, 400}, 2}, {{255, 362}, {}}, {{10, 700}, {}}};
    for (const auto& [other, cells] : cases) {
        stage.enemy().pos = other;
        EXPECT_EQ(FightDirector::getTwoSoldierVDis(stage.army(), stage.enemy()), cells) << other.x << " " << other.y;
    }
    // The boss stands at {8, 2}, a row away from the unit, yet the answer is the plain difference
    // of columns, 8 - 1 = 7.
    EXPECT_EQ(FightDirector::getTwoSoldierVDis(stage.army(), stage.enemy(1)), 7) << "to a big boss, whatever the row";
}

TEST(Targets, AUnitKeepsItsLastOneButATauntAllowsNoOther) {
    ExactBattle stage{{{.cell = {3, 2}, .range = 2}}, {{post({7, 1}), post({7, 2}), post({7, 3})}}};
    stage.freeze();
    BaseSoldier& unit = stage.army();
    stage.put(stage.enemy(0), {3, 1});
    // The foe at {3, 1} is one cell away, but in the column, so a search of the unit's own row
    // finds nobody.
    EXPECT_EQ(unit.getSoldierTarget(BaseSoldier::Reach::ownRow), nullptr);
    stage.put(stage.enemy(1), {5, 2});
    EXPECT_EQ(unit.getSoldierTarget(), &stage.enemy(1)) << "its own row first";
    stage.put(stage.enemy(2), {4, 2});
    // The newcomer at {4, 2} is nearer, but the unit stays with the target it had.
    EXPECT_EQ(unit.getSoldierTarget(), &stage.enemy(1));

    stage.put(stage.enemy(0), {9, 1});
    unit.baseAi.setForceTarget(&stage.enemy(0));
    // Two foes are still within reach in its row, but the forced target at {9, 1} is not, so there
    // is nobody to strike. searchTarget then claims a cell in that target's row instead.
    EXPECT_EQ(unit.getSoldierTarget(), nullptr);
    unit.searchTarget();
    EXPECT_EQ(unit.baseAi.claim(), (Cell{3, 1}));
}

TEST(Targets, AWallShieldsNobodyWithinReachBehindIt) {
    ExactBattle stage{{{.cell = {2, 2}, .range = 4}}, {.enemies = {post({9, 2})}, .obstacles = {{4, 2}}}};
    stage.freeze();
    using enum BaseSoldier::Reach;
    // The foe at {9, 2} is 7 cells away with a range of 4, so the wall is struck. At {6, 2} he is
    // exactly 4 away and is preferred to the wall in front of him.
    EXPECT_EQ(stage.army().getSoldierTarget(ownRow), &stage.obstacle());
    stage.put(stage.enemy(), {6, 2});
    EXPECT_EQ(stage.army().getSoldierTarget(ownRow), &stage.enemy());
}

TEST(Search, GoesToTheNearestRowThenAlongItAndFacesItsFoe) {
    ExactBattle stage{{walker({2, 1}), post({1, 3})}, {{post({8, 3}), post({9, 3})}}};
    // The lock keeps the enemy from walking towards the army, so the path below is the walker's
    // alone and ends one cell short of {7, 3}.
    stage.enemy().setSearchLock(true);
    stage.put(stage.enemy(), {7, 3});
    std::vector<std::pair<int, int>> way;
    stage.playUntil([&] {
        // Notes a cell just when it differs from the last one. The check for empty has to come
        // first, as back() of an empty vector is undefined.
        if (const Cell at = *stage.army().cell(); way.empty() || way.back() != std::pair(at.x, at.y))
            way.emplace_back(at.x, at.y);
        return lost(stage.enemy()) > 0;
    });
    EXPECT_THAT(way, ElementsAre(Pair(2, 1), Pair(2, 2), Pair(2, 3), Pair(3, 3), Pair(4, 3), Pair(5, 3), Pair(6, 3)));
    EXPECT_EQ(stage.army().pos, FightData::getRealPos({6, 3}));
    EXPECT_EQ(stage.army().getDirection(), SoldierDirection::RIGHT);
    EXPECT_EQ(stage.enemy().getDirection(), SoldierDirection::LEFT);
}

TEST(Search, AnObstacleStopsTheEnemyAndIsKnockedDownByTheArmy) {
    ExactBattle stage{{{.cell = {1, 1}, .attack = 1e5, .speed = 50}},
                      {.enemies = {walker({8, 1})}, .obstacles = {{5, 1}}}};
    stage.untilHurt(stage.obstacle());
    EXPECT_EQ(stage.enemy().cell(), (Cell{6, 1}));
    // An obstacle loses one point for each blow, whatever its strength: 1e5 leaves 4 points, and
    // the magic blow after it leaves 3 while reporting no harm.
    EXPECT_EQ(stage.obstacle().curHp, 4);
    EXPECT_EQ(stage.obstacle().underSkAtk(stage.army(), {1e5, AtkType::Magic}), 0);
    EXPECT_EQ(stage.obstacle().curHp, 3);
    stage.untilHurt(stage.army());
    EXPECT_FALSE(stage.obstacle().visible);
    EXPECT_THAT(stage.director().getOpponnetArr(stage.army()), ElementsAre(&stage.enemy()));
}

TEST(Search, WhenBothSidesWaitTheArmyMoves) {
    const struct {
        const char* what;
        Cell army, enemy;
        std::vector<Cell> obstacles;
    } cases[] = {{"it leaves the middle row", {1, 2}, {5, 1}, {{5, 2}}},
                 {"it breaks what is in its way", {4, 1}, {9, 2}, {{4, 2}}}};
    for (const auto& [what, army, enemy, obstacles] : cases) {
        SCOPED_TRACE(what);
        ExactBattle stage{{walker({1, 2})}, {.enemies = {walker({9, 2})}, .obstacles = obstacles}};
        stage.put(stage.army(), army);
        stage.put(stage.enemy(), enemy);
        // The units were set up in the middle row and then moved by hand, so their AI has to start
        // afresh from the new cells.
        stage.army().baseAi.resetAi();
        stage.enemy().baseAi.resetAi();
        stage.wait(1);
        // For the first second the army holds its place. After that it has to get moving, or
        // untilHurt runs into its limit.
        EXPECT_EQ(stage.army().pos, FightData::getRealPos(army));
        stage.untilHurt(stage.enemy());
    }
}

TEST(Search, TwoRanksInStepDontSwapRowsForEver) {
    ExactBattle stage{{walker({1, 1}), walker({2, 1})}, {{walker({8, 2}), walker({9, 2})}}};
    // The time limit is the check itself: if both ranks kept swapping rows, no blow would fall in
    // 30 seconds and playUntil would throw.
    stage.playUntil([&] { return lost(stage.enemy(0)) + lost(stage.enemy(1)) > 0; }, 30);
}

TEST(Search, ALockEndsWithTheFirstTimerOrWithTheWalkToTheNextWave) {
    ExactBattle stage{{walker({1, 2})}, {{post({9, 2})}}};
    BaseAi& ai = stage.army().baseAi;
    ai.setAiLockByTime(1);
    stage.wait(0.5);
    ai.setAiLockByTime(3);
    // The lock of 1 second set at 0 ends at 1, half a second from here, although a lock of 3
    // seconds was set at 0.5.
    EXPECT_NEAR(stage.playUntil([&] { return !ai.locked(); }), 0.5, 0.03);
    // Lets the longer timer, due at 3.5, run out before the next lock is set at about 4, so that
    // it can't be what ends that one.
    stage.wait(3);
    ai.setAiLockByTime(100);
    stage.enemy().kill();
    stage.playUntil(FightState::fight);
    EXPECT_FALSE(ai.locked());
}

TEST(AttackCycle, BlowsComeOnTheFirstTickAfterTheCooldownWhichTheSpeedShortens) {
    ExactBattle stage{{{.cell = {3, 2}, .range = 4, .atkCD = 2.2}}, {{post({7, 2})}}};
    stage.untilHurt(stage.enemy());
    // A cooldown of 2.2 gives blows 2.5 seconds apart, because a blow waits for the next tick.
    EXPECT_NEAR(stage.untilHurt(stage.enemy()), 2.5, 0.03);
    EXPECT_EQ(lost(stage.enemy()), 200);
    HFunc::setWorldTimeScale(2);
    // This blow began before the speed changed, so its time is thrown away and the next full gap
    // is measured. At double speed the cooldown of 1.1 ends in a tick at 1.5, which passes in 0.75
    // seconds.
    stage.untilHurt(stage.enemy());
    EXPECT_NEAR(stage.untilHurt(stage.enemy()), 1.5 / 2, 0.03);
    EXPECT_EQ(stage.director().getSoldierHurtRecord().getMaxHurt(), 400);
}

TEST(AttackCycle, ASwingThatIsLongerThanTheCooldownStillLands) {
    ExactBattle stage{{{.cell = {3, 2}, .id = "17_card", .range = 4, .atkCD = 0.1}}, {{post({7, 2})}}};
    stage.untilHurt(stage.enemy());
}

TEST(AttackCycle, ALeadersFlurryAndAnArchersArrowLandTheirShares) {
    ExactBattle stage{
        {{.cell = {3, 1}, .id = "a01", .atkCD = 9}, {.cell = {3, 3}, .id = "M03", .range = 4, .atkCD = 9}},
        {{post({7, 1}), post({7, 3})}}};
    stage.wait(6);
    EXPECT_NEAR(lost(stage.enemy(0)), 250, 1e-6);
    EXPECT_EQ(lost(stage.enemy(1)), 100);
    EXPECT_GT(stage.layer().hud.anger, 0);
}

TEST(Harm, SplashReachesTheNeighboursAndAngerFollowsThePercentLost) {
    ExactBattle stage{{post({1, 1})}, {{{{7, 1}}, {{9, 1}}, {{8, 2}}}}};
    stage.freeze();
    stage.setTable("angerconfig",
                   R"({"max_anger": 1000, "damage_anger": [2, 2], "hurt_anger": [5, 5], "kill_anger": 200})");
    EXPECT_EQ(stage.enemy(0).underSkAtk(stage.army(), {.attack = 200, .squirt = true}), 200);
    EXPECT_EQ(lost(stage.enemy(0)), 200);
    EXPECT_EQ(lost(stage.enemy(1)), 0);
    // The neighbour at {8, 2} takes 30 percent of the 200, while {9, 1} is two cells away and
    // takes none.
    EXPECT_EQ(lost(stage.enemy(2)), 60);
    EXPECT_DOUBLE_EQ(stage.enemy(0).anger, 20 * 5);
    // With 1000 hit points each, the losses of 200 and 60 are 20 and 6 percent. The victim gains 5
    // for each percent of its own loss, the attacker 2 for each percent of both.
    EXPECT_DOUBLE_EQ(stage.army().anger, 26 * 2);

    stage.enemy(1).underBuffAtk(5000, &stage.army());
    EXPECT_TRUE(stage.enemy(1).getBDead());
    EXPECT_DOUBLE_EQ(stage.army().anger, 26 * 2 + 200) << "harm over time gives none but for the kill";
}

TEST(Harm, TheInvincibleTakeNoneAndHealingStopsAtTheMaximum) {
    ExactBattle stage{{post({1, 1})}, {{{{9, 3}}}}};
    stage.freeze();
    BaseSoldier &unit = stage.enemy(), &atker = stage.army();
    unit.setTempInvicible();
    unit.doNormalBeaten(atker);
    unit.underBuffAtk(100, &atker);
    EXPECT_EQ(unit.underSkAtk(atker, {100}) + unit.doSquirtedHurt(100, &atker) + unit.doSecKilled(atker), 0);
    EXPECT_EQ(lost(unit), 0);

    unit.setCurrentHp(100);
    unit.addFRecoverRate(0.5);
    unit.recoverHp(0.5);
    unit.recoverHp(100);
    unit.suckHp(100);
    // The sum is 100 + 100 * 1.5 + 100: the recovery rate lifts recoverHp but not suckHp, and the
    // heal of 0.5 leaves no trace.
    EXPECT_EQ(unit.curHp, 350);
    unit.recoverHp(1e4);
    EXPECT_EQ(unit.curHp, 1000);
}

TEST(BigBoss, TakesWhatReachesHisProxiesWhoDieAndLeaveWithHim) {
    ExactBattle stage{{post({1, 1})}, {{{{8, 2}, "s06"}, post({9, 3})}}};
    stage.freeze();
    BaseSoldier &boss = stage.enemy(0), &atker = stage.army();
    // A weak reference, because the proxy is destroyed during the test and its end is awaited
    // through this pointer.
    const Weak<BaseSoldier> proxy = stage.enemy(3);
    EXPECT_EQ(proxy->cell(), (Cell{7, 3}));
    EXPECT_EQ(proxy->underSkAtk(atker, {100}), 0);
    proxy->underBuffAtk(10, &atker);
    proxy->doSquirtedHurt(1, &atker);
    const double before = lost(boss);
    // The two small hits make 11 by themselves. Anything above shows that the first blow reached
    // the boss too, though the proxy reported 0 for it.
    EXPECT_GT(before, 11);
    const double dealt = boss.underSkAtk(atker, {.attack = 100, .squirt = true});
    EXPECT_DOUBLE_EQ(lost(boss), before + dealt) << "his own splash came back to him";

    proxy->doSecKilled(atker);
    EXPECT_THAT(stage.director().getLiveEnemyArr(), SizeIs(1));
    stage.playUntil([&] { return !proxy; });
    stage.enemy().kill();
    EXPECT_EQ(stage.state(), FightState::win);
}

TEST(Trap, StrikesBothSidesOnItsCellAtItsPeriod) {
    ExactBattle stage{{post({1, 1})}, {.enemies = {{.cell = {7, 1}, .hp = 2000}, post({9, 1})}, .traps = {{5, 2}}}};
    stage.freeze();
    stage.put(stage.army(), {5, 2});
    stage.put(stage.enemy(0), {5, 2});
    stage.put(stage.enemy(1), {6, 2});
    stage.untilHurt(stage.army());
    EXPECT_NEAR(stage.untilHurt(stage.army()), 5, 0.03);
    // Each strike takes 8 percent of the maximum, not of what is left: two make 0.84 rather than
    // 0.92 * 0.92 = 0.8464. For the enemy with 2000 that is 2 * 160 = 320.
    EXPECT_DOUBLE_EQ(stage.army().getHpPer(), 0.84);
    EXPECT_DOUBLE_EQ(lost(stage.enemy(0)), 320);
    EXPECT_EQ(lost(stage.enemy(1)), 0);
}

TEST(Death, AnEnemyDropsItsThingsOnceAndIsGoneAfterItsFade) {
    ExactBattle stage{{post({1, 1})},
                      {{{.cell = {7, 1}, .drops = Json::array({"gold", "13_card_patch"})}, post({9, 3})}}};
    const Weak<BaseSoldier> enemy = stage.enemy();
    enemy->kill();
    enemy->doEvent(SoldierEvent::towin);
    EXPECT_EQ(enemy->getState(), SoldierState::dead);
    const double lying = enemy->armature->lengthOf("dead") + 1.5;
    stage.wait(lying - 0.2);
    // Revived 0.2 seconds before the body would be cleared. The wait that follows passes that
    // moment, so the enemy must still exist, and be fully opaque again.
    enemy->revive(0.25);
    stage.wait(0.5);
    ASSERT_TRUE(enemy);
    EXPECT_EQ(enemy->curHp, 250);
    EXPECT_EQ(enemy->opacity, 255);

    // Gives the things from the first death time to vanish, so that whatever is found after the
    // second kill would be a second drop.
    stage.wait(3);
    enemy->kill();
    EXPECT_THAT(stage.all<ComStuffHead>(), IsEmpty());
    EXPECT_NEAR(stage.playUntil([&] { return !enemy; }), lying, 0.05);
}

TEST(Death, AnEnemyWhoWillRiseKeepsTheWaveGoingAlsoWhenAnotherBodyIsCleared) {
    ExactBattle stage{{post({1, 1})}, {{post({7, 1}), {.cell = {9, 3}, .id = "17_card", .more = {{"stage", 4}}}}}};
    const Weak<BaseSoldier> body = stage.enemy(0);
    BaseSoldier& hero = stage.enemy(1);
    body->kill();
    stage.wait(body->armature->lengthOf("dead") + 1.3);
    // Looks for a seed whose first roll from 1 to 1000 is at most 5, so that the hero's roll to
    // rise comes out in his favour. The dice are seeded right before the kill, lest another roll
    // use it up.
    uint64_t lucky = 0;
    while (Random(++lucky).between(1, 1000) > 5) continue;
    stage.director().dice.seed(lucky);
    hero.kill();
    // The other body was left about 0.2 seconds before its end, so it is cleared while the hero
    // still lies dead. That is the moment at which the wave could be taken for won.
    stage.playUntil([&] { return !body; }, 1);
    stage.layer().judge();
    EXPECT_TRUE(hero.getBDead());
    stage.playUntil([&] { return !hero.getBDead(); }, 3);
    EXPECT_EQ(stage.state(), FightState::fight);
}

TEST(Shapeshift, ItsCutInHoldsTheFieldWhileItPlays) {
    ExactBattle stage{{post({1, 1}, "a01"), walker({1, 2})}, {{post({9, 2})}}};
    const Point before = stage.army(1).pos;
    stage.army().shape.shapePassAnim();
    stage.wait(0.3);
    EXPECT_EQ(stage.army(1).pos, before);
    stage.playUntil([&] { return stage.army(1).pos != before; }, 3);
}

TEST(Moves, TwoInOneCellSpreadAndASprintStopsAtTheFirstFoe) {
    ExactBattle stage{{walker({1, 2}, "a01")}, {{walker({9, 2})}}};
    stage.freeze();
    stage.put(stage.enemy(), {5, 2});
    BaseSoldier* met = nullptr;
    stage.army().sprintBySkill([&](BaseSoldier& foe) { met = &foe; });
    stage.wait(1);
    EXPECT_EQ(met, &stage.enemy());
    EXPECT_EQ(stage.army().cell(), (Cell{4, 2}));
    EXPECT_TRUE(LeaderAi::getCanReleaseSk(stage.army(), 5));

    // Pushes the enemy into the army's cell. Once both stand still, their figures are shifted
    // apart in opposite directions, and the lower one is drawn in front.
    stage.enemy().forceMoveBySkill(stage.army().pos, 2000);
    stage.wait(0.2);
    stage.enemy().stopDo();
    stage.army().stopDo();
    stage.wait(1);
    EXPECT_EQ(stage.army().armNode->pos, Point(-55, -40));
    EXPECT_EQ(stage.enemy().armNode->pos, Point(55, 40));
    EXPECT_GT(stage.army().z, stage.enemy().z + 70);
}

TEST(SuperSkill, ItsFlashHoldsTheBattleAndLetsGoHoweverItEnds) {
    const std::pair<const char*, std::function<void(BattleStage&)>> ends[] = {
        {"by itself", [](BattleStage&) {}},
        {"the caster dies", [](BattleStage& stage) { stage.army().kill(); }},
        {"the wave is won", [](BattleStage& stage) { stage.enemy().kill(); }}};
    for (const auto& [how, end] : ends) {
        SCOPED_TRACE(how);
        ExactBattle stage{{post({1, 1}, "13_card"), walker({1, 2})}, {{post({9, 2})}}};
        const double clock = stage.director().getFSTime();
        stage.army().flashlight.showFlashlight(true, false);
        stage.wait(0.1);
        // The clock of the battle stands still during the flash, and the others are darkened. Each
        // of the three endings has to undo all of this: clock, tint, zoom and drawing order.
        EXPECT_EQ(stage.director().getFSTime(), clock);
        EXPECT_EQ(stage.army(1).tint, (Color{100, 100, 100}));
        EXPECT_GT(stage.layer().scaleX, 1);
        end(stage);
        stage.wait(1.1);
        EXPECT_GT(stage.director().getFSTime(), clock);
        EXPECT_EQ(stage.army(1).tint, Color::white);
        // The caster's scale and the layer's must cancel out, whatever state the zoom was in when
        // it ended.
        EXPECT_EQ(stage.army().scaleX * stage.layer().scaleX, 1);
        EXPECT_LT(stage.army().z, 750);
    }
}

TEST(SuperSkill, ItsZoomKeepsTheCasterInTheWindowAndTheWindowFull) {
    ExactBattle stage{{post({2, Cell::rows}, "13_card")}, {{post({9, 2})}}};
    stage.army().flashlight.showFlashlight(true, false);
    stage.wait(0.5);
    EXPECT_LT(stage.army().toWorld(stage.army().hpBarPosition).y, 720);
    EXPECT_GT(stage.layer().worldBox().top(), 749);
}

TEST(SuperSkill, AnEnemyHeroReleasesItAtFullAngerOnceItIsFree) {
    ExactBattle stage{{post({1, 1})}, {{post({9, 3}, "13_card")}}};
    BaseSoldier& hero = stage.enemy();
    hero.addBuff({BuffType::Dizzy, 1});
    hero.addAnger(5000);
    // Anger is cut off at 1000, and the dizzy hero keeps it. Once he is free, a further gain of 1
    // sets off the skill, although the gauge was full already.
    EXPECT_EQ(hero.anger, 1000);
    stage.wait(1.2);
    hero.addAnger(1);
    EXPECT_EQ(hero.getState(), SoldierState::skill3);
    EXPECT_EQ(hero.anger, 0);
}

TEST(SuperSkill, TakesItsJointFormWhileAPartnerLives) {
    ExactBattle stage{{post({1, 1}, "2_card"), post({1, 2}, "13_card"), post({1, 3}, "14_card")}, {{post({9, 2})}}};
    stage.army(1).kill();
    stage.army().checkReleaseMie();
    // One of the two partners is dead and the other is enough for the joint form, skill6. With
    // both gone it falls back to skill3.
    EXPECT_EQ(stage.army().getState(), SoldierState::skill6);
    stage.army(2).kill();
    stage.army().checkReleaseMie();
    EXPECT_EQ(stage.army().getState(), SoldierState::skill3);
}

TEST(StarSigns, OnlyHeroesOfTheDaysColourReleaseSkillsByThemselves) {
    const Fighter hero{.cell = {3, 2}, .id = "13_card", .attack = 1, .range = 4, .more = {{"stage", 2}}};
    ExactBattle stage{{hero}, {{post({7, 2})}}, DungeonType::Star};
    stage.army().getBaseSkill().addShaSkOdds(2);
    const auto casts = [&] { return stage.army().getState() == SoldierState::skill2; };
    // Running out of time is the expected result here: with another colour of the day, no skill
    // comes in 5 seconds in spite of the raised odds.
    EXPECT_THROW(stage.playUntil(casts, 5), std::runtime_error);
    stage.director().starTodayCrystal = stage.army().getSuperSkillType();
    stage.playUntil(casts, 5);
}

TEST(Pet, CastsAtItsPeriodCountingOnlyWhileItsLeaderFights) {
    Fighter leader = post({1, 1}, "a01");
    leader.more = {{"beauty", {{"1_beauty", {{"unlocked", true}, {"status", 1}}}}}};
    ExactBattle stage{{leader, post({1, 3})}, {{post({9, 2})}}};
    const Figure& pet = stage.all<Pet>().at(0)->armature();
    const auto casts = [&] { return pet.animation() == "attack"; };
    stage.playUntil(casts, 17);
    stage.wait(3);
    stage.army().kill();
    stage.wait(5);
    EXPECT_EQ(pet.animation(), "dead");
    stage.army().revive();
    // The period is 16 seconds: 3 passed before the leader fell, the 5 while he lay dead don't
    // count, and 13 remain after he rises.
    EXPECT_NEAR(stage.playUntil(casts), 13, 0.1);
}

TEST(SuperSkill, ASongCountsTheSingersOwnTimeAndLeavesNoLockWhenItIsBroken) {
    ExactBattle stage{{{.cell = {3, 2}, .id = "42_card", .range = 4}}, {{post({7, 2})}}};
    BaseSoldier& singer = stage.army();
    ASSERT_TRUE(singer.song.checkReadyMieSing());
    stage.wait(1);
    FightDirector::pauseNode(stage.scene());
    stage.wait(3);
    FightDirector::resumeNode(stage.scene());
    stage.wait(1);
    EXPECT_FALSE(singer.song.checkReadyMieSing());
    singer.checkReleaseMie();
    // One second before the pause and one after it make 2. The 3 seconds of the pause are left
    // out.
    EXPECT_NEAR(*singer.song.getSingTime(), 2, 0.03);

    stage.wait(6);
    singer.song.checkReadyMieSing();
    stage.playUntil([&] { return singer.getState() == SoldierState::skill3; });
    // Left alone, the song ends by itself after 5 seconds and goes over into the skill.
    EXPECT_EQ(singer.song.getSingTime(), 5);

    stage.wait(6);
    singer.song.checkReadyMieSing();
    singer.interrupt();
    EXPECT_FALSE(singer.song.getBSing());
    // The singer has to attack again soon after the broken song, which a lock left behind would
    // prevent.
    stage.playUntil([&] { return singer.getState() == SoldierState::attack; }, 3);
}

TEST(Shapeshift, LastsForOneAttackAndNeverOutlivesADeathOrAWave) {
    ExactBattle stage{{post({3, 2}, "a11"), post({1, 1})}, {{post({7, 2})}}};
    BaseSoldier& leader = stage.army();
    const auto shift = [&] {
        stage.director().startKongSkill();
        stage.playUntil([&] { return leader.getBShift(); });
        EXPECT_EQ(leader.armature->id(), "a01C");
        EXPECT_EQ(leader.atkRange, 3);
        EXPECT_FALSE(LeaderAi::getCanReleaseSk(leader, 1));
    };
    // All marks of the shape are checked together, on the leader and on the director, so that a
    // return done by halves doesn't pass.
    const auto isHimself = [&] {
        return !leader.getBShift() && !stage.director().bShift && leader.armature->id() == "a11" &&
               leader.atkRange == 1 && leader.getDirection() == SoldierDirection::RIGHT;
    };
    shift();
    EXPECT_LT(stage.playUntil(isHimself), 3);

    stage.wait(2);
    shift();
    leader.kill();
    leader.revive();
    // No time is played between the kill and this check, so his own form must be back by the end
    // of kill and revive themselves.
    EXPECT_TRUE(isHimself());

    shift();
    stage.enemy().kill();
    stage.playUntil(FightState::fight);
    EXPECT_TRUE(isHimself());
}

}  // namespace
