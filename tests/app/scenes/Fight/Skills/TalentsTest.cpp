/*
 * Checks the talents that units hold in a battle: who gets which, whether each has code that runs,
 * and what exact number or event comes of it. A SkillStage is set up with an army and its
 * opponents, and army(i) and enemy(i) then pick units by their place in those lists. The tests
 * provoke a talent by blows, kills, buffs or passing time, or call its check directly, and read
 * the resulting stats. Effects stay on the units between steps, so the order of steps within a
 * test matters.
 */
#include <gmock/gmock.h>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/Skills/SkillStage.h"
#include "app/scenes/Fight/Soldier/Army.h"
#include "app/scenes/Fight/Soldier/CallSoldier.h"
#include "app/scenes/Fight/Talent/Gift.h"

using namespace testing;

namespace {

using enum BuffType;

// Fields in `more` must win over the star and stage given here: the decoy test passes its own
// stage this way.
Fighter master(int number, Cell cell = {3, 2}, Json more = {}) {
    return hero(number, cell, Json{{"star", 10}, {"stage", 1}}.with(more));
}

double attackOf(const BaseSoldier& unit) {
    return unit.getFightFactor().getRealAttack();
}

// Keeps the order in which the unit lists its talents, and the ElementsAre checks rely on that
// order.
std::vector<std::string> held(const BaseSoldier& unit) {
    std::vector<std::string> ids;
    for (const GiftId id : unit.getBaseGift().ids()) ids.push_back(id.text());
    return ids;
}

TEST(Talents, ComeByStarsAndRank) {
    SkillStage stage{{hero(4, {1, 1}, {{"star", 2}}), hero(4, {2, 1}, {{"star", 7}}), hero(4, {3, 1}, {{"star", 12}}),
                      dummy({1, 2}, {}, "a01")},
                     {dummy({8, 2}, {}, "s06")}};
    // Stars decide the numbered talents: hero 4 has none of them at 2 stars, 4_a and 4_b at 7, and
    // four at 12, where the two office ones bring the total to 6.
    EXPECT_THAT(held(stage.army(0)), ElementsAre("1_office", "2_office"));
    EXPECT_THAT(held(stage.army(1)), ElementsAre("4_a", "4_b", "1_office", "2_office"));
    EXPECT_THAT(held(stage.army(2)), SizeIs(6));
    EXPECT_THAT(held(stage.army(3)), IsEmpty());
    for (const BaseSoldier* part : stage.director().getEnemyArr()) EXPECT_THAT(held(*part), ElementsAre("bigboss_1"));
}

TEST(Talents, AreThoseThatTheHeroesTablesDescribe) {
    TestStage stage;
    // These ids are expected besides those the cards name under star_talent. Both directions are
    // checked below: a described talent without a row fails the first loop, a row that nothing
    // describes fails the second.
    std::set<GiftId> described{"41_f", "1_office", "2_office", "3_office", "bigboss_1"};
    for (const Json& card : the<DICT>().getAllBaseCard().items())
        for (const auto& [id, talent] : card["star_talent"].members()) described.insert(GiftId(id));
    const std::vector<GiftId> built = CfgGift::allIds();
    for (const GiftId id : described) EXPECT_THAT(built, Contains(id)) << id.text();
    for (const GiftId id : built) EXPECT_TRUE(described.contains(id)) << id.text();
}

// Each hero goes through all that can befall it, among allies and opponents of every kind.
TEST(Talents, EachRunsAtItsHook) {
    SkillStage stage;
    std::set<GiftId> run;
    for (const auto& [cid, card] : the<DICT>().getAllBaseCard().members()) {
        stage.setUp({master(std::stoi(cid)), dummy({1, 1}), dummy({1, 2})},
                    {dummy({7, 1}), dummy({7, 2}), dummy({7, 3})});
        BaseSoldier &unit = stage.army(), &foe = stage.enemy();
        BaseGift& talents = unit.getBaseGift();
        // Heroes and dummies have about 10,000 hit points in these tests, so this is roughly a
        // fifth, below the shares of 0.3 and 0.5 at which FollowTheShareOfHitPoints sees talents
        // wake.
        unit.setCurrentHp(2000);
        unit.doNormalBeaten(foe);
        talents.checkAttack(foe);
        talents.checkCritical(foe, 100);
        foe.doNormalBeaten(unit);
        unit.addBuff({Mabi, 1});
        unit.getImmuneDemension();
        // No skill is cast in this test, so talents that hang on a skill are run by hand, with an
        // empty second argument.
        for (const GiftId id : talents.ids())
            if (std::holds_alternative<GiftType::BySkill>(CfgGift::getGiftById(id)->hook))
                talents.runBySkill(id, {}, &foe);
        foe.doSecKilled(unit);
        if (talents.getCanRevive()) {
            unit.kill();
            talents.doRevive();
        }
        talents.checkDead();
        // merge moves the new ids out of the stage's set and leaves behind just those that `run`
        // has already.
        run.merge(stage.talentsRun);
    }
    for (const GiftId id : CfgGift::allIds()) {
        const bool isByChanceOrElsewhere = id == "32_d" || id == "3_office" || id == "bigboss_1";
        // Index 0 is the first alternative of the hook variant and counts as having no hook, so
        // such a row needn't run.
        const bool hasHook = CfgGift::getGiftById(id)->hook.index() > 0;
        EXPECT_TRUE(run.contains(id) || !hasHook || isByChanceOrElsewhere) << id.text();
    }
}

TEST(Talents, GiveTheirBonusesToThoseOfAKind) {
    const Json spear{{"left_weapon", 3}};
    SkillStage stage{{master(1, {3, 2}, spear), dummy({1, 1}, spear), dummy({1, 2}), master(17, {1, 3})},
                     {dummy({7, 2}, spear)}};
    // The 20 goes to the army's bearers of left_weapon 3, which is why the dummy beside the hero
    // has 120 and the opponent with the same weapon stays at 100. The 10 is the hero's own.
    EXPECT_DOUBLE_EQ(attackOf(stage.army(0)), 100 + 10 + 20);
    EXPECT_DOUBLE_EQ(attackOf(stage.army(1)), 120);
    EXPECT_DOUBLE_EQ(attackOf(stage.army(2)), 100);
    EXPECT_DOUBLE_EQ(attackOf(stage.enemy()), 100);
    EXPECT_DOUBLE_EQ(stage.army(0).curHp, 12'000) << "a red hero starts with the raised maximum";
    EXPECT_DOUBLE_EQ(stage.army(2).hp, 10'000);
}

// With the heroes as the tables make them: a bonus for a kind that no hero is of would be an empty promise.
TEST(Talents, EachBonusAtTheStartReachesSomeHero) {
    SkillStage stage;
    const Json cards = the<DICT>().getAllBaseCard();
    // The stats start above zero because a bonus that multiplies would leave a zero as it is, and
    // the comparison below would miss it.
    stage.setUp({hero(1, {3, 2}, {{"eq_attack", 9}, {"defence", 9}, {"critical_hit", 9}, {"hit_void", 9}})},
                {dummy({7, 2})});
    for (const auto& [cid, card] : cards.members()) {
        auto& unit = stage.layer().fightNode().add<battle::Army>(cid, 0);
        CardInfo armed = CardInfo::ofCard(CardModule(cid));
        armed.base.eqAttack_ = 9;
        unit.initCardInfo(armed);
        stage.director().setSoldierInTeam(unit);
    }
    // Takes a snapshot of the whole side. The buff rate is added just for units with a sha skill,
    // since getShaSkill may give null.
    const auto sideNow = [&] {
        std::vector<std::vector<double>> side;
        for (BaseSoldier* unit : stage.director().getArmyArr()) {
            side.push_back(stage.statsOf(*unit));
            side.back().push_back(unit->getBaseSkill().getRealShaSkOdds());
            if (const SkillRecord* sha = unit->getBaseSkill().getShaSkill())
                side.back().push_back(unit->getBaseSkill().getRealBuffRate(*sha));
        }
        return side;
    };
    BaseSoldier& holder = stage.army();
    for (const GiftId id : CfgGift::allIds()) {
        const GiftRow& row = *CfgGift::getGiftById(id);
        const auto* init = std::get_if<GiftType::Init>(&row.hook);
        if (!init || !id.letter()) continue;
        // Nothing undoes a bonus, so they pile up from one talent to the next. Each is therefore
        // compared with the state right before it, not with the start.
        const auto before = sideNow();
        Gift gift{id, row, holder};
        init->run(gift);
        EXPECT_TRUE(sideNow() != before) << id.text();
    }
}

TEST(Talents, AHandedOneRunsAgainInEachLaterAlly) {
    const Json keen{{"critical_hit", 400}};
    const auto criticalWith49At = [&](SkillStage& stage, size_t place) {
        std::vector army{dummy({1, 1}, keen), dummy({1, 2}, keen), dummy({1, 3}, keen)};
        // Hero 49 takes over the cell of the dummy it replaces, so the two runs differ in its
        // place in the list and not in the formation. After the watched unit it leaves 110, before
        // it 130.
        army[place] = master(49, army[place].cell, keen);
        stage.setUp(army, {dummy({7, 2})});
        stage.army(1).addBuff({Mabi, 3});
        stage.army(1).addBuff({Menace, 3});
        EXPECT_THAT(stage.army(1).buffList.getAllBuff(), ElementsAre(Menace));
        return stage.army(1).getFightFactor().getRealCriticalHit();
    };
    SkillStage stage;
    EXPECT_DOUBLE_EQ(criticalWith49At(stage, 2), 110);
    EXPECT_DOUBLE_EQ(criticalWith49At(stage, 0), 130);
}

TEST(Talents, FollowTheShareOfHitPoints) {
    SkillStage stage{{master(6), master(41, {3, 1})}, {dummy({7, 1}, {{"belong", 3}}), dummy({7, 2}, {{"belong", 2}})}};
    const auto setShare = [](BaseSoldier& unit, double share) {
        unit.hp = 1000;
        unit.setCurrentHp(1000 * share);
        unit.refreshCurrentHp();
    };
    // The order of the shares is part of the test. The bonus comes below 0.3 and goes above it, so
    // exactly 0.3 keeps whatever was there: 100 on the way down, 130 on the way back up.
    for (const auto& [share, attack] : {std::pair{0.3, 100.}, {0.29, 130}, {0.1, 130}, {0.3, 130}, {0.31, 100}}) {
        setShare(stage.army(), share);
        EXPECT_DOUBLE_EQ(attackOf(stage.army()), attack) << share;
    }
    for (const auto& [share, extra] : {std::pair{0.5, 0.}, {0.49, 0.5}, {0.9, 0}, {0.2, 0.5}, {0.1, 0.5}}) {
        setShare(stage.army(1), share);
        EXPECT_EQ(stage.army(1).getBaseGift().getAttackAdd(stage.enemy(0)), extra) << share;
        EXPECT_EQ(stage.army(1).getBaseGift().getAttackAdd(stage.enemy(1)), 0) << "never against Wei";
    }
}

TEST(Talents, CountUpToTheirLimits) {
    SkillStage stage{{master(4), master(7, {3, 1}, {{"eq_attack", 100}, {"left_weapon", 7}})},
                     {dummy({7, 1}), dummy({7, 2})}};
    for (int kills = 0; kills < 8; ++kills) stage.army().getBaseGift().checkKillOne();
    // Eight kills are counted but six pay: 110 + 6 * 5 = 140, where all eight would give 150.
    EXPECT_DOUBLE_EQ(attackOf(stage.army()), 110 + 6 * 5);

    BaseSoldier& rider = stage.army(1);
    const auto weaponAfter = [&](std::vector<size_t> targets) {
        for (const size_t target : targets) stage.enemy(target).doNormalBeaten(rider);
        return rider.getFightFactor().getRealEquipAttack();
    };
    EXPECT_DOUBLE_EQ(weaponAfter({0, 1, 0}), 120);
    EXPECT_DOUBLE_EQ(weaponAfter({0}), 125);
    // The blows add up over the three calls. The fourth brought 5, so twelve more would bring 60
    // at that pace, but the bonus stops after 35.
    EXPECT_DOUBLE_EQ(weaponAfter(std::vector<size_t>(12, 0)), 160);
}

TEST(Talents, WeakenEachOpponentOnceAndSpareTheOthers) {
    const Json lady{{"sex", 2}, {"mdefence", 80}};
    SkillStage stage{{master(28), master(27, {3, 1})}, {dummy({7, 1}, lady), dummy({7, 2}, lady.with("sex", 1))}};
    stage.army().getBaseGift().checkStartFight();
    // Both opponents have the same mdefence in their data, so 80 against 100 shows that the one
    // with sex 2 is weakened and the other spared.
    EXPECT_DOUBLE_EQ(stage.enemy(0).getFightFactor().getRealMDefence(), 80);
    EXPECT_DOUBLE_EQ(stage.enemy(1).getFightFactor().getRealMDefence(), 100);
    EXPECT_DOUBLE_EQ(stage.army(1).underSkAtk(stage.enemy(0), {100}), 100);
    EXPECT_DOUBLE_EQ(stage.army(1).underSkAtk(stage.enemy(1), {100}), 80) << "27_c softens the blows of men";

    stage.enemy(1).addBuff({Curse, 1});
    stage.wait(1.1);
    EXPECT_DOUBLE_EQ(stage.lost(stage.enemy(1)), 180) << "28_b deepens a curse";
}

TEST(Talents, RageLastsAsLongAsTheParalysis) {
    SkillStage stage{{master(29), dummy({1, 1})}, {dummy({7, 2})}};
    BaseSoldier& ally = stage.army(1);
    ally.addBuff({Mabi, 2});
    // The second, shorter Mabi must not add a second bonus: the attack is 135, not 170. After 2.1
    // seconds both have run out and the bonus with them.
    ally.addBuff({Mabi, 1});
    EXPECT_DOUBLE_EQ(attackOf(ally), 135);
    stage.wait(2.1);
    EXPECT_DOUBLE_EQ(attackOf(ally), 100);
}

TEST(Talents, ReviveOnce) {
    SkillStage stage{{master(1), dummy({1, 1})}, {dummy({7, 2})}};
    BaseSoldier& unit = stage.army();
    unit.kill();
    stage.playUntil([&] { return !unit.getBDead(); }, 3);
    EXPECT_DOUBLE_EQ(unit.getHpPer(), 0.25);
    unit.kill();
    EXPECT_FALSE(unit.getCanRevive());
}

TEST(Talents, AFallenDecoySplitsNowAndThen) {
    SkillStage stage;
    std::set<size_t> copies;
    // The split is a matter of chance, so twelve fixed seeds show both outcomes and stay
    // repeatable. A result of 1 would mean that the fallen copy still counts or that just one new
    // one came.
    for (uint64_t seed = 1; seed <= 12; ++seed) {
        stage.setUp({master(24, {3, 2}, {{"stage", OpenLv2}})}, {dummy({7, 2})}, {}, seed);
        stage.cast("24_a", stage.army());
        stage.army().getCallSoldiers().at(0)->kill();
        stage.wait(3);
        copies.insert(stage.army().getCallSoldiers().size());
    }
    EXPECT_THAT(copies, ElementsAre(0, 2));
}

TEST(Talents, AnswerADeath) {
    Fighter boss = dummy({7, 1});
    boss.boss = true;
    SkillStage stage{
        {master(3), master(11, {1, 1}), master(48, {1, 2}), hero(1, {2, 3}, {{"left_weapon", 4}}), dummy({2, 1})},
        {boss, dummy({7, 2})}};
    // Emptied first, so that the single red crystal found later can come from nothing but the
    // death of army(3).
    the<EnergyData>().setEnergyArr({});
    stage.army(3).kill();
    ASSERT_THAT(stage.army(1).getCallSoldiers(), SizeIs(1));
    const BaseSoldier& archer = *stage.army(1).getCallSoldiers()[0];
    EXPECT_EQ(archer.initId, "m23");
    EXPECT_EQ(archer.cell(), (Cell{2, 3}));
    EXPECT_EQ(archer.hp, 5000);
    EXPECT_THAT(the<EnergyData>().getEnergyArr(), ElementsAre(enumCrystalType::red));

    stage.army(0).kill();
    // The death of army(0) takes the ordinary opponent with it, while the one marked as boss lives
    // on.
    stage.playUntil([&] { return stage.enemy(1).getBDead(); }, 2);
    EXPECT_FALSE(stage.enemy(0).getBDead());
    EXPECT_THAT(stage.army(1).getCallSoldiers(), SizeIs(1)) << "once in a battle";
}

}  // namespace
