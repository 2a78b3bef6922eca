// The skills of heroes 1 to 10 that have a logic of their own.

#include <gmock/gmock.h>

#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/Skills/SkillStage.h"

using namespace testing;

namespace {

using enum BuffType;

TEST(Heroes1to10, StrikeWhomTheyShouldAsHardAsTheyShould) {
    // Attributes that make an enemy a preferred target or a weaker one. Frail means 9000 hit
    // points, a tenth below the 10,000 of an ordinary dummy.
    const Json qun{{"belong", 1}}, wei{{"belong", 2}}, frail{{"hp", 9000}};
    const struct {
        SkillId skill;
        std::vector<Fighter> enemies;
        // One entry for each enemy, in the order of the list; 0 means it must stay unhurt. For 3_d
        // and a value of 100, the three lose 290, 160 and 0.
        std::vector<double> shares;  // of the skill's value
        std::optional<BuffType> onFirst;
        int star = 1;
    } cases[] = {
        {"1_a", {dummy({1, 2}), dummy({3, 3}), dummy({4, 3})}, {1, 1, 0}},
        {"1_d", {dummy({7, 1}, qun), dummy({9, 3}, wei)}, {1, 1.5}},
        {"2_c", {dummy({6, 1}), dummy({7, 2}), dummy({2, 2})}, {1, 0, 0}},
        {"3_c", {dummy({7, 3}, wei), dummy({8, 3}), dummy({7, 2})}, {1, 1, 0}},
        {"3_d", {dummy({9, 1}, wei), dummy({4, 1}), dummy({7, 2})}, {1 + 1.6 + 0.3, 1.6, 0}, {}, 8},
        {"5_c", {dummy({2, 3}), dummy({9, 3}), dummy({4, 2})}, {1, 1, 0}},
        {"6_b", {dummy({8, 1}, frail), dummy({4, 2})}, {3, 0}},
        {"6_c", {dummy({8, 1}, frail), dummy({4, 2})}, {1.2, 0}, Dizzy},
        {"6_d", {dummy({8, 1}, frail), dummy({4, 2})}, {3 * 1.6, 0}, Dizzy},
        {"7_c", {dummy({2, 1}), dummy({4, 3}), dummy({5, 2})}, {1.2, 1, 0}, Silence},
        {"7_d", {dummy({2, 1}), dummy({4, 3})}, {1.4, 1}, Silence},
        {"8_a", {dummy({4, 2}), dummy({9, 2}), dummy({3, 2}), dummy({5, 1})}, {1, 1, 0, 0}},
    };
    SkillStage stage;
    for (const auto& [skill, enemies, shares, onFirst, star] : cases) {
        SCOPED_TRACE(skill.text());
        // stoi stops at the underscore, so "1_a" gives hero 1. Each case gets a new field, and
        // damage does not carry over.
        stage.setUp({hero(std::stoi(skill.text()), {3, 2}, {{"star", star}})}, enemies);
        // The buff has to lie there before the cast, because the expected shares of these rows
        // include its effect: 6_d strikes 1.6 times as hard at a dizzy enemy.
        if (onFirst) stage.enemy().addBuff({*onFirst, 30});
        stage.cast(skill);
        for (size_t i = 0; i < shares.size(); ++i)
            EXPECT_NEAR(stage.lost(stage.enemy(i)), stage.value(skill) * shares[i], 0.01) << "enemy " << i;
        // Wherever the skill has taken the caster, he must be back on his own cell.
        EXPECT_EQ(stage.army().cell(), (Cell{3, 2}));
    }
}

TEST(Heroes1to10, TheThrustsCurseReachesFartherEachTime) {
    // From column 3 the enemies are one, three and four columns away. After a single cast the
    // curse reaches three columns, where the blow itself does no harm, and not four.
    SkillStage stage{{hero(1, {3, 2}, {{"skLvArr", {{"skill2", 20}}}})}, {dummy({4, 2}), dummy({6, 2}), dummy({7, 2})}};
    stage.cast("1_b");
    EXPECT_TRUE(stage.enemy(1).buffList.getBInBuff(Curse));
    EXPECT_EQ(stage.lost(stage.enemy(1)), 0);
    EXPECT_FALSE(stage.enemy(2).buffList.getBInBuff(Curse));
}

TEST(Heroes1to10, TheMandateBringsACrystalAndShelter) {
    SkillStage stage{{hero(2)}, {dummy({7, 2})}};
    // Emptied first, so that ElementsAre sees nothing but the crystal brought by the cast.
    the<EnergyData>().setEnergyArr({});
    stage.cast("2_a");
    EXPECT_TRUE(stage.army().getBInvincible());
    EXPECT_THAT(the<EnergyData>().getEnergyArr(), ElementsAre(enumCrystalType::colorful));
}

TEST(Heroes1to10, TheFireStrikesAllButPushesAndIgnitesOnlySix) {
    std::vector<Fighter> enemies;
    // The cells fill column by column: enemies 0 to 2 in column 4, 3 to 5 in column 5, 6 and 7 in
    // column 6. The six who are pushed are thus the nearest.
    for (int i = 0; i < 8; ++i) enemies.push_back(dummy({4 + i / 3, 1 + i % 3}));
    SkillStage stage{{hero(4, {3, 2}, {{"skLvArr", {{"skill3", 20}}}})}, enemies};
    stage.cast("4_c");
    for (size_t i = 0; i < enemies.size(); ++i) {
        EXPECT_NEAR(stage.lost(stage.enemy(i)), stage.value("4_c"), 0.01) << i;
        // The pushed go to the last column in pairs: 0 and 1 to row 1, 2 and 3 to row 2, 4 and 5
        // to row 3. The other two keep their cells.
        EXPECT_EQ(stage.enemy(i).cell(), i < 6 ? Cell(9, 1 + int(i) / 2) : enemies[i].cell) << i;
        EXPECT_EQ(stage.enemy(i).buffList.getBInBuff(Ignite), i < 6) << i;
    }
}

TEST(Heroes1to10, BloodDebtGrowsWithWhatHeHasLost) {
    SkillStage stage{{hero(7)}, {dummy({4, 2}, {{"hp", 9000}}), dummy({8, 1})}};
    // With 1000 of 10,000 hit points left, nine tenths are lost, hence the 0.9 below. For a skill
    // value of 1000 the blow would be 255 + 900 = 1155. It falls on the enemy with more hit
    // points, though the other is nearer.
    stage.army().setCurrentHp(1000);
    stage.cast("7_b");
    EXPECT_THAT(stage.enemiesLost(), ElementsAre(0, std::round(255 + 0.9 * stage.value("7_b"))));
}

TEST(Heroes1to10, AnExecutionSparesTheBossAndHealsHero9) {
    Fighter boss = dummy({7, 2}, {{"hp", 1e9}});
    boss.boss = true;
    SkillStage stage{{hero(10), hero(9, {1, 1}, {{"star", 8}})}, {boss, dummy({8, 2}, {{"hp", 1e9}})}};
    const auto strike = [&](BaseSoldier& target) {
        // One blow need not execute, so up to 40 are tried. Hit points go back to 3000 before
        // each, a tiny share of 1e9, so that earlier damage does not add up to a death. The loop
        // ends once the target is dead.
        for (int i = 0; i < 40 && !target.getBDead(); ++i) {
            target.setCurrentHp(3000);
            stage.army().getBaseSkill().triggerSkill(stage.record("10_d"), "ATTACK", &target);
        }
    };
    stage.army(1).setCurrentHp(5000);
    // The boss comes first: hero 9 must still be at 5000 afterwards, which shows that blows
    // without an execution heal nobody.
    strike(stage.enemy(0));
    EXPECT_FALSE(stage.enemy(0).getBDead());
    EXPECT_EQ(stage.army(1).curHp, 5000);
    strike(stage.enemy(1));
    EXPECT_TRUE(stage.enemy(1).getBDead());
    // The gain is exactly 3000, so a heal given twice would show.
    EXPECT_EQ(stage.army(1).curHp, 8000);
}

}  // namespace
