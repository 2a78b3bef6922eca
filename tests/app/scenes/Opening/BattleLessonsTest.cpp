// What the battles of the first rooms teach.

#include <gtest/gtest.h>

#include "app/Data/Campaign/DungeonData.h"
#include "app/Language/Language.h"
#include "app/scenes/Fight/FightUI/NorFightHead.h"
#include "app/scenes/Fight/FightUI/NorSkBtn.h"
#include "app/scenes/Fight/HudStage.h"

using Language::getLanText;

namespace {

constexpr auto yellow = enumCrystalType::yellow;
constexpr Point field{667, 420};

// With one point of health it falls to the first blow, which lets the next wave come.
Fighter weakling() {
    return {.cell = {7, 2}, .hp = 1};
}

// Has so much health and so little attack that neither side falls by itself; the battle ends when
// a test kills it.
Fighter wall(std::string id = "M02") {
    return {.cell = {8, 2}, .id = std::move(id), .hp = 1e9, .attack = 1, .range = 8};
}

// The leader and a yellow hero, in a room of the first floor.
class Lesson : public HudStage {
public:
    // `newestRoom` sets how far the account has come, apart from the room that is fought. Left
    // empty, both are the same; with "1_1" and "2_1" an old room is fought again.
    Lesson(int step, const std::string& room, std::vector<WavePlan> waves, const std::string& newestRoom = {})
        : HudStage(account().given("14_card").inTutorial(step).room(newestRoom.empty() ? room : newestRoom)) {
        the<DungeonData>().setCurRoomId(room);
        BattlePlan plan = planWith({yellow});
        plan.waves = std::move(waves);
        plan.mode = DungeonType::Time;
        start(plan);
    }

    // Plays up to 30 seconds for a hint, then lets one second pass and expects the fight's own
    // clock to stand still meanwhile.
    std::string awaitHint() {
        playUntil([&] { return shows("guideText"); }, 30);
        const double stopped = director().getFSTime();
        wait(1);
        if (std::getenv("SHOTS_DIR")) shot("lesson-" + the<DungeonData>().getCurRoomId());
        EXPECT_EQ(director().getFSTime(), stopped) << "the battle waits";
        return text("guideText");
    }

    // Compares the fight's clock with itself over 0.3 seconds, so it tells a halted battle from
    // one that is merely quiet.
    bool runs() {
        const double before = director().getFSTime();
        wait(0.3);
        return director().getFSTime() > before;
    }

    // Waits for an earlier toast to go first, or it would be taken for the answer to this tap. The
    // tap itself may leave a new one behind.
    bool blocked() {
        playUntil([&] { return !shows("toast"); });
        return tap(field).shows("toast");
    }
};

}  // namespace

TEST(BattleLessons, TheFirstRoomTeachesTheGodWeaponAndBlocksItsLaterWaves) {
    Lesson stage{1, "1_1", {{.enemies = {weakling()}}, {.enemies = {wall()}}}};
    EXPECT_EQ(stage.awaitHint(), getLanText("FightNewbieTip1"));
    EXPECT_FALSE(stage.shows("pauseBtn") || stage.shows("autoBtn"));
    EXPECT_TRUE(stage.shows("huSkBtn/lock"));
    EXPECT_TRUE(stage.blocked() && !stage.runs());

    stage.tap("shenSkBtn");
    EXPECT_EQ(stage.army().getState(), SoldierState::skill4);
    EXPECT_FALSE(stage.blocked());
    stage.playUntil([&] { return stage.layer().getCurFightStep() == 2 && stage.state() == FightState::fight; });
    // Being blocked and standing still are separate things: here taps on the field are refused
    // while the battle goes on.
    EXPECT_TRUE(stage.blocked() && stage.runs());
}

TEST(BattleLessons, TheSecondRoomPointsTwiceAtAHeadThatIsReady) {
    Lesson stage{3, "1_2", {{.enemies = {wall()}}}};
    for (const char* hint : {"FightNewbieTip2", "FightNewbieTip3"}) {
        the<EnergyData>().addEnergyBySkill(yellow, enumEnergyAddType::Skill);
        const double asked = stage.director().getFSTime();
        EXPECT_EQ(stage.awaitHint(), getLanText(hint));
        // The fight's clock stands during the hint, so the second waited in `awaitHint` does not
        // count towards these 6.
        EXPECT_LT(stage.director().getFSTime() - asked, 6) << "the cooldown is a short one";
        EXPECT_TRUE(stage.blocked());
        stage.tap(stage.headOf(yellow));
        EXPECT_EQ(stage.army(1).getState(), SoldierState::skill3);
    }
    // A third charge brings no third hint, though the field stays blocked until the enemy is dead.
    stage.give({yellow});
    stage.wait(6);
    EXPECT_FALSE(stage.shows("guidePointer"));
    EXPECT_TRUE(stage.blocked() && stage.runs());
    stage.enemy().kill();
    EXPECT_FALSE(stage.blocked());
}

TEST(BattleLessons, ASilencedHeroStopsNothing) {
    Lesson stage{3, "1_2", {{.enemies = {wall()}}}};
    // The silence comes before the energy, so the hero is never both charged and able to use his
    // skill, and no hint is due.
    stage.army(1).addBuff({BuffType::Silence, 60});
    stage.give({yellow});
    EXPECT_TRUE(stage.runs());
    EXPECT_FALSE(stage.shows("guidePointer") || stage.blocked());
}

TEST(BattleLessons, ABossWhoWindsUpIsAnsweredOnce) {
    const std::tuple<int, const char*, const char*, const char*, const char*, SoldierState> cases[]{
        {5, "1_3", "b01", "FightNewbieTip4", "shenSkBtn", SoldierState::skill4},
        {10, "1_6", "s02", "FightNewbieTip5", "huSkBtn", SoldierState::skill5},
    };
    for (const auto& [step, room, boss, hint, button, skill] : cases) {
        SCOPED_TRACE(room);
        Lesson stage{step, room, {{.enemies = {wall(boss)}}}};
        EXPECT_EQ(stage.awaitHint(), getLanText(hint));
        stage.tap(button);
        EXPECT_EQ(stage.army().getState(), skill);
        // Asks for the lesson a second time; as it has been answered, neither the block nor the
        // pointer may return.
        stage.director().checkNewbie(NewbieTPointType::Default);
        EXPECT_FALSE(stage.blocked() || stage.shows("guidePointer"));
        EXPECT_TRUE(stage.runs());
    }
}

TEST(BattleLessons, AHintThatComesAfterTheLastBlowIsDropped) {
    Lesson stage{5, "1_3", {{.enemies = {wall()}}}};
    // No frame is played between the request and the kill, so the hint is still pending when the
    // battle is decided. If it stopped the fight then, the win would not be reached.
    stage.director().checkNewbie(NewbieTPointType::Default);
    stage.enemy().kill();
    EXPECT_EQ(stage.playToEnd(), FightState::win);
}

TEST(BattleLessons, ARoomThatIsFoughtAgainOnlyLacksItsKeys) {
    // Step 12 with rooms open up to 2_1: the lessons of 1_1 are over, so only the pause and auto
    // buttons are missing.
    Lesson stage{12, "1_1", {{.enemies = {wall()}}}, "2_1"};
    EXPECT_FALSE(stage.blocked() || stage.shows("guidePointer"));
    EXPECT_FALSE(stage.shows("pauseBtn") || stage.shows("autoBtn") || stage.shows("huSkBtn/lock"));
}
