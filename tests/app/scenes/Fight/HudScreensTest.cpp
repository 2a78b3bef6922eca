/*
 * Photographs the full battle HUD and the pages of its pause dialog, plays a fight with the file
 * search path emptied to find pictures that come too late, and checks what Escape does to the
 * pause dialog and to the question above it. The battles come from HudStage::planWith. Two tests
 * drive a HudStage directly, while the pause tests push the plan onto a plain TestStage and have
 * to wait out the opening before the pause button works.
 */
#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Player/UserData.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Fight/FightUI/NorFightHead.h"
#include "app/scenes/Fight/FightUI/PauseLayer.h"
#include "app/scenes/Fight/HudStage.h"
#include "engine/figure/Particles.h"

using enum enumCrystalType;

SCREENS(Battle) {
    const auto pause = [](TestStage& stage) {
        BattlePlan plan = HudStage::planWith({blue, red, yellow});
        plan.sendsEnd = true;  // the random player may well win
        pushBattle(plan);
        // Six seconds, because a tap one second in opens no dialog, as the first BattlePause test
        // shows.
        stage.wait(6).tap("pauseBtn");
    };
    return {{.name = "BattlePause",
             .reach = pause,
             .wayOut = "btnLeave",
             .player = account().full().lv(60),
             .heedsEscape = false}};
}

// The busiest HUD there is, and its pause dialog page by page.
TEST(HudScreens, LookWhole) {
    HudStage stage;
    the<UserData>().getUserInfo().name_ = "Zhuge the Younger";
    BattlePlan plan = HudStage::planWith({blue, red, yellow});
    // planWith puts the leader at index 0 and the three colours at 1 to 3, so this hero is
    // army(4), the one who takes 5000 below.
    plan.army.push_back({{1, 1}, "42_card"});
    plan.waves[0].enemies = {{.cell = {8, 2}, .id = "s02", .more = {{"name", "Tiger of Mount Daxing"}}, .boss = true}};
    plan.fightType = FightType::CountDown;
    stage.startFrozen(plan);
    stage.board().xiangkeSp->visible = true;
    stage.board().initInheritEnergy({red, blue, yellow, blue});
    stage.enemy().underBuffAtk(450, nullptr);
    stage.army(1).underBuffAtk(800, nullptr);
    stage.army(3).addBuff({BuffType::Dizzy, 30});
    stage.army(4).underBuffAtk(5000, nullptr);
    stage.army().addAnger(stage.army().maxAnger * 0.7);
    stage.tap("shenSkBtn").wait(3);
    stage.give({colorful});
    stage.shot("Hud");
    EXPECT_EQ(stage.blemishes(), std::vector<std::string>{});

    stage.tap("pauseBtn");
    // The page is photographed before btnRight is tapped, so the three shots show the first page
    // and the two after it.
    for (int page = 1; page <= 3; ++page) {
        stage.wait(1).shot("Pause" + std::to_string(page));
        EXPECT_EQ(stage.blemishes(), std::vector<std::string>{});
        stage.tap("btnRight");
    }
}

// With nowhere to read from, whatever wasn't read in time stays blank. Skills and buffs load theirs on demand.
TEST(HudScreens, NeedNothingFromDiskOnceTheFightHasBegun) {
    HudStage stage;
    BattlePlan plan = HudStage::planWith({blue, red, yellow});
    plan.waves[0] = {.enemies = {{.cell = {7, 2}, .id = "b01", .hp = 9000, .attack = 30, .boss = true},
                                 {.cell = {8, 1}, .id = "M03", .range = 4, .drops = Json::array({"gold"})}},
                     .obstacles = {{5, 3}},
                     .traps = {{5, 2}}};
    stage.start(plan);
    // Cleared only after start, so that what the start reads is still found and a later read has
    // nowhere to look. The cast is needed because searchPath hands its list out as const.
    const_cast<std::vector<Path>&>(the<Files>().searchPath()).clear();
    stage.give({blue, red, yellow, colorful, blue, red});
    stage.tap("shenSkBtn");

    std::set<std::string> blank;
    // At most 1199 steps of a tenth of a second, about two minutes, unless the layer is over
    // sooner.
    for (int tenth = 1; tenth < 1200 && !stage.layer().over; ++tenth) {
        stage.wait(0.1).scene().wholeBox();
        // Every 40th step, so every four seconds, a head that is ready is touched; the pointer is
        // null when none is.
        if (tenth % 40 == 0 && stage.board().getCanReleaseHead()) stage.board().getCanReleaseHead()->triggerTouch();
        // Looked through at each step and not once at the end, since sprites, particles and
        // figures that live only briefly would be missed. The set keeps each name once.
        for (const Sprite* sprite : stage.all<Sprite>())
            if (!sprite->picture()) blank.insert(sprite->file());
        for (const Particles* particles : stage.all<Particles>())
            if (!particles->style.picture) blank.insert("particles in " + particles->parent()->name);
        for (const Figure* figure : stage.all<Figure>())
            if (!figure->bonePoint("root")) blank.insert(figure->id());
    }
    std::erase_if(blank, [](const std::string& file) { return file.empty() || file.find("Buff/") != file.npos; });
    // Also proves that the loop saw the fight to its end and didn't just run out of steps.
    EXPECT_EQ(stage.state(), FightState::win);
    EXPECT_EQ(blank, std::set<std::string>{});
}

TEST(BattlePause, WaitsUntilTheBlackBetweenWavesHasGoneAndEndsWithEscape) {
    TestStage stage{account().full().lv(60)};
    pushBattle(HudStage::planWith({blue, red, yellow}));
    stage.wait(1).tap("pauseBtn").frame();
    EXPECT_FALSE(stage.isOpen<PauseLayer>());
    stage.wait(5).tap("pauseBtn").frame();
    EXPECT_TRUE(stage.isOpen<PauseLayer>());
    the<Input>().backKey();
    stage.frame();
    EXPECT_FALSE(stage.isOpen<PauseLayer>() || stage.scene().paused());
}

TEST(BattlePause, EscapeClosesTheQuestionWhetherToLeaveAlone) {
    TestStage stage{account().full().lv(60)};
    BattlePlan plan = HudStage::planWith({blue, red, yellow});
    // In this mode btnLeave opens a TipNode first, whereas a Normal battle is left straight away.
    plan.mode = DungeonType::GodWeapon;
    pushBattle(plan);
    stage.wait(6).tap("pauseBtn").settle().tap("btnLeave").settle();
    ASSERT_TRUE(stage.isOpen<TipNode>());
    the<Input>().backKey();
    stage.frame();
    // The first Escape takes away only the question, so the battle must still be paused under its
    // dialog; the second closes that dialog and lets the fight go on.
    EXPECT_TRUE(stage.isOpen<PauseLayer>() && stage.scene().paused());
    EXPECT_FALSE(stage.isOpen<TipNode>());
    the<Input>().backKey();
    stage.frame();
    EXPECT_FALSE(stage.isOpen<PauseLayer>() || stage.scene().paused());
}
