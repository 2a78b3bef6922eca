// The reach that the tables give a unit must suit its figure, and the way it fights.

#include <gtest/gtest.h>

#include <set>

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Data/Dict/ConfigFunc.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/BattleStage.h"
#include "app/scenes/Fight/FightCommon/Stats/Damage.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"

// Each hero of cardconfig plays one attack here, with the events of its frames gathered by the
// callback before anything is compared.
TEST(ReachOfTheTables, AHeroWhoFightsFromAfarSendsAMissileAndEachAttackIsAWholeOne) {
    constexpr int longestArm = 2;
    TestStage stage;
    for (const auto& [cid, row] : the<ConfigFunc>().getConfig("cardconfig").members()) {
        const std::string id = HFunc::getFightCid(cid);
        Figure& hero = stage.add<Figure>(ArmatureFile::unit(id));
        // Blows are counted from 1, and getRate gives the share of each by its number.
        int shots = 0, blows = 0;
        double dealt = 0;
        hero.onFrameEvent = [&](const std::string& event) {
            shots += event == "SHOT";
            if (event == "ATTACK") dealt += AtkSegmentCfg::getRate(id, ++blows);
        };
        hero.play("attack");
        while (hero.playing()) stage.frame(0.2);
        hero.remove();

        // One shot with no rated blow passes, and so do two blows of 0.5 each; a shot beside a
        // full set of blows would give 2. The comparison is exact, so the rates must add up to 1
        // without a rounding error.
        EXPECT_EQ(dealt + shots, 1) << cid;
        // A range of 2 must bring no shot, and a range of 3 at least one.
        EXPECT_EQ(shots > 0, row["range"].toInt() > longestArm) << cid;
        if (shots > 0) EXPECT_TRUE(stage.add<Figure>(ArmatureFile::skill(id)).hasAnimation("attack")) << cid;
    }
}

// A big boss never walks, and his proxies keep even a swordsman two columns away.
TEST(ReachOfTheTables, EachBigBossOfTheTablesAnswersSwordsmenAndArchers) {
    BattleStage stage;
    // Being a set, it keeps a boss who stands in several rows with the same range just once.
    std::set<std::pair<std::string, int>> bosses;
    for (const auto& [key, row] : the<ConfigFunc>().getConfig("dungeonmonsterconfig").members())
        if (row["cid"].toText().starts_with('s')) bosses.emplace(row["cid"].toText(), row["attack_range"].toInt());
    // With no boss found the loops below would pass without testing.
    ASSERT_FALSE(bosses.empty());

    for (const auto& [id, range] : bosses)
        for (const int attackersRange : {1, 5}) {
            stage.start(
                {.army = {{.cell = {1, 2}, .hp = 1e6, .range = attackersRange}},
                 .waves = {{.enemies = {{.cell = {8, 2}, .id = id, .hp = 1e9, .range = range, .boss = true}}}}});
            const auto inSkill = [&] { return stage.enemy().getBaseSkill().getSkillBRunning(); };
            // First the attackers must hurt him from where they can stand; then he has a limit of
            // 5 to begin a skill.
            stage.playUntil([&] { return stage.enemy().curHp < stage.enemy().hp; });
            EXPECT_NO_THROW(stage.playUntil(inSkill, 5)) << id << " against a reach of " << attackersRange;
            stage.leave();
        }
}
