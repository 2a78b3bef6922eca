/*
 * Checks when a feature is open and how a closed one is shown. A feature is tied to a row of the
 * help table by its guide step, and a row may also name a room in which a star is needed. A
 * refusal toasts the text of the row unless the caller asks for quiet.
 */
#include <gmock/gmock.h>

#include "app/Common/Icons/LittleLock.h"
#include "app/Data/CampaignStars.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/TestStage.h"

namespace {

struct Unlocks : testing::Test {
    TestStage stage;

    Unlocks() {
        stage.setTable("guidehelpconfig",
                       R"({"17": {"desc": "No arena yet"}, "38": {"desc": "No map yet", "room_id": "4_2"}})");
    }
};

}  // namespace

TEST_F(Unlocks, AFeatureOpensOnceTheGuideHasPassedIt) {
    EXPECT_TRUE(ComFunc::checkOpen(Feature::corwAttack));
    // Standing on step 17 is not enough for the feature of row 17: the guide has to be past it.
    the<UserData>().getUserInfo().next_guide_step_ = 17;
    EXPECT_TRUE(ComFunc::checkOpen(Feature::leaderDec));
    // The quiet call has to come first, since the other one leaves the toast behind.
    EXPECT_FALSE(ComFunc::checkOpen(Feature::pvp, Quiet::yes));
    EXPECT_FALSE(stage.toasted("No arena yet"));
    EXPECT_FALSE(ComFunc::checkOpen(Feature::pvp));
    EXPECT_TRUE(stage.toasted("No arena yet"));
}

TEST_F(Unlocks, SomeFeaturesOpenWithAStarInTheirRoom) {
    // Stars in another room do not help: 4_2 itself has none yet.
    setStars({{"4_1", 3}, {"4_2", 0}});
    EXPECT_FALSE(ComFunc::getIsOpen(Feature::SLG));
    EXPECT_TRUE(stage.toasted("No map yet"));
    setStars({{"4_2", 1}});
    EXPECT_TRUE(ComFunc::getIsOpen(Feature::SLG));
    EXPECT_FALSE(ComFunc::getIsOpen(Feature::corwAttack)) << "it has no row";
}

TEST_F(Unlocks, ANodeGetsOneLockAndItsColourBack) {
    Node& button = stage.add<Node>();
    ComFunc::showLittleLock(&button, {5, 6}, true, 0.5);
    const Node& lock = *button.children().at(0);
    EXPECT_TRUE(lock.visible && lock.size.width > 0);
    EXPECT_EQ(button.tint, (Color{100, 100, 100}));

    // The lock is hidden, not removed, so the reference above stays valid and the button keeps a
    // single child.
    ComFunc::showLittleLock(&button, {}, false);
    EXPECT_EQ(button.children().size(), 1);
    EXPECT_FALSE(lock.visible);
    EXPECT_EQ(button.tint, (Color{255, 255, 255}));
}
