/*
 * Follows a jump to a dungeon room, from the check that the room is open to the way back.
 * jumpToDungeon records its target in the JumpFunc object, and the next frame pushes the map,
 * which uses up the pending jump.
 */
#include <gmock/gmock.h>

#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/CampaignStars.h"
#include "app/Language/Language.h"
#include "app/TestStage.h"

TEST(JumpFunc, ALockedRoomChangesNothing) {
    TestStage stage;
    // Without a star 1_2 counts as not won, which keeps 1_3 locked.
    setStars({{"1_1", 3}, {"1_2", 0}});
    JumpFunc& jump = the<JumpFunc>();
    jump.jumpToDungeon("1_3", 5, "goBack", "7_item");
    stage.frame();
    EXPECT_TRUE(stage.toasted("Not open yet. First win battle 1-2."));
    EXPECT_EQ(the<Director>().sceneCount(), 1u);
    // A refused jump must leave no trace that a later screen could take for a real one.
    EXPECT_FALSE(jump.willJump() || jump.getBPassDungeon() || jump.fromName || jump.getClearCityFunc());
}

TEST(JumpFunc, AJumpPushesTheMapAndKeepsWhatTheWayBackNeedsUntilARestart) {
    TestStage stage;
    setStars({{"1_2", 1}});
    JumpFunc& jump = the<JumpFunc>();
    std::string cleared;
    ComFunc::setClearCityFunc({stage.scene(), [&] { cleared += "bag"; }});
    jump.jumpToDungeon("1_3", 5, "goBack", "7_item");
    // Set after the jump, so it must not replace the function that the jump has kept: cleared
    // stays "bag".
    ComFunc::setClearCityFunc({stage.scene(), [&] { cleared += "later"; }});
    EXPECT_EQ(jump.curJumpType, JumpFunc::JumpType("1_3"));
    stage.frame();
    EXPECT_EQ(the<Director>().sceneCount(), 2u);
    EXPECT_TRUE(jump.getBPassDungeon());
    EXPECT_EQ(jump.itemId, "7_item");
    jump.getClearCityFunc()();
    EXPECT_EQ(cleared, "bag");
    EXPECT_FALSE(jump.willJump()) << "the map has opened the room";

    // The map has used up the jump, so it is set again to show that the reset leaves type and
    // number alone and clears just fromName and itemId.
    jump.setJumpType("1_3");
    jump.resetJumpDungeon();
    EXPECT_FALSE(jump.fromName || jump.itemId);
    EXPECT_EQ(jump.curJumpType, JumpFunc::JumpType("1_3"));
    EXPECT_EQ(jump.needNum, 5);

    the<MyApp>().reLogin();
    stage.frame();
    // Fetched anew instead of through jump, because the login starts over with fresh state.
    EXPECT_FALSE(the<JumpFunc>().willJump() || ComFunc::getClearCityFunc());
}
