/*
 * Puts buffs on units in a small staged battle and checks what they change: stats, health, looks,
 * and the harm a hit does. A test adds buffs, then lets time pass or strikes the holder, and
 * compares the outcome with exact numbers. Buffs and lost health carry over from one step to the
 * next within a test, so the order of the steps matters, and a test clears the buffs where it
 * needs a fresh start.
 */
#include <gmock/gmock.h>

#include "app/scenes/Fight/Buff/BaseBFBuff.h"
#include "app/scenes/Fight/Buff/BaseBuff.h"
#include "app/scenes/Fight/Skills/SkillStage.h"

using namespace testing;

namespace {

using enum BuffType;

// Both real defences are 100.
const Json seasoned{{"defence", 80}, {"mdefence", 80}, {"hit_void", 20}, {"critical_hit", 40}};

// Its first army unit carries the buffs, and its first enemy strikes it.
struct BuffStage : SkillStage {
    BuffStage(std::vector<Fighter> army = {dummy({3, 2})})
        : SkillStage(std::move(army), {dummy({7, 2}), dummy({8, 2})}) {}

    bool carries(BuffType id, const BaseSoldier& unit = army()) { return unit.buffList.getBInBuff(id); }
    // Advances in quarters of a second, rounding up to a whole quarter. The two extra frames carry
    // the clock just past the end, so that whatever falls due at that moment has happened before
    // the test looks.
    void seconds(double time) {
        for (int i = 0; i < time * 4; ++i) frame(0.25);
        frames(2);
    }
    // What a hit of that strength takes from it.
    double takes(double attack, BaseSoldier& unit = army(), std::string_view skill = {}) {
        const double before = unit.curHp;
        unit.underSkAtk(unit.isArmy() ? enemy() : army(), {.attack = attack, .skId = skill});
        return before - unit.curHp;
    }
};

TEST(Buffs, EachShowsAndEndsAndLeavesItsHolderAsItWas) {
    BuffStage stage{{dummy({3, 2}, seasoned), dummy({1, 1}, {}, "a01")}};
    BaseSoldier& unit = stage.army();
    // One snapshot serves all the buffs, so anything that a buff leaves behind fails in its own
    // round.
    const std::vector<double> before = stage.statsOf(unit);
    // A new buff in the table needs this number raised.
    ASSERT_THAT(CfgBuff::all(), SizeIs(66));
    for (const BuffRow& row : CfgBuff::all()) {
        SCOPED_TRACE(row.name);
        // Some buffs cost health, and the loss would otherwise add up over the rounds.
        unit.setCurrentHp(unit.hp);
        unit.addBuff(
            {.buffId = row.id, .buffTime = 2, .baseValue = 0.2, .grow = 0.01, .lv = 11, .atker = &stage.enemy()});
        // Long enough for a tick at one second, yet short of the two seconds that the buff lasts.
        stage.seconds(1.25);
        EXPECT_TRUE(stage.carries(row.id));
        EXPECT_EQ(stage.statsOf(unit) != before, !row.adds.empty() || row.id == HpUp);
        // The figure must also own the animation, since bearing the name of a missing one would
        // show nothing.
        const auto shows = [&](const Node* node) {
            const auto* figure = dynamic_cast<const Figure*>(node);
            return figure && figure->animation() == row.name && figure->hasAnimation(row.name);
        };
        EXPECT_EQ(std::ranges::any_of(unit.armNode->children(), shows), row.anchor != BuffRow::Anchor::none);
        if (std::getenv("SHOTS_DIR")) stage.shot("buff-" + std::string(row.name));

        stage.seconds(0.75);
        // The two waits together pass the buff's two seconds. A buff with charges outlasts its
        // time and has to be removed by hand, while the others must be gone already.
        EXPECT_EQ(stage.carries(row.id), row.charges);
        unit.buffList.removeAllBuff();
        EXPECT_EQ(stage.statsOf(unit), before);
        EXPECT_TRUE(std::ranges::none_of(unit.armNode->children(), shows));
        EXPECT_TRUE(unit.tint == Color::white && unit.armNode->pos == Point() && unit.armature->speed == 1);
    }
}

TEST(Buffs, TickOnceASecondByTheirHoldersStats) {
    // The loss over the whole wait, with healing as a negative number. A factor of 5 means five
    // ticks. StirUp and HpUp act just once, Inflammable raises the loss by Burn from 300 to 540,
    // and RecoverDown takes a tenth off what Recover1 heals.
    const std::pair<std::vector<BuffType>, double> cases[] = {
        {{Curse}, 5 * 120},
        {{Poison}, 5 * 60},
        {{BleedOut}, 5 * 120},
        {{Burn}, 5 * 60},
        {{Burn, Inflammable}, 5 * 2 * 0.6 * 90},
        {{Thunder}, 5 * 120},
        {{Weak}, 5 * 60},
        {{StirUp}, 75},
        {{HpUp}, -10},
        {{RecoverRepeat}, -3 * 10},
        {{leader2_a}, -5 * 300},
        {{Recover1}, -5 * 1000},
        {{Recover1, RecoverDown}, -5 * 900},
        {{Invincible, Poison}, 0},
    };
    BuffStage stage{{dummy({3, 2}, seasoned)}};
    for (const auto& [buffs, loss] : cases) {
        stage.army().setCurrentHp(4000);
        // The first buff ends a little before the sixth second, which leaves it five ticks. A
        // companion lasts longer, so that it is still there at each of them.
        for (const BuffType id : buffs) stage.army().addBuff({id, id == buffs[0] ? 5.9 : 6, 0.1});
        // Outlasts every buff of the case, so none reaches into the next one.
        stage.seconds(6);
        EXPECT_NEAR(4000 - stage.army().curHp, loss, 1e-6) << CfgBuff::getNameById(buffs.back());
    }
}

TEST(Buffs, OnlyALongerOneReplacesOneOfItsKind) {
    BuffStage stage;
    BaseSoldier& unit = stage.army();
    const auto attack = [&] { return unit.getFightFactor().getRealAttack(); };
    unit.addBuff({AttackDown, 6, 0.1});
    // Refused although it is stronger, because it lasts no longer than the one in place: the
    // attack stays at 90, not 50.
    unit.addBuff({AttackDown, 6, 0.5});
    EXPECT_DOUBLE_EQ(attack(), 90);
    stage.seconds(1);
    // After a second the old one has only about five left, so this one of six replaces it.
    unit.addBuff({AttackDown, 6, 0.3});
    unit.addBuff({.buffId = Inspire, .buffTime = 1.5, .baseValue = 0.1, .grow = 0.01, .lv = 11});
    // Inspire gives 0.1 + 10 * 0.01 = 0.2, as growth counts from the second level. Both changes
    // are shares of the base 100 and are added up: multiplied, they would give 84.
    EXPECT_DOUBLE_EQ(attack(), 100 - 30 + 20);
    EXPECT_DOUBLE_EQ(unit.getFightFactor().getRealAtkSpeed(), 1.1);
    stage.seconds(1);
    EXPECT_THAT(unit.buffList.getAllBuff(), ElementsAre(AttackDown)) << "half a second doesn't count";
    stage.seconds(5);
    EXPECT_DOUBLE_EQ(attack(), 100);

    // Less than a whole second, so it ends at once, like the odd half of Inspire above.
    unit.addBuff({Poison, 0.5});
    unit.addBuff({BuffType(28), 5});
    stage.frames(2);
    EXPECT_THAT(unit.buffList.getAllBuff(), IsEmpty());
}

TEST(Buffs, ShieldsRefuseAndCleanse) {
    BuffStage stage{{dummy({3, 2}, seasoned)}};
    BaseSoldier& unit = stage.army();
    // The order matters: the shield removes the two ills that came before it and refuses Silence
    // after it, but lets the helpful AtkUp in.
    for (const BuffType id : {Dizzy, Menace, BrightShield, Silence, AtkUp}) unit.addBuff({id, 9});
    EXPECT_THAT(unit.buffList.getAllBuff(), ElementsAre(BrightShield, AtkUp));
    unit.buffList.removeAllBuff();

    unit.addBuff({Menace, 9});
    unit.addBuff({Hero34_a, 2, 1});
    // The defence takes 100 off the hit of 250 and the shield swallows 100 of the remaining 150.
    EXPECT_EQ(stage.takes(100 + 150), 50);
    EXPECT_THAT(unit.buffList.getAllBuff(), ElementsAre(Menace)) << "broken, it cleanses nothing";
    unit.addBuff({Hero34_a, 2, 1});
    // This time the shield lasts its full two seconds unbroken, and its end removes Menace.
    stage.seconds(2);
    EXPECT_THAT(unit.buffList.getAllBuff(), IsEmpty());

    unit.addBuff({DianWei, 9});
    unit.addBuff({Dizzy, 9});
    EXPECT_TRUE(unit.getImmuneDemension() && !unit.buffList.isHeld());
}

TEST(Buffs, APetrifiedFigureStaysStillThoughTheSceneResumes) {
    BuffStage stage;
    BaseSoldier& unit = stage.army();
    unit.underAtker = stage.enemy();
    // The attack has to be under way before the petrification, to show that it is dropped and not
    // merely delayed.
    unit.doEvent(SoldierEvent::toattack);
    unit.addBuff({Petrifaction, 2});
    // Resumes the whole scene, as after a pause, which must not set the stone figure moving.
    FightDirector::resumeNode(stage.scene());
    stage.seconds(1.5);
    EXPECT_EQ(unit.armature->grey, Grey::stone);
    stage.seconds(1.5);
    EXPECT_EQ(stage.lost(stage.enemy()), 0);
    EXPECT_EQ(unit.armature->grey, Grey::none);
    EXPECT_EQ(unit.armature->animation(), "idle");
}

TEST(BuffChecks, PoolsAndCharges) {
    BuffStage stage{{dummy({3, 2}), dummy({1, 1}, {{"hp", 100}}, "a01")}};
    BaseSoldier& unit = stage.army();
    unit.addBuff({ShapeShift2, 9});  // 15 % of the leader's 1000
    // A braced list is evaluated from left to right, so the hits fall in this order. The pool of
    // 150 drops to 60 and then 15, the third hit gets 40 - 15 = 25 through, and the fourth lands
    // whole.
    EXPECT_THAT((std::array{stage.takes(90), stage.takes(45), stage.takes(40), stage.takes(40)}),
                ElementsAre(0, 0, 25, 40));
    unit.addBuff({leader0_a, 2});
    EXPECT_EQ(stage.takes(50), 50) << "only the first shield is asked, though it is spent";
    unit.buffList.removeBuffById(ShapeShift2);
    // The hit by a skill and the hit of 1 pass without using up a charge. The next two are
    // blocked, and the fifth finds no charge left.
    EXPECT_THAT(
        (std::array{stage.takes(50, unit, "1_c"), stage.takes(1), stage.takes(50), stage.takes(50), stage.takes(50)}),
        ElementsAre(50, 1, 0, 0, 50));

    unit.addBuff({leader1_a, 1});
    EXPECT_THAT((std::array{stage.takes(400), stage.takes(400), stage.lost(stage.enemy())}),
                ElementsAre(400, 400, 100));
}

TEST(BuffChecks, ChangeTheHitsThatTheirHolderDeals) {
    // A plain hit of 500 deals 400 here, as the foe's defence takes 100. Beheaded adds a fifth to
    // that, but only at the lower health: 4500 is still too much. A negative healing is harm that
    // the striker does to himself.
    const struct {
        std::vector<BuffType> buffs;
        double foesHp, dealt, healed;
    } cases[] = {
        {{Hero28_b}, 9000, 600, 600},  {{Suck}, 9000, 400, 600},
        {{Ignite}, 9000, 400, -100},   {{Ignite, Inflammable}, 9000, 400, -200},
        {{Beheaded}, 4500, 400, 0},    {{Beheaded}, 4400, 480, 0},
        {{ShapeShift1}, 9000, 500, 0}, {{IgnoreDef}, 9000, 500, 0},
    };
    SkillStage stage{{dummy({3, 2})}, {dummy({7, 2}, seasoned)}};
    BaseSoldier &unit = stage.army(), &foe = stage.enemy();
    for (const auto& [buffs, foesHp, dealt, healed] : cases) {
        SCOPED_TRACE(CfgBuff::getNameById(buffs.back()));
        // No time passes in this loop, so the buffs of the last case would still be there.
        unit.buffList.removeAllBuff();
        unit.setCurrentHp(5000);
        foe.setCurrentHp(foesHp);
        for (const BuffType id : buffs) unit.addBuff({id, 1, 1.5});
        EXPECT_DOUBLE_EQ(foe.underSkAtk(unit, {.attack = 500}), dealt);
        EXPECT_DOUBLE_EQ(unit.curHp - 5000, healed);
        EXPECT_FALSE(unit.buffList.getBInBuff(Hero28_b)) << "its one charge is used";
    }
}

TEST(BuffChecks, TheWardSendsHarmToHero9UntilItsPoolIsSpent) {
    BuffStage stage{{hero(9), dummy({2, 1}), dummy({2, 3})}};
    stage.cast("9_c");
    // The amount the ward can take, shared by all whom it covers.
    const double pool = stage.record("9_c").valueRate * 10'000;
    EXPECT_EQ(stage.takes(pool - 600, stage.army(1)), 0);
    EXPECT_EQ(stage.takes(500, stage.army(2)), 0);
    EXPECT_EQ(stage.takes(200, stage.army(2)), 200);
    // The hits leave 600 and then 100 in the pool, and the last one of 200 breaks it. That hit
    // strikes both its target and the hero in full, so he loses pool - 600 + 500 + 200.
    EXPECT_EQ(stage.lost(stage.army()), pool + 100);
    // The breaking hit fell on the other unit, yet this one has lost the ward too.
    EXPECT_FALSE(stage.carries(ResistDamage, stage.army(1)));

    stage.army(1).addBuff({Hero9_b, 9, 0.05});
    EXPECT_THAT(
        (std::array{stage.takes(400, stage.army(1)), stage.takes(400, stage.army(1)), stage.takes(400, stage.army(1))}),
        ElementsAre(0, 0, 400));
}

TEST(BuffChecks, SharedOrReflectedHarmGoesNoFarther) {
    BuffStage stage{{hero(28), hero(28, {2, 2})}};
    for (size_t i : {0, 1}) stage.army(i).addBuff({Hero28_a, 9, 0.25});
    // Both heroes share a quarter of their harm. If the 100 passed on were shared again, 25 would
    // come back and the first hero would lose 325.
    EXPECT_EQ(stage.takes(400), 300);
    EXPECT_EQ(stage.lost(stage.army(1)), 100);

    stage.army().buffList.removeAllBuff();
    for (BaseSoldier* unit : {&stage.army(), &stage.enemy()}) unit->addBuff({BrightShield, 9});
    // Each shield throws back a fifth. The attacker's own shield must not answer the 100 it
    // receives, or the loss here would be 520.
    EXPECT_EQ(stage.takes(500), 500);
    EXPECT_EQ(stage.lost(stage.enemy()), 100);
}

TEST(BuffChecks, VengeanceStrikesTheLivingAttackersEvenAtADeath) {
    BuffStage stage{{dummy({3, 2}), dummy({1, 1})}};
    BaseSoldier& unit = stage.army();
    unit.addBuff({Hero49_c, 9, 0.5});
    stage.takes(100);
    stage.takes(50);
    unit.underSkAtk(stage.enemy(1), {.attack = 600});
    // Until the holder dies, the harm is only noted, separately for each attacker.
    EXPECT_THAT(stage.enemiesLost(), ElementsAre(0, 0));
    unit.kill();
    // Half of what each one dealt: 100 + 50 gives 75, and 600 gives 300.
    EXPECT_THAT(stage.enemiesLost(), ElementsAre(75, 300));
}

TEST(BattlefieldBuffs, MakeOneKindOfHitOnEnemiesHarmless) {
    BuffStage stage;
    stage.layer().setBFBuff(BaseBFBuff::magicImmunity);
    const auto dealt = [](BaseSoldier& from, BaseSoldier& to, AtkType type) {
        return to.underSkAtk(from, {300, type});
    };
    // A hit made harmless still deals 1. The protection covers only the enemies and only magic, as
    // the next two checks show.
    EXPECT_EQ(dealt(stage.army(), stage.enemy(), AtkType::Magic), 1);
    EXPECT_EQ(dealt(stage.army(), stage.enemy(), AtkType::Physics), 300);
    EXPECT_EQ(dealt(stage.enemy(), stage.army(), AtkType::Magic), 300);
}

}  // namespace
