// The skills of heroes 11 to 60 that have logic of their own. Amounts are multiples of the tables' values.
// The sheet counts the defences of a record a quarter higher.

#include <gmock/gmock.h>

#include "app/scenes/Fight/Buff/BaseBuff.h"
#include "app/scenes/Fight/Skills/SkillStage.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

using namespace testing;

namespace {

using Prepare = std::function<void()>;

int numberOf(SkillId id) {
    return std::stoi(std::string(id.number()));
}

// Looked up at each use instead of being kept, because setUp() puts new units on the field.
BaseSoldier& caster() {
    return SkillStage::army();
}

std::vector<Fighter> dummies(const std::vector<Cell>& cells) {
    std::vector<Fighter> units;
    for (const Cell cell : cells) units.push_back(dummy(cell));
    return units;
}

// Despite the name, hp may also be above a dummy's usual 10,000; the last test uses 20'000 to let
// an ally survive.
Fighter frail(Cell cell, double hp = 1) {
    Fighter unit = dummy(cell);
    unit.hp = hp;
    return unit;
}

// The three helpers below return an action instead of performing it. The tables are built before
// setUp() has placed the units of a row, so the action must wait until then; it keeps its argument
// by value.
Prepare talent(GiftId id) {
    return [id] { caster().getBaseGift().addGiftByTeam(id); };
}

Prepare firstEnemyGets(BuffType id) {
    return [id] { SkillStage::enemy().addBuff({id, 20}); };
}

// The share is of full hit points: 0.29 leaves 2900 of 10,000.
Prepare firstEnemyAt(double share) {
    return [share] { SkillStage::enemy().setCurrentHp(SkillStage::enemy().hp * share); };
}

Soldiers livingSummons() {
    // A copy, so that dropping the dead does not touch the caster's own list, which may still hold
    // them.
    Soldiers summons = caster().getCallSoldiers();
    std::erase_if(summons, std::mem_fn(&BaseSoldier::getBDead));
    return summons;
}

// Call it while each enemy stands on a cell, as cell() is dereferenced here. The columns come in
// the order of the enemies, not sorted.
std::vector<int> columnsInRow(int row) {
    std::vector<int> columns;
    for (const BaseSoldier* unit : SkillStage::director().getEnemyArr())
        if (unit->cell()->y == row) columns.push_back(unit->cell()->x);
    return columns;
}

TEST(LaterHeroes, StrikeWhomTheyShouldAsHardAsTheyShould) {
    // Meant for skills that take a fixed number of targets: 11_c strikes the first three of these
    // and 11_d the first two, though the second stands behind the caster.
    const std::vector<Fighter> fullRow = dummies({{7, 3}, {2, 3}, {6, 2}, {8, 1}});
    // 32_b strikes the first three of these. The two it leaves out are the farthest and the
    // nearest, so distance alone does not explain the choice.
    const std::vector<Fighter> block = dummies({{5, 2}, {5, 1}, {6, 3}, {7, 2}, {4, 1}});
    const struct {
        SkillId id;
        std::vector<Fighter> enemies;
        std::vector<double> blows;  // on each of them
        // Runs between setUp() and the cast. Some rows come in pairs to fix a limit: 21_c strikes
        // 1.2 times as hard at 0.29 of the hit points and plainly at 0.3, and 13_b reaches column
        // 4 but not column 5.
        Prepare prepare = [] {};
    } cases[] = {
        {"11_b", dummies({{6, 2}, {8, 2}, {5, 1}}), {1, 0, 0}},
        {"11_c", fullRow, {1, 1, 1, 0}},
        {"11_d", fullRow, {2, 2, 0, 0}},
        {"12_c", fullRow, {1, 1, 0, 0}},
        {"12_d", fullRow, {5, 5, 0, 0}},
        {"13_b", dummies({{4, 2}}), {1}},
        {"13_b", dummies({{5, 2}}), {0}},
        {"14_d", fullRow, {1, 1, 1, 1}},
        {"21_c", dummies({{7, 2}}), {1.2}, firstEnemyAt(0.29)},
        {"21_c", dummies({{7, 2}}), {1}, firstEnemyAt(0.3)},
        {"23_b", dummies({{7, 2}}), {1}},
        {"23_b", {dummy({7, 2}), dummy({7, 1}, {{"attack", 300}}), dummy({8, 3}, {{"attack", 200}})}, {0, 1, 1}},
        {"23_c", {dummy({7, 2}, {{"mdefence", 5}}), dummy({7, 1})}, {0, 1}},
        {"24_c", dummies({{7, 2}}), {1.4}, firstEnemyGets(BuffType::DefendUp)},
        {"24_d", dummies({{7, 2}}), {1.6}, firstEnemyGets(BuffType::DefendUp)},
        {"27_d", {dummy({7, 2}, {{"sex", 1}}), dummy({7, 1}, {{"sex", 2}})}, {1.2, 1}},
        {"30_b", dummies({{5, 2}, {8, 2}, {8, 1}, {9, 3}}), {0, 1, 1, 0}},
        {"30_b", dummies({{8, 1}}), {0}},
        {"30_d", fullRow, {4, 4, 0, 0}},
        {"32_b", block, {1, 1, 1, 0, 0}},
        {"34_b", dummies({{4, 1}, {6, 3}, {7, 2}}), {1, 1, 0}},
        {"35_c", dummies({{7, 2}}), {1.1}, talent("35_d")},
        {"36_c", dummies({{7, 2}, {9, 1}}), {6, 6}},
        {"36_d", dummies({{7, 2}}), {8}},
        {"42_c", dummies({{9, 2}, {9, 1}}), {1, 0}},
        {"47_b", {dummy({7, 2}, {{"ctype", 2}}), dummy({4, 2}), dummy({8, 2})}, {2, 1, 0}},
        {"47_c", dummies({{7, 2}}), {1 + 2 + 3}},
        {"47_d", dummies({{7, 2}}), {1 + 2 + 3 + 4 + 5}},
        {"48_c", {dummy({7, 2}), frail({8, 1}, 9000)}, {1, 0}, firstEnemyAt(0.5)},
        {"59_a", {dummy({7, 2}, {{"belong", 3}}), dummy({7, 1}, {{"belong", 1}})}, {1, 0}},
        {"59_c", dummies({{5, 1}}), {1}},
        {"59_d", dummies({{5, 1}}), {2}},
    };
    SkillStage stage;
    for (const auto& [id, enemies, blows, prepare] : cases) {
        SCOPED_TRACE(id.text());
        stage.setUp({hero(numberOf(id))}, enemies);
        prepare();
        // What prepare() has taken away must not count as damage: firstEnemyAt(0.5) alone makes
        // 5000 lost before the cast.
        const std::vector<double> before = stage.enemiesLost();
        // The table counts single blows, so the skill's value is cut down to one of them by
        // segRate. With a value of 800 and a segRate of 0.25 a blow is 200, and six blows make
        // 1200.
        const double blow = stage.value(id) * stage.record(id).segRate;
        stage.cast(id);
        // The tolerance grows with the number of blows, one point for each and one more: six blows
        // may be off by 7.
        for (size_t i = 0; i < blows.size(); ++i)
            EXPECT_NEAR(stage.enemiesLost().at(i) - before[i], blows[i] * blow, 1 + blows[i]) << "enemy " << i;
        EXPECT_EQ(caster().cell(), (Cell{3, 2}));
        EXPECT_FALSE(caster().getBaseSkill().getMieSkillBRunning());
    }
}

// Two opponents stand just ahead. The caster has half of its hit points, its two allies two and three tenths.
TEST(LaterHeroes, HealWhomTheyShould) {
    const struct {
        SkillId id;
        // Multiples of the skill's value for the caster, the first ally and the second. The first
        // ally is the weakest, so {0, 1, 0} means that the heal goes to whoever has the least
        // left.
        std::array<double, 3> gains;
        Prepare prepare = [] {};
    } cases[] = {
        {"11_b", {0.1, 0, 0}},
        {"15_a", {9, 9, 9}},
        {"15_c", {0.4, 0.4, 0.4}},
        {"15_d", {0.6, 0.6, 0.6}},
        {"17_b", {0.4, 0, 0}},
        {"20_b", {0, 1, 0}},
        {"20_b", {1, 1, 1}, talent("20_d")},
        {"22_c", {0, 0.8, 0}},
        {"22_d", {0, 1.2, 0}},
        {"29_d", {0.5, 0, 0}},
        {"34_b", {0.6, 0, 0}},
        {"34_b", {1.2, 0, 0}, talent("34_c")},
        {"34_c", {0, 0.25, 0}},
        {"34_c", {0.25, 0.25, 0.25}, talent("34_d")},
        {"34_d", {0, 0.8, 0.8}},
    };
    constexpr std::array<double, 3> start{5000, 2000, 3000};
    SkillStage stage;
    for (const auto& [id, gains, prepare] : cases) {
        SCOPED_TRACE(id.text());
        stage.setUp({hero(numberOf(id)), dummy({1, 1}), dummy({1, 3})}, dummies({{5, 2}, {6, 1}}));
        prepare();
        // Set after prepare(), so that each cast begins from the same hit points whatever the
        // talent did. Everybody has room for at least 5000 more.
        for (size_t i = 0; i < start.size(); ++i) stage.army(i).setCurrentHp(start[i]);
        stage.cast(id);
        for (size_t i = 0; i < start.size(); ++i)
            EXPECT_NEAR(stage.army(i).curHp - start[i], gains[i] * stage.value(id), 2) << "ally " << i;
    }
}

TEST(LaterHeroes, MoveTheirVictims) {
    // None of these stands in row 2, so whoever is found there afterwards was moved by the skill.
    const std::vector<Fighter> apart = dummies({{4, 1}, {5, 3}, {6, 1}, {7, 3}});
    const struct {
        SkillId id;
        std::vector<Fighter> enemies;
        // Two enemies may end on one cell, as the repeated 9 shows. A list shorter than the
        // enemies means that somebody stayed out of the row: 20_c moves three of four there.
        std::vector<int> columns;  // in the caster's row afterwards
    } cases[] = {
        {"20_c", apart, {9, 9, 8}},    {"32_c", apart, {9, 8, 7}},
        {"32_d", apart, {9, 8, 7, 9}}, {"59_c", dummies({{4, 1}, {5, 3}}), {9, 8}},
        {"28_c", apart, {2, 4}},
    };
    SkillStage stage;
    for (const auto& [id, enemies, columns] : cases) {
        stage.setUp({hero(numberOf(id))}, enemies);
        stage.cast(id);
        // The victims may still be on their way when the cast is over.
        stage.wait(1.2);
        EXPECT_THAT(columnsInRow(2), UnorderedElementsAreArray(columns)) << id.text();
    }
}

TEST(LaterHeroes, FiveAreDraggedIntoTheFourCellsOfACorner) {
    SkillStage stage{{hero(28, {1, 1})}, dummies({{7, 1}, {7, 2}, {7, 3}, {8, 1}, {8, 2}})};
    stage.cast("28_d");
    stage.wait(1);
    // The fifth enemy begins the round again and shares {1, 2} with the first. The caster's own
    // cell {1, 1} is among the four.
    const Cell expected[] = {{1, 2}, {1, 1}, {2, 2}, {2, 1}, {1, 2}};
    for (size_t i = 0; i < std::size(expected); ++i) EXPECT_EQ(stage.enemy(i).cell(), expected[i]) << i;
}

TEST(LaterHeroes, TheVanguardLandsBehindTheFarthestUnlessThatIsTheEdge) {
    SkillStage stage;
    // beyond is the distance in x between caster and target after landing: 120 past an enemy in
    // column 7, none for one in column 9, where there is no column behind.
    for (const auto& [farthest, beyond] : {std::pair{7, 120}, std::pair{9, 0}}) {
        stage.setUp({hero(47)}, dummies({{5, 2}, {farthest, 2}}));
        // Nothing is cast here: 47_a comes by itself once the field is set up. The nearer enemy
        // must lose nothing.
        stage.playOut();
        EXPECT_FLOAT_EQ(caster().pos.x - stage.enemy(1).pos.x, float(beyond));
        EXPECT_THAT(stage.enemiesLost(), ElementsAre(0, std::round(stage.value("47_a"))));
    }
}

TEST(LaterHeroes, AJumpAtSomebodyOutsideEndsAtTheEdge) {
    SkillStage stage{{hero(26)}, dummies({{9, 3}})};
    // The target is shifted out of the field after setup, so the jump has to be held back at the
    // last column of its row.
    stage.enemy().pos.x += 300;
    stage.release("26_b");
    stage.playUntil([&] { return stage.lost(stage.enemy()) > 0; }, 5);
    // Stopped at the moment of the blow, so that the cell seen is the one he landed on and not one
    // on his way back.
    caster().interrupt();
    EXPECT_EQ(caster().cell(), (Cell{9, 3}));
}

TEST(LaterHeroes, AHitBreaksAChannelButNoSkillAfterIt) {
    SkillStage stage;
    for (const auto& [id, pulse] : {std::pair<SkillId, SkillEvent>{"15_a", SkillEvent::recover},
                                    std::pair<SkillId, SkillEvent>{"36_c", SkillEvent::shot}}) {
        SCOPED_TRACE(id.text());
        stage.setUp({hero(numberOf(id))}, dummies({{7, 2}}));
        stage.release(id);
        stage.playUntil([&, key = std::pair{id, pulse}] { return stage.events[key] == 3; });
        // Damage from a buff must leave the channel running. The normal blow two lines further on
        // must end it, so the count of pulses stays at 3 although two more seconds pass.
        caster().underBuffAtk(10, &stage.enemy());
        EXPECT_TRUE(caster().getBaseSkill().getSkillBRunning());
        caster().doNormalBeaten(stage.enemy());
        stage.wait(2);
        EXPECT_EQ((stage.events[{id, pulse}]), 3);

        // The channel is now played to its end, and the next skill is hit at once. It must go on:
        // being breakable belongs to the channel and must not linger on the caster.
        stage.cast(id);
        stage.release(SkillId(std::string(id.number()) + "_b"));
        caster().doNormalBeaten(stage.enemy());
        EXPECT_TRUE(caster().getBaseSkill().getSkillBRunning());
    }
}

TEST(LaterHeroes, NobodyStaysHiddenWhenTheWaveIsWonMeanwhile) {
    // The only enemy has one hit point, so the skill's own blow ends the wave while it is still
    // under way.
    SkillStage stage{{hero(48)}, {frail({7, 2})}};
    stage.cast("48_c");
    EXPECT_TRUE(caster().visible);

    // The sides are swapped: hero 59 stands among the enemies, and caster() is now the dummy he
    // strikes. He is killed while the dummy is hidden, and the dummy must reappear without him.
    stage.setUp({dummy({3, 2})}, {hero(59, {7, 2})});
    stage.release("59_c", stage.enemy());
    stage.playUntil([] { return !caster().armature->visible; });
    stage.enemy().kill();
    stage.wait(1.5);
    EXPECT_TRUE(caster().armature->visible);
}

TEST(LaterHeroes, TheBleedingAndTheirCutterStandInFrontForAWhile) {
    SkillStage stage{{hero(13)}, dummies({{7, 3}})};
    stage.release("13_d");
    stage.playUntil([&] { return stage.enemy().buffList.getBInBuff(BuffType::BleedOut); });
    // The enemy is in row 3 and normally has the lower z, as the last check shows. While the scene
    // of the bleeding lasts, that order is reversed.
    EXPECT_GT(stage.enemy().z, caster().z);
    stage.wait(1.6);
    EXPECT_LT(stage.enemy().z, caster().z);
}

TEST(LaterHeroes, LastingBonusesHaveTheirLimits) {
    SkillStage stage{{hero(12)}, dummies({{7, 2}})};
    // An attack of 100 stops at 109, however often the skill is repeated within this loop.
    for (int i = 0; i < 4; ++i) stage.cast("12_a");
    EXPECT_NEAR(caster().getFightFactor().getRealAttack(), 109, 1e-6);

    // The record's 80 counts as 100 on the sheet, a quarter more. Six casts may add 25 and no
    // more.
    stage.setUp({hero(20, {3, 2}, {{"mdefence", 80}})}, dummies({{7, 2}}));
    talent("20_a")();
    for (int i = 0; i < 6; ++i) stage.cast("20_b");
    EXPECT_NEAR(caster().getFightFactor().getRealMDefence(), 125, 1e-6);
}

TEST(LaterHeroes, DrainsGoByResistanceOrByWhatIsLeft) {
    SkillStage stage{{hero(11, {3, 2}, {{"mdefence", 40}})}, {frail({7, 1}, 500), dummy({7, 2})}};
    caster().setCurrentHp(1000);
    stage.cast("11_a");
    // The caster's 40 count as 50, and the drain is that number times the rate: 10 for a rate of
    // 0.2. The enemy loses it and the caster gains it; the one with 500 hit points is passed over.
    const double sapped = 50 * stage.record("11_a").valueRate;
    EXPECT_THAT(stage.enemiesLost(), ElementsAre(0, std::round(sapped)));
    EXPECT_NEAR(caster().curHp, 1000 + sapped, 1e-6);

    Fighter boss = dummy({8, 1});
    boss.boss = true;
    stage.setUp({hero(18)}, {dummy({7, 2}), boss});
    // Half is taken away first, to show that 18_a goes by what is left: a rate of 0.2 would take
    // 1000 of the remaining 5000, making 6000 lost in all. The boss is spared.
    firstEnemyAt(0.5)();
    stage.playOut();
    EXPECT_THAT(stage.enemiesLost(), ElementsAre(5000 + std::round(5000 * stage.record("18_a").valueRate), 0));
}

TEST(LaterHeroes, ATalentDeepensTheAxesWounds) {
    SkillStage stage{{hero(16, {3, 2}, {{"skLvArr", {{"skill3", 20}}}})}, dummies({{7, 2}})};
    // The talent has to be in place before the cast, since the 0.8 is read from the buff that this
    // cast lays.
    talent("16_c")();
    stage.cast("16_c");
    EXPECT_DOUBLE_EQ(stage.enemy().buffList.getBuffById(BuffType::RecoverDown)->getRealValue(), 0.8);
}

TEST(LaterHeroes, SummonsComeInTheirNumberAndStrength) {
    const struct {
        SkillId id;
        std::string kind;
        size_t count;
        double defence;
        // Without a number here, 10'000 times the record's rate is expected, that is, a share of
        // the summoner's own hit points.
        std::optional<double> hp;  // none: by the skill's value
        Prepare prepare = [] {};
    } cases[] = {
        {"18_b", "m76", 1, 70, {}},   {"39_b", "Totem01", 1, 100, {}},
        {"40_c", "m76", 1, 70, 800},  {"40_c", "m76", 2, 70, 800, talent("40_d")},
        {"40_d", "m76", 1, 70, 1800}, {"43_b", "m43", 1, 100, {}},
        {"49_a", "49", 2, 100, {}},
    };
    SkillStage stage;
    for (const auto& [id, kind, count, defence, hp, prepare] : cases) {
        SCOPED_TRACE(id.text());
        // The summoner's 80 count as 100, so a defence of 70 in the table is seven tenths of his
        // and 100 is all of it.
        stage.setUp({hero(numberOf(id), {3, 2}, {{"defence", 80}})}, dummies({{9, 1}}));
        prepare();
        stage.cast(id);
        EXPECT_EQ(livingSummons().size(), count);
        for (const BaseSoldier* summon : livingSummons()) {
            EXPECT_EQ(summon->id, kind);
            EXPECT_NEAR(summon->hp, hp.value_or(10'000 * stage.record(id).valueRate), 1);
            EXPECT_NEAR(summon->getFightFactor().getRealDefence(), defence, 1e-6);
        }
    }
}

TEST(LaterHeroes, ASummonerRestsWhileItsSummonsStand) {
    // Resting shows as odds of 0 for the skill that summons.
    const auto rests = [] { return caster().getBaseSkill().getRealShaSkOdds() == 0; };
    SkillStage stage{{hero(43)}, dummies({{7, 1}})};
    stage.release("43_b");
    stage.playUntil(rests, 2);
    BaseSoldier& raider = *livingSummons().at(0);
    // The raider appears in the last column of the caster's row and faces back towards him. One
    // raider is enough to make the summoner rest, and its death ends the rest at once.
    EXPECT_EQ(raider.cell(), (Cell{9, 2}));
    EXPECT_EQ(raider.forward(), -1);
    raider.kill();
    EXPECT_FALSE(rests());

    stage.setUp({hero(39)}, dummies({{9, 1}}));
    // Two living totems make him rest. The first is killed, so after the second cast just one
    // stands and he may go on; the third cast completes the pair.
    stage.cast("39_b");
    livingSummons().at(0)->kill();
    stage.cast("39_b");
    EXPECT_FALSE(rests()) << "the fallen totem counts no more";
    stage.cast("39_b");
    EXPECT_TRUE(rests());
    // By now time has ended what the totems held back, without anybody killing them.
    stage.wait(19.5);
    EXPECT_FALSE(rests());

    stage.setUp({hero(18)}, dummies({{9, 1}}));
    stage.cast("18_b");
    EXPECT_TRUE(rests());
    // Winning the wave does not have to free this summoner immediately; the last line waits for it
    // in the new round.
    stage.enemy().kill();
    stage.playUntil(FightState::newro);
    stage.playUntil([&] { return !rests(); }, 11);
}

TEST(LaterHeroes, ASummonerWhoseSummonsStayBehindCallsAgainInTheNextWave) {
    SkillStage stage;
    // casts is the number of summons after which the hero rests: one for 43, two for 39.
    for (const auto& [number, casts] : {std::pair{43, 1}, {39, 2}}) {
        stage.setUp({hero(number)}, dummies({{9, 1}}));
        for (int i = 0; i < casts; ++i) stage.cast(SkillId(std::to_string(number) + "_b"));
        // Without this the last check would prove nothing, since the odds might never have been 0.
        ASSERT_EQ(caster().getBaseSkill().getRealShaSkOdds(), 0) << number;
        stage.enemy().kill();
        stage.playUntil(FightState::newro);
        EXPECT_GT(caster().getBaseSkill().getRealShaSkOdds(), 0) << number;
    }
}

TEST(LaterHeroes, ATotemHarmsThoseAroundIt) {
    SkillStage stage{{hero(39, {3, 2}, {{"mdefence", 80}})}, dummies({{5, 2}, {3, 1}, {6, 2}})};
    stage.cast("39_b");
    // Played just until the first enemy is hurt, so the amounts are those of a single blow. The
    // one in column 6 is out of its range.
    stage.playUntil([&] { return stage.lost(stage.enemy()) > 0; }, 5);
    EXPECT_THAT(stage.enemiesLost(), ElementsAre(25, 25, 0));
}

TEST(LaterHeroes, TheFormStrikesByItsSkillAndGivesItsBonusesBackHoweverItEnds) {
    SkillStage stage;
    // The actions look up their units when they are called, after the setUp() in the loop, and so
    // fit each new field.
    const std::pair<const char*, Prepare> ends[] = {
        {"time", [&] { stage.wait(15); }},
        {"a second cast", [&] { stage.cast("37_c"); }},
        {"death", [] { caster().kill(); }},
        {"the next wave",
         [&] {
             stage.enemy().kill();
             stage.playUntil(FightState::newro);
         }},
    };
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        // The second unit keeps the caster's side standing when his death is the way the form
        // ends.
        stage.setUp({hero(37, {3, 2}, {{"defence", 80}}), dummy({1, 1})}, dummies({{5, 2}}));
        // Remembered before the cast and compared exactly at the end, so a bonus taken back twice
        // or not at all is noticed.
        const std::vector<double> own = stage.statsOf(caster());
        stage.cast("37_c");
        // The raised attack drives both checks. With a rate of 0.5 it is 150: the cast takes 1497,
        // and the blow that follows adds 75. Defence goes from 80 in the record to 100 on the
        // sheet and to 115 in the form.
        const double attack = 100 * (1 + stage.record("37_c").valueRate);
        EXPECT_NEAR(stage.lost(stage.enemy()), attack * 9.98, 1);
        EXPECT_NEAR(caster().getFightFactor().getRealDefence(), 115, 1e-6);

        ASSERT_TRUE(caster().getAttackTarget());
        caster().doEvent(SoldierEvent::toattack);
        stage.wait(1);
        EXPECT_NEAR(stage.lost(stage.enemy()), attack * (9.98 + 0.5), 2);
        // The form must still be on here, or the end under test would have nothing to end.
        EXPECT_TRUE(caster().getBShift());
        end();
        EXPECT_EQ(stage.statsOf(caster()), own);
    }
}

TEST(LaterHeroes, TheFormOutlastsItsTimeWhileHeIsDesperate) {
    SkillStage stage{{hero(37)}, dummies({{7, 2}})};
    stage.cast("37_d");
    // Below three tenths of his hit points he keeps the form, although 16 seconds are more than
    // the 15 that end it in the test above.
    caster().setCurrentHp(caster().hp * 0.29);
    stage.wait(16);
    EXPECT_TRUE(caster().getBShift());
}

TEST(LaterHeroes, HalfASongStrikesHalfAsHard) {
    SkillStage stage{{hero(42)}, dummies({{7, 2}})};
    talent("42_d")();
    caster().song.checkReadyMieSing();
    // The song is let go after 2.5 seconds and yields half the value, so a whole one takes about
    // 5. The tolerance of 5 allows for the time being counted in frames.
    stage.wait(2.5);
    caster().checkReleaseMie();
    stage.playOut();
    EXPECT_NEAR(stage.lost(stage.enemy()), stage.value("42_c") / 2, 5);
    EXPECT_TRUE(stage.enemy().buffList.getBInBuff(BuffType::MaHitRightDown));
}

TEST(LaterHeroes, TheLeapIsHarderOnTheTossed) {
    SkillStage stage{{hero(60)}, dummies({{7, 1}})};
    talent("60_c")();
    stage.release("60_d");
    // The buff is laid when the caster has arrived, before the blow falls. The harder strike thus
    // depends on the target's state at the blow, not at the release: a value of 1000 gives 1550.
    stage.playUntil([&] { return caster().pos == stage.enemy().pos; }, 5);
    firstEnemyGets(BuffType::StirUp)();
    stage.playOut();
    EXPECT_NEAR(stage.lost(stage.enemy()), stage.value("60_d") * 1.55, 2);
    EXPECT_TRUE(caster().buffList.getBInBuff(BuffType::IgnoreDef));
}

TEST(LaterHeroes, DefenceIsIgnoredByTheOddsAndOnlyForThatHit) {
    SkillStage stage{{hero(46)}, {dummy({7, 2}, {{"defence", 40}})}};
    const auto ignoredIn200 = [&] {
        int ignored = 0;
        for (int i = 0; i < 200; ++i) {
            // Full hit points before each hit make lost() show that hit alone.
            stage.enemy().setCurrentHp(stage.enemy().hp);
            caster().getBaseSkill().triggerSkill(stage.record("46_d"), "ATTACK", &stage.enemy());
            // A hit that comes within 25 of the full value was not reduced by the defence of 50.
            // The line after it makes sure that the defence itself is untouched.
            ignored += stage.lost(stage.enemy()) > stage.value("46_d") - 25;
            EXPECT_EQ(stage.enemy().getFightFactor().getRealDefence(), 50);
        }
        return ignored;
    };
    // 39 percent of 200 hits are 78. Chance spreads this with a standard deviation of about 6.9,
    // so 20 leaves nearly three of them on either side. With the talent 79 percent are expected,
    // 158 hits.
    EXPECT_NEAR(ignoredIn200(), 2 * 39, 20);
    talent("46_d")();
    EXPECT_NEAR(ignoredIn200(), 2 * 79, 20);
}

TEST(LaterHeroes, OnlyOthersWhoWaitAreMadeReady) {
    SkillStage stage{{hero(35), hero(13, {1, 1}), hero(14, {1, 2}), hero(15, {1, 3})}, dummies({{7, 2}})};
    // The unit left out, army(2), is not put on a wait. If the skill chose it, both watched times
    // would stay at 2 and the next check would fail.
    for (const size_t i : {0u, 1u, 3u}) stage.army(i).setCurMieCDTime(2);
    const auto cooldowns = [&] { return std::array{stage.army(1).getCurMieCDTime(), stage.army(3).getCurMieCDTime()}; };
    stage.cast("35_c");
    // 35_c readies one of the two, and either may be chosen, hence the unordered comparison; 15 is
    // the time of somebody who is ready. 35_d then brings the other there as well.
    EXPECT_THAT(cooldowns(), UnorderedElementsAre(2, 15));
    stage.cast("35_d");
    EXPECT_THAT(cooldowns(), Each(15));
    EXPECT_EQ(caster().getCurMieCDTime(), 2);
}

TEST(LaterHeroes, ALoneCasterIsCleansedOnlyByTheLesserSkill) {
    SkillStage stage{{hero(39, {3, 2}, {{"stage", 1}})}, dummies({{7, 2}})};
    caster().addBuff({BuffType::Menace, 60});
    // The greater skill goes first because the lesser one removes the debuff. Menace is laid for
    // 60, long enough for both casts.
    stage.cast("39_d");
    EXPECT_TRUE(caster().buffList.getBInDeBuff());
    stage.cast("39_c");
    EXPECT_FALSE(caster().buffList.getBInDeBuff());
}

TEST(LaterHeroes, TheSorceressLaysWasteAndIsGone) {
    // The sides are swapped again: hero 31 is the first enemy, and caster() is a dummy with 10,000
    // hit points. The blow of 12,000 kills it, while the ally with 20,000 survives and shows the
    // amount.
    SkillStage stage{{dummy({3, 2}), frail({1, 1}, 20'000)}, {hero(31, {8, 2}), dummy({9, 1})}};
    BaseSoldier& sorceress = stage.enemy();
    stage.cast("31_a", sorceress);
    EXPECT_TRUE(caster().getBDead());
    EXPECT_NEAR(stage.lost(stage.army(1)), 12'000, 1);
    EXPECT_TRUE(sorceress.getBDead());
    EXPECT_FALSE(sorceress.visible);
}

}  // namespace
