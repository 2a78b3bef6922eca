// A leader's forms, god weapons, temple gods and pets, and the companions' bonuses.

#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/Fight/Skill/CfgSkill.h"
#include "app/scenes/Fight/Skills/WatchedStage.h"

using namespace testing;

namespace {

// Eleven is ten levels above a unit of level 1, the gap at which SkillsTest.cpp shows a bad buff
// landing even at a rate of 0.
constexpr int sureLevel = 11;  // at which a skill's buff needs no luck against these units

struct LeaderSkills : Test {
    using enum BuffType;

    // Beside the leader, in his row, behind him, and far off.
    const std::vector<Cell> field{{4, 1}, {4, 2}, {6, 2}, {8, 2}, {1, 2}, {7, 3}, {9, 1}};
    WatchedStage stage;

    // The leader goes first into the army, which leader() relies on, and two plain units follow
    // him, so carriers() can count to three. Calling it again within a test replaces the battle,
    // and references to the earlier units must not be used after that.
    void setUp(std::string id, Json record, std::vector<Cell> enemies, Cell at = {3, 2},
               std::vector<Cell> obstacles = {}) {
        stage.setUp({stage.post(at, id, record), stage.post({2, 1}), stage.post({2, 3})}, stage.posts(enemies),
                    obstacles);
    }
    void withGod(int god, std::vector<Cell> enemies, Cell at = {3, 2}) {
        const Json entry{{std::to_string(god) + "_god", {{"lv", sureLevel}, {"star", 3}}}};
        setUp("a01", {{"godlv", Json::array({entry, entry})}}, enemies, at);
    }
    BaseSoldier& leader() { return stage.army(); }
    // The slot must hold a record, as the pointer is dereferenced unchecked.
    const SkillRecord& skill(SkillSlot slot) { return *leader().getBaseSkill().getSkill(slot); }
    // Uses the attack at the moment of the call. Where a skill also blesses its caster, call it
    // after the blessing and before the blow, or the tally is measured against the wrong value.
    double valueOf(SkillSlot slot) { return leader().getFightFactor().getRealAttack() * skill(slot).valueRate; }
    WatchedStage::Seen watch(double seconds, const std::string& name = {}) {
        return stage.watch(stage.director().getEnemyArr(), seconds, name);
    }
    int carriers(BuffType buff) {
        return int(std::ranges::count_if(stage.director().getArmyArr(),
                                         [&](BaseSoldier* unit) { return unit->buffList.getBInBuff(buff); }));
    }
};

TEST_F(LeaderSkills, EachFormShieldsItsSideAndThrowsItsSkillOnce) {
    // Of the seven enemies in `field`, `struck` is how many take the skill. Rows that leave out
    // the last member get false, so there the obstacle at {5, 3} must stay unhurt.
    const struct {
        const char* id;
        BuffType buff;
        int struck;
        bool obstacles;
    } forms[] = {{"a01", ShapeShift1, 3},
                 {"a12", ShapeShift1, 3},
                 {"a02", ShapeShift2, 5},
                 {"a04", ShapeShift4, 7, true},
                 {"a05", ShapeShift5, 7, true}};
    for (const auto& form : forms) {
        SCOPED_TRACE(form.id);
        setUp(form.id, {}, field, {3, 2}, {{5, 3}});
        stage.director().startKongSkill();
        EXPECT_TRUE(stage.enemy().paused()) << "for the cut-in";
        // The form has to be on before the buff is counted and the value is read, but its skill
        // must not have landed yet.
        stage.playUntil([&] { return leader().getBShift(); }, 3);
        EXPECT_EQ(carriers(form.buff), 3);
        const double value = valueOf(SkillSlot::Kong), whole = stage.obstacle().curHp;
        // The blow may destroy the obstacle. The weak handle then reads as empty, which the check
        // below counts as a hit.
        const ::Weak<BaseSoldier> obstacle = stage.obstacle();
        // The tally has one digit for each enemy, in the order of `field`, saying how many times
        // the value it lost. Counting the ones and the zeros separately proves that nobody was
        // struck twice: with 5 struck, the other 2 digits must be 0.
        const std::string tally = watch(4, form.id).tally(field.size(), value);
        EXPECT_EQ(std::ranges::count(tally, '1'), form.struck) << tally;
        EXPECT_EQ(std::ranges::count(tally, '0'), 7 - form.struck) << tally;
        EXPECT_EQ(!obstacle || obstacle->curHp < whole, form.obstacles);
        EXPECT_FALSE(leader().getBShift());
        EXPECT_EQ(carriers(form.buff), 3) << "it outlasts the form";
        // The four seconds watched and these 2.1 bracket the end of the buff: still on all three
        // after the first, gone after the second.
        stage.wait(2.1);
        EXPECT_EQ(carriers(form.buff), 0);
    }
}

// A weapon whose position doesn't suit its skill never hits.
TEST_F(LeaderSkills, EveryGodWeaponInEveryShapeHitsWhomItsPositionSays) {
    // Gathers the skills cast over all pairs of shape and weapon, for the check of completeness
    // after the loops.
    std::set<SkillId> cast;
    for (const char* shaper : {"", "3_leader", "4_leader"})
        for (const auto& [weapon, row] : the<DICT>().getAllBaseLgWeapon().members()) {
            // The digits of the tally follow this list: the second and third enemies stand ahead
            // in the leader's row, the fourth behind him, the others in rows 1 and 3.
            setUp(ComFunc::getLeaderArmId("1_leader", "", shaper),
                  {{"shen", {{"id", weapon}, {"lv", sureLevel}}}, {"shaper", shaper}},
                  {{4, 1}, {6, 2}, {8, 2}, {1, 2}, {7, 3}, {9, 1}});
            const SkillRecord& shen = skill(SkillSlot::Shen);
            SCOPED_TRACE(shen.skId.text());
            cast.insert(shen.skId);
            stage.director().startShenSkill();
            const auto seen = watch(2, formatText("weapon%s-%s", shaper, weapon));
            const std::string tally = seen.tally(6, valueOf(SkillSlot::Shen));
            // Position 1 reaches the whole field: skill 2006 strikes all six, the others leave out
            // exactly one, whichever it is. Position 2 strikes both enemies ahead in the row, and
            // the remaining ones only the nearer, at {6, 2}.
            if (shen.animPos == 1)
                EXPECT_THAT(tally, shen.skId == "2006" ? MatchesRegex("1{6}") : MatchesRegex("1*01*"));
            else
                EXPECT_EQ(tally, shen.animPos == 2 ? "011000" : "010000");
            EXPECT_THAT(seen.buffs, ElementsAre(shen.buff->buffId));
            // Only an unshaped leader with position 3 leaves his cell: he ends at column 5, right
            // before the enemy in column 6.
            EXPECT_EQ(leader().cell(), (Cell{shen.animPos == 3 && !*shaper ? 5 : 3, 2}));
            EXPECT_FALSE(leader().getBaseSkill().getSkillBRunning());
            for (const Figure* figure : stage.all<Figure>())
                EXPECT_THAT(figure->animation(), Not(StartsWith("skill4")));
        }
    // Each catalogue id of four characters that begins with 2 and has no letter must have been
    // cast above, so a new skill that no weapon gives fails here.
    for (const SkillId id : CfgSkill::allIds())
        EXPECT_TRUE(id.view().size() != 4 || id.letter() || id.view()[0] != '2' || cast.contains(id)) << id.text();
}

TEST_F(LeaderSkills, ADashThatMeetsNobodyEndsAfterFiveCells) {
    // The only enemy is in row 1 and the dash runs along row 2, so nothing stops it: from column 2
    // it ends at 2 + 5 = 7.
    setUp("a02", {{"shen", {{"id", "3_lgweapon"}, {"lv", 1}}}}, {{4, 1}}, {2, 2});
    stage.director().startShenSkill();
    EXPECT_THAT(watch(2).blows, IsEmpty());
    EXPECT_EQ(leader().cell(), (Cell{7, 2}));
    EXPECT_EQ(leader().getState(), SoldierState::stop);
}

TEST_F(LeaderSkills, EachGodStrikesHisAreaAndBlessesHisOwn) {
    // The digits follow `field`. God 2's "0111100", for example, is the leader's whole row: {4,
    // 2}, {6, 2}, {8, 2} and {1, 2} behind him. `blessed` is how many of the three allies carry
    // the effect.
    const struct {
        int god;
        const char* tally;
        Matcher<int> blessed;
    } gods[] = {{1, "1110000", 1}, {2, "0111100", 2}, {3, "1100000", 1}, {4, "0111000", 1},
                {5, "1110000", 1}, {6, "0001010", 2}, {7, "1111111", 3}, {8, "1110000", 3}};
    for (const auto& [god, tally, blessed] : gods) {
        SCOPED_TRACE(god);
        withGod(god, field);
        stage.director().startTempleSkill();
        const SkillRecord& released = skill(SkillSlot::Hu);
        // Stops the test here, since the next line reads through the effect.
        ASSERT_TRUE(released.effect);
        EXPECT_THAT(carriers(released.effect->buffId), blessed);
        // Read after the release, because a blessing may already have raised the leader's attack,
        // as god 4's does.
        const double value = valueOf(SkillSlot::Hu);
        const auto seen = watch(2.5, formatText("god%d", god));
        EXPECT_EQ(seen.tally(field.size(), value), tally);
        EXPECT_THAT(seen.buffs, SizeIs(god == 8 ? 0 : 1));
        for (const Figure* figure : stage.all<Figure>()) EXPECT_THAT(figure->id(), Not(StartsWith("Templeskill")));
    }
}

TEST_F(LeaderSkills, AGodsEffectGrowsWithHisStarAndNuwaMayCleanse) {
    withGod(4, {{9, 1}});
    const double attack = leader().getFightFactor().getRealAttack();
    stage.director().startTempleSkill();
    // withGod() gives three stars: 0.2 for the first and 0.04 for each of the two above it, so the
    // attack is 1.28 times what it was.
    EXPECT_NEAR(leader().getFightFactor().getRealAttack() / attack, 1 + 0.2 + 2 * 0.04, 0.002);

    withGod(8, {{9, 1}});
    for (uint64_t seed = 1; seed <= 2; ++seed) {
        // A second generator with the director's seed foretells its draws. The skill must
        // therefore draw once for each ally, in the order of the army, and nothing may draw before
        // it. A draw from 1 to 59 cleanses, 60 or more leaves the buff.
        Random dice(seed);
        stage.director().dice.seed(seed);
        for (BaseSoldier* ally : stage.director().getArmyArr()) ally->addBuff({Menace, 9});
        stage.director().startTempleSkill();
        for (BaseSoldier* ally : stage.director().getArmyArr())
            EXPECT_EQ(ally->buffList.getBInBuff(Menace), dice.between(1, 100) >= 60);
    }
}

TEST_F(LeaderSkills, GalesSetOffBothWaysFromHisCellAndTakeACellEveryStep) {
    // The first enemy shares the leader's cell, the second is two cells to one side and the third
    // one cell to the other.
    withGod(2, {{7, 2}, {9, 2}, {6, 2}}, {7, 2});
    stage.director().startTempleSkill();
    const auto seen = watch(2.5);
    // Both gales start on the shared cell, so the first enemy loses the value twice, yet in a
    // single recorded blow: four hits, three blows.
    EXPECT_EQ(seen.tally(3, valueOf(SkillSlot::Hu)), "211");
    ASSERT_THAT(seen.blows, SizeIs(3));
    // The blows fall at about 1, 1.15 and 1.3 seconds, at distances of 0, 1 and 2 cells.
    for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(seen.blows[i].at, 1 + 0.15 * double(i), 0.06);
}

TEST_F(LeaderSkills, TheLandslideFallsOnItsLastMarkWhenHisRowIsEmpty) {
    withGod(6, {{8, 1}});
    stage.director().startTempleSkill();
    EXPECT_THAT(watch(2).blows, IsEmpty());

    // A new battle, in which the first cast finds an enemy in the row and so has a place to
    // remember.
    withGod(6, {{8, 2}});
    stage.director().startTempleSkill();
    // Plays out the first cast, so that the blow watched below can only be the second's.
    stage.wait(2);
    // Now the row is empty, but {7, 3} is still within reach of a strike centred on {8, 2}.
    stage.put(stage.enemy(), {7, 3});
    stage.director().startTempleSkill();
    EXPECT_THAT(watch(2).blows, SizeIs(1));
}

TEST_F(LeaderSkills, WhoIsKnockedOutOfHisInvocationLandsNothingByTheGodsEvents) {
    withGod(1, {{4, 2}});
    stage.director().startTempleSkill();
    // Stops 0.1 seconds before the god would strike. The 0.2 seconds watched below then reach 0.9:
    // past his moment, but short of the sword's.
    stage.wait(0.7);
    leader().underAtker = stage.enemy();
    leader().doEvent(SoldierEvent::toattack);
    EXPECT_THAT(watch(0.2).blows, IsEmpty()) << "the god strikes at 0.8 seconds, the sword at 0.95";
}

TEST_F(LeaderSkills, TheFloodIsShownWhereItStrikesWhicheverWayHeFaces) {
    withGod(5, {{4, 2}, {8, 2}}, {7, 2});
    // Turns him towards column 1, so the enemy at {4, 2} is now before him and the one at {8, 2}
    // behind.
    leader().setReverseByV({1, 2});
    stage.director().startTempleSkill();
    const auto figures = stage.all<Figure>();
    const auto flood = std::ranges::find(figures, "Templeskill05skill", &Figure::animation);
    ASSERT_NE(flood, figures.end());
    EXPECT_LT((*flood)->pos.x, 0);
    EXPECT_EQ(watch(2).tally(2, valueOf(SkillSlot::Hu)), "10");
}

TEST_F(LeaderSkills, TheSkillThatOnlyATableCanGiveReachesSixCells) {
    // From column 2 the skill reaches column 8, six cells on, but not column 9. The third enemy is
    // near but in another row.
    setUp("a01", {}, {{8, 2}, {9, 2}, {3, 1}}, {2, 2});
    // The record is taken from the catalogue and triggered directly, without a slot. Its level has
    // to be set first.
    SkillRecord given = CfgSkill::getSkCfgById("4001").value();
    given.setSkillData(1);
    leader().getBaseSkill().triggerSkill(given, "ATTACK~BUFF");
    EXPECT_THAT(stage.enemiesLost(), ElementsAre(Gt(0), 0, 0));
}

Json following(const std::string& companion, int exp = 0) {
    return {{"beauty", {{companion, {{"unlocked", true}, {"status", 1}, {"exp", exp}}}}}};
}

TEST_F(LeaderSkills, PetsCastAtTheirPeriodWithTheirCompanionsValues) {
    setUp("a01", following("1_beauty"), {{9, 1}});
    stage.army(1).curHp = 500;
    stage.wait(15).wait(3);
    // The exact sum also shows that there was just one heal in these 18 seconds.
    EXPECT_EQ(stage.army(1).curHp, 500 + 212);

    setUp("a01", following("2_beauty"), {{8, 1}, {8, 2}});
    // Raises the chance so far that the buff is certain, which lets the test expect it without
    // regard to the dice.
    leader().getBaseSkill().addRealBuffRate(1);
    auto seen = watch(18, "pet2");
    // One of the two is struck, never both; which one is left to chance.
    EXPECT_THAT(seen.tally(2, leader().getFightFactor().getRealAttack() * 0.8), AnyOf("01", "10"));
    EXPECT_THAT(seen.buffs, ElementsAre(Mabi));

    setUp("a01", following("3_beauty"), {{8, 1}, {8, 2}, {7, 2}});
    leader().getBaseSkill().addRealBuffRate(1);
    seen = watch(34, "pet3");
    EXPECT_EQ(seen.tally(3, leader().getFightFactor().getRealAttack() * 0.6), "111");
    EXPECT_NEAR(seen.blows.at(0).at, 32, 2) << "it has counted since its leader arrived";
    EXPECT_THAT(seen.buffs, ElementsAre(Burn));
}

TEST_F(LeaderSkills, ACompanionFavoursOnlyTheHeroesOfHerColour) {
    std::vector<Fighter> army{stage.post({1, 1}, "a01", following("2_beauty"))};
    // Together with the leader at {1, 1} the eight heroes fill three columns by three rows, each
    // on a cell of its own: hero 8 gets {1 + 2, 1 + 2}.
    for (int hero = 1; hero <= 8; ++hero)
        army.push_back(stage.post({1 + hero % 3, 1 + hero / 3}, formatText("%d_card", hero), following("2_beauty")));
    stage.setUp(army, {stage.post({9, 1})});
    int favoured = 0;
    for (const BaseSoldier* unit : stage.director().getArmyArr()) {
        const bool blue = unit->getSuperSkillType() == enumCrystalType::blue;
        favoured += blue;
        EXPECT_EQ(unit->getFightFactor().getIPetHurtAdd(), blue ? 5 : 0);
        EXPECT_EQ(unit->getFightFactor().getFPetKezhiAdd(enumCrystalType::blue), blue ? -0.005 : 0);
    }
    // Without at least one hero of the colour and one of another, the checks in the loop would
    // prove only half of the rule.
    EXPECT_THAT(favoured, AllOf(Gt(0), Lt(8)));
}

}  // namespace
