// What the bosses' skills warn of and strike, and how a boss chooses among them.

#include "app/Common/Figures/ComArmature.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/Fight/Skill/BossSkillAi.h"
#include "app/scenes/Fight/Skill/SkillMemory.h"
#include "app/scenes/Fight/Skills/WatchedStage.h"

using namespace testing;
using enum SkillSlot;

namespace {

// Puts one boss before a chosen army, so that a test can cast a skill outright, read the warnings
// on the ground and then watch the blows, or let the boss choose for himself. Each setUp starts
// another battle on the same stage.
struct BossSkills : Test {
    // The boss stands at 8, 2: four in his row, three in the row below, two in the row above.
    const std::vector<Cell> field{{7, 2}, {6, 2}, {5, 2}, {2, 2}, {8, 1}, {7, 1}, {3, 1}, {6, 3}, {4, 3}};
    WatchedStage stage;

    // Of a level at which no buff of his needs luck.
    void setUp(const std::string& id, const std::vector<Cell>& army) {
        stage.setUp(stage.posts(army), {stage.post({8, 2}, id, {{"mlv", 11}})});
    }
    BaseSoldier& boss() { return stage.enemy(); }
    double attack() { return boss().getFightFactor().getRealAttack(); }
    void cast(SkillSlot slot) {
        using enum SoldierEvent;
        boss().doEvent(slot == Kong ? toskill1 : slot == Sha ? toskill2 : slot == Mie ? toskill3 : toskill4);
    }
    WatchedStage::Seen watch(const std::string& name = {}) {
        return stage.watch(stage.director().getArmyArr(), 3, name);
    }

    // The cells of the warnings on the stage right now, one entry for each figure that plays the
    // warning animation. They are gone once the strike is over, so read them after cast and before
    // watch.
    std::vector<Cell> marks() {
        std::vector<Cell> cells;
        for (const ComArmature* mark : stage.all<ComArmature>())
            if (mark->armature().animation() == "warning1") cells.push_back(*FightData::getFTPos(mark->pos));
        return cells;
    }
    // Writes one digit for each given cell, in the given order, so that the text can be compared
    // with a tally of blows. For example, "1110" means that the first three cells are marked once
    // and the fourth isn't.
    std::string markedOf(const std::vector<Cell>& cells) {
        std::string text;
        for (const Cell cell : cells) text += std::to_string(std::ranges::count(marks(), cell));
        return text;
    }

