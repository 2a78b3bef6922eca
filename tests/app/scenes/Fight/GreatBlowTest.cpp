/*
 * Plays the boss's great blow against a leader and one hero: the call is raised, and a tap on the
 * weapon breaks it, or it runs out and fells a team that could have answered. Each case builds its
 * own stage, so no earlier call or buff carries over. The last test checks that the call's picture
 * keeps its place while the field is zoomed.
 */
#include <gtest/gtest.h>

#include "app/scenes/Fight/FightUI/NorSkBtn.h"
#include "app/scenes/Fight/HudStage.h"
#include "app/scenes/Fight/Soldier/GreatBlow.h"
#include "engine/figure/Figure.h"

namespace {

// The leader and a hero against a boss far away, who only strikes the great blow.
struct GreatBlowStage : HudStage {
    GreatBlowStage() {
        BattlePlan plan = planWith({enumCrystalType::blue});
        plan.waves[0].enemies[0].more = {{"great_blow", 1}};
        startFrozen(plan);
    }

    static bool raised() { return GreatBlow::ofTheWave()->isRaised(); }
    void tapWeapon() { tap(board().shenSkBtn->toWorld(Point{})); }
    // Two are the leader and the one hero of the plan.
    static bool allStand() { return director().getLiveArmyArr().size() == 2; }
};

}  // namespace

TEST(GreatBlow, WhoFollowsTheCallBreaksItWhateverHeDidBefore) {
    // Moments for a tap before the first call. The assertion below makes sure that none is raised
    // yet, so the tap is wasted and must not spoil the answer to the calls that follow.
    for (const double wastedAt : {0.5, 3.0, 6.0, 6.4}) {
        SCOPED_TRACE(wastedAt);
        GreatBlowStage stage;
        stage.wait(wastedAt);
        ASSERT_FALSE(stage.raised());
        stage.tapWeapon();
        for (int call = 0; call < 3; ++call) {
            stage.playUntil(stage.raised, 20);
            stage.wait(call);  // he may take his time
            stage.tapWeapon();
            // No time passes after the tap: it has to break the call at once.
            EXPECT_FALSE(stage.raised());
        }
        stage.wait(5);
        EXPECT_TRUE(stage.allStand());
    }
}

TEST(GreatBlow, FellsWhoCouldAnswerAndDidNot) {
    const std::tuple<const char*, std::function<void(GreatBlowStage&)>, bool> cases[]{
        {"ignored", [](GreatBlowStage&) {}, false},
        {"stunned",
         [](GreatBlowStage& stage) {
             stage.army().addBuff({BuffType::Dizzy, 9});
         },
         true},
        {"silenced",
         [](GreatBlowStage& stage) {
             stage.army().addBuff({BuffType::Silence, 9});
         },
         true},
        {"in another shape", [](GreatBlowStage& stage) { stage.director().bShift = true; }, true},
        {"stunned for a moment",
         [](GreatBlowStage& stage) {
             // One second of stun ends while the call still stands, so he could have answered and
             // is not spared, unlike with nine seconds.
             stage.army().addBuff({BuffType::Dizzy, 1});
         },
         false},
    };
    for (const auto& [how, since, spared] : cases) {
        SCOPED_TRACE(how);
        GreatBlowStage stage;
        stage.playUntil(stage.raised, 20);
        since(stage);
        stage.playUntil([&] { return !stage.raised(); }, 5);
        EXPECT_EQ(stage.allStand(), spared);
        // felledBy has to agree with the outcome: empty exactly when the team was spared.
        EXPECT_EQ(stage.director().felledBy.empty(), spared);
    }
}

TEST(GreatBlow, ItsCallStaysWholeWhileASuperSkillZoomsTheField) {
    GreatBlowStage stage;
    stage.playUntil(stage.raised, 20);
    stage.wait(0.6).shot("design-GreatBlow-called");
    // Kept in a variable because call points into it until the end of the test.
    const std::vector<Figure*> figures = stage.all<Figure>();
    const auto call = std::ranges::find(figures, "greatBlow", &Figure::animation);
    ASSERT_NE(call, figures.end());
    const Rect before = (*call)->worldBox();
    stage.army(1).flashlight.showFlashlight(true, false);
    stage.wait(0.4).shot("design-GreatBlow-zoomed");
    // Proves that the field really is enlarged; otherwise the checks below would pass without a
    // zoom.
    ASSERT_GT(stage.layer().scaleX, 1.3);
    EXPECT_NEAR((*call)->worldBox().origin.x, before.origin.x, 1);
    EXPECT_NEAR((*call)->worldBox().origin.y, before.origin.y, 1);
    // This is the horizontal scale in the world: the call must not grow with the layer.
    EXPECT_NEAR((*call)->toWorld().a, 1, 0.01);
}