    // What he does at each of so many turns: the number of the skill's state, or 0 for a normal attack.
    std::string turns(int count) {
        BossSkillAi ai(boss());
        std::string done;
        while (count-- > 0) {
            // The state skill1 becomes '1', so the digits 1 to 4 stand for Kong, Sha, Mie and
            // Shen, as in cast.
            done += ai.checkSkill() ? char('1' + int(boss().getState()) - int(SoldierState::skill1)) : '0';
            // Breaks off the chosen skill, so that the next turn is a fresh choice and not the
            // rest of this one.
            boss().interrupt();
            // The countdown has already gone down by one here, so the scene also moves on after
            // the last turn, whatever the count was.
            if (count % 10 == 0) stage.frame(0.25);
        }
        return done;
    }
};

TEST_F(BossSkills, EachWarnsOfItsCellsAndStrikesItsUnits) {
    // Compared by its address and not by its text: a case that holds this very pointer expects
    // blows on just the units whose cells were marked.
    const char* asMarked = "";
    // A pattern has one digit for each unit of the field, in that order. "(0*1){3}0*" accepts any
    // three units, each struck once, where the choice is left to luck. The three alternatives of
    // s04 are the three rows: units 1 to 4, 5 to 7, and 8 and 9.
    const struct {
        const char* boss;
        SkillSlot slot;
        size_t marks;
        const char* tally;  // a pattern
    } cases[] = {
        {"b01", Sha, 5, "100010000"},
        {"b02", Kong, 4, "110000000"},
        {"b03", Sha, 5, "110010000"},
        {"b04", Kong, 9, "100011000"},
        {"b05", Sha, 0, "(0*1){3}0*"},
        {"b06", Kong, 7, "110011000"},
        {"b07", Sha, 0, "000000001"},
        {"b08", Kong, 0, "(0*1){2}0*"},
        {"b10", Kong, 7, "111100000"},
        {"b11", Sha, 9, "100011000"},
        {"b12", Kong, 4, "111000000"},
        {"b13", Sha, 9, "100011000"},
        {"s01", Shen, 0, "(0*1){3}0*"},
        {"s01", Kong, 6, "111011010"},
        {"s01", Sha, 7, "111100000"},
        {"s01", Mie, 8, asMarked},
        {"s02", Shen, 0, "111011010"},
        {"s02", Kong, 9, asMarked},
        {"s02", Sha, 8, asMarked},
        {"s03", Shen, 0, "0*10*"},
        {"s03", Kong, 4, "111000000"},
        {"s03", Sha, 9, asMarked},
        {"s04", Shen, 0, "111011010"},
        {"s04", Sha, 0, "1{9}"},
        {"s04", Kong, 7, "111100000|000011100|000000011"},
        {"s06", Kong, 0, "110001010"},
        {"s06", Sha, 0, "1{9}"},
        {"s06", Mie, 9, asMarked},
    };
    for (const auto& one : cases) {
        setUp(one.boss, field);
        const SkillRecord& skill = *boss().getBaseSkill().getSkill(one.slot);
        SCOPED_TRACE(skill.skId.text());
        cast(one.slot);
        EXPECT_THAT(marks(), SizeIs(one.marks));
        // Taken before the watch, because by the end of it the marks have vanished.
        const std::string marked = markedOf(field);
        const auto seen = watch("boss" + skill.skId.text());
        const std::string tally = seen.tally(field.size(), attack() * skill.valueRate);
        EXPECT_THAT(tally, MatchesRegex(one.tally == asMarked ? marked : one.tally));
        // The bool counts as 0 or 1: one buff is seen if the skill's record has one, otherwise
        // none.
        EXPECT_THAT(seen.buffs, SizeIs(skill.buff.has_value()));
        // An assertion that stops the test, since the next line reads the first blow.
        ASSERT_THAT(seen.blows, Not(IsEmpty()));
        EXPECT_TRUE(one.marks == 0 || seen.blows[0].at > 0.85) << "a warning leaves time to answer it";
        EXPECT_THAT(marks(), IsEmpty());
        EXPECT_FALSE(boss().getBaseSkill().getSkillBRunning());
    }
}

TEST_F(BossSkills, TheChieftainsFourBlowsGrowAndTheLastReachesFarther) {
    setUp("b01", {{6, 2}, {5, 2}});
    cast(Kong);
    // The warning covers the boss's own cell and reaches as far as 5, 2, but not 4, 2.
    EXPECT_EQ(markedOf({{8, 2}, {7, 2}, {5, 2}, {4, 2}}), "1110");
    std::string blows;
    for (const auto& blow : watch("boss500").blows) blows += formatText("%d:%.1f ", blow.unit, blow.harm / attack());
    // Each entry is the unit and its harm as a multiple of the boss's attack. The nearer unit
    // takes all four blows, while the one at 5, 2 is struck only by the last.
    EXPECT_EQ(blows, "0:1.1 0:1.5 0:2.5 0:2.5 1:2.5 ");
}

TEST_F(BossSkills, ThePirateThrowsBothSpearsAtALoneFoeAndHisRageAddsUp) {
    setUp("b09", {{3, 1}});
    cast(Kong);
    EXPECT_THAT(watch().blows, SizeIs(2));

    // Measured before the first rage, so that the ratio below covers both.
    const double before = attack();
    boss().curHp = boss().hp / 2;
    for (int round = 0; round < 2; ++round) {
        cast(Sha);
        EXPECT_THAT(watch().blows, IsEmpty());
    }
    // Each rage adds a tenth of the first attack, so two give 1.2. Had they multiplied, the result
    // would be 1.21, which the tolerance rejects. Health rises by a tenth of the full amount each
    // time, from 0.5 to 0.7.
    EXPECT_NEAR(attack() / before, 1.2, 0.002);
    EXPECT_NEAR(boss().getHpPer(), 0.7, 0.002);
}

TEST_F(BossSkills, EachChoosesByHisOddsAndHisWounds) {
    // Without this the bosses would follow the fixed tutorial scripts tested below, and their odds
    // would never show.
    the<UserData>().getUserInfo().newbie_ = false;
    // Shares left out are zero, and each row adds up to 1. The pairs of rows for one boss lie on
    // either side of a change: b01 uses Sha at half his health, but Kong at 0.4.
    const struct {
        const char* boss;
        double hp;
        std::array<double, 5> shares;  // of the normal attack, Kong, Sha, Mie and Shen
    } cases[] = {
        {"b01", 0.5, {0.7, 0, 0.3}},           {"b01", 0.4, {0.6, 0.4}},
        {"b03", 1, {0.72, 0.18, 0.1}},         {"b04", 0.6, {0.84, 0.16}},
        {"b13", 0.4, {0.6, 0.2, 0.2}},         {"s01", 0.5, {0, 0, 0, 0, 1}},
        {"s01", 0.4, {0, 0, 0.3, 0.07, 0.63}}, {"s04", 0.4, {0, 0.2, 0.13, 0, 0.67}},
        {"s06", 0.25, {0, 0.73, 0, 0.27}},     {"s06", 0.2, {0, 0.865, 0.135}},
    };
    // With 1500 turns the standard deviation of a share is at most about 0.013, so the tolerance
    // of 0.04 is some three deviations. A share of zero gets no tolerance: one such choice fails
    // the test.
    constexpr int count = 1500;
    for (const auto& one : cases) {
        setUp(one.boss, {{1, 1}});
        boss().curHp = boss().hp * one.hp;
        const std::string done = turns(count);
        for (size_t i = 0; i < one.shares.size(); ++i)
            EXPECT_NEAR(double(std::ranges::count(done, char('0' + i))) / count, one.shares[i],
                        one.shares[i] > 0 ? 0.04 : 0)
                << one.boss << " at " << one.hp << ", choice " << i;
    }
}

TEST_F(BossSkills, InTheTutorialTheyFollowTheirScripts) {
    int told = 0;
    // Has to be called again after each setUp, while the count runs on through all three bosses.
    const auto listen = [&] { stage.director().fightNewbie = [&](NewbieTPointType, BaseSoldier*) { ++told; }; };
    setUp("b01", {{1, 1}});
    listen();
    // Sha at the first turn and Kong at the sixth, with normal attacks between them.
    EXPECT_EQ(turns(8), "20000100");
    EXPECT_EQ(told, 2);

    setUp("s02", {{1, 1}});
    listen();
    EXPECT_EQ(turns(2), "41");
    // Only one more call than before, though s02 used two skills.
    EXPECT_EQ(told, 3);

    the<UserData>().getUserInfo().newbie_step_ = 0;
    setUp("s06", {{1, 1}});
    listen();
    EXPECT_EQ(turns(20), std::string(20, '1'));
    // The 3 calls so far and one for each of the 20 turns.
    EXPECT_EQ(told, 23);
}

TEST(BossLesson, InTheSixthRoomTheBlockIsAlwaysTheFirstThreeColumns) {
    BattleStage stage{account().room("1_6")};
    the<DungeonData>().setCurRoomId("1_6");
    stage.start({.army = {dummy({1, 1})}, .waves = {{{dummy({8, 2}, {}, "s02")}}}});
    // Repeated, so that a block chosen by luck can't pass by landing on 2, 2 once. That cell is
    // the middle of the block, which therefore spans columns 1 to 3.
    for (int round = 0; round < 8; ++round) {
        stage.enemy().doEvent(SoldierEvent::toskill1);
        EXPECT_EQ(stage.enemy().getBaseSkill().memory().curVp, (Cell{2, 2}));
    }
}

TEST_F(BossSkills, SilenceStopsOnlyAnOrdinaryBoss) {
    // The tutorial is still on here, and in its scripts both bosses open with a skill. A normal
    // attack by b01 is therefore the work of the silence, while s02 opens with his fourth skill in
    // spite of it.
    for (const auto& [id, state] : {std::pair{"b01", SoldierState::attack}, {"s02", SoldierState::skill4}}) {
        setUp(id, {{7, 2}});
        boss().addBuff({BuffType::Silence, 5});
        boss().resetAttackCD();
        boss().doAttackEvent();
        EXPECT_EQ(boss().getState(), state) << id;
    }
}

}  // namespace
