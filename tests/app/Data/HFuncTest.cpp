/*
 * Checks the shared helpers for rounding, id conversion, the player's figure, random draws, list
 * removal and effects on node trees. Most are plain functions tried with tables of input and
 * result. The figure depends on user and item data, and the tree functions change nodes and the
 * passing of time, so those tests build a stage first.
 */
#include <gmock/gmock.h>

#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/TestStage.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

TEST(HFunc, RoundsHalfTowardsPlusInfinity) {
    // The last case is the largest double below one half: adding 0.5 to it gives exactly 1, so
    // rounding by floor(x + 0.5) would answer 1 instead of 0.
    const std::pair<double, int64_t> cases[]{{2.4999, 2}, {2.5, 3}, {-2.5, -2},
                                             {-2.51, -3}, {7, 7},   {0.49999999999999994, 0}};
    for (const auto& [number, rounded] : cases) EXPECT_EQ(HFunc::getSWNumber(number), rounded) << number;
}

TEST(HFunc, ConvertsIds) {
    // A function pointer can't use a default argument, so the lambda makes the one-argument call
    // of getLeaderArmId fit the table.
    const auto armId = [](std::string_view id) { return HFunc::getLeaderArmId(id); };
    const std::tuple<std::string (*)(std::string_view), std::string_view, std::string_view> cases[]{
        {HFunc::getFightCid, "12_card", "12"},
        {HFunc::getFightCid, "12_card_patch", "12"},
        {HFunc::getFightCid, "1_leader", "1_leader"},
        {HFunc::getCVCid, "1_leader", "a01"},
        {HFunc::getCVCid, "7_card", "7"},
        {HFunc::getDefaultLeaderIdByAnimId, "a13", "a01"},
        {HFunc::getDefaultLeaderIdByAnimId, "a02", "a02"},
        {HFunc::getDefaultLeaderIdByAnimId, "12", "12"},
        {HFunc::getDefaultLeaderIdByAnimId, "", ""},
        {HFunc::convertArmLeaderId, "a04", "4_leader"},
        {HFunc::convertArmLeaderId, "a05", "a05"},
        {HFunc::convertArmLeaderId, "a011", "a011"},
        {armId, "3_leader", "a03"},
        {armId, "a12", "a12"},
    };
    for (const auto& [convert, id, expected] : cases) EXPECT_EQ(convert(id), expected) << id;
    EXPECT_EQ(HFunc::getLeaderArmId("2_leader", "a21"), "a21");
    EXPECT_EQ(HFunc::checkCidInt("12_card"), 12);
}

TEST(HFunc, ThePlayersFigureFollowsLeaderFashionAndForm) {
    TestStage stage;
    UserModule& user = the<UserData>().getUserInfo();
    user.leader_id_ = "2_leader";
    user.leader_fashion_ = "9_fashion";
    EXPECT_EQ(HFunc::getMyLeaderAnimIdByFashion(), "a02") << "a fashion that is not owned";
    stage.setTable("itemconfig", R"({"9_fashion": {"type": "a21"}})");
    // The fashion takes effect only once the item is owned, and its figure is then read from the
    // type in itemconfig. The arm id ignores fashion and stays a02.
    the<ItemData>().addItemWithTab({{"9_fashion", 1}});
    EXPECT_EQ(HFunc::getMyLeaderAnimIdByFashion(), "a21");
    EXPECT_EQ(HFunc::getMyLeaderArmId(), "a02");
    // The form overrides both leader and fashion: the arm id and the figure turn into a05.
    user.shaper_ = "3_leader";
    EXPECT_EQ(HFunc::getMyLeaderArmId(), "a05");
    EXPECT_EQ(HFunc::getMyLeaderAnimIdByFashion(), "a05");
}

TEST(HFunc, DrawsCoverTheirRangeAndFallIntoNoLoop) {
    Stage stage;
    // Five different numbers can't be drawn from three, so the whole range comes back instead of
    // an endless search. A range whose start lies above its end gives none.
    EXPECT_THAT(HFunc::getNNumRandom(1, 3, 5), UnorderedElementsAre(1, 2, 3));
    EXPECT_THAT(HFunc::getNNumRandom(4, 3, 2), ElementsAre());
    EXPECT_EQ(HFunc::getNNumRandom(1, 9, 4).size(), 4u);
    std::set<int64_t> seen;
    // With even draws a given value is missed with a chance of about e^-20, so all 1000 turning up
    // is as good as certain.
    for (int i = 0; i < 20'000; ++i) seen.insert(HFunc::random(1, 1000));
    EXPECT_EQ(seen.size(), 1000u);
    EXPECT_EQ(*seen.begin(), 1);
    EXPECT_EQ(*seen.rbegin(), 1000);
}

TEST(HFunc, RemovesFromListsInPlace) {
    std::vector list{1, 2, 1, 3, 2};
    HFunc::removeTableOverlay(list);
    EXPECT_THAT(list, ElementsAre(1, 3, 2));

    // The neighbours 2 and 4 both have to go; a loop that steps on after erasing would skip the 4.
    list = {1, 2, 4, 3, 6, 5};
    HFunc::removeTabelEle(list, [](int n, size_t) { return n % 2 == 0; });
    EXPECT_THAT(list, ElementsAre(1, 3, 5));

    list = {7, 8, 7};
    // Only the first 7 is removed, and a value that isn't there changes nothing.
    HFunc::removeTableEleByValue(list, 7);
    HFunc::removeTableEleByValue(list, 9);
    EXPECT_THAT(list, ElementsAre(8, 7));
}

TEST(HFunc, AUnitCountsWhileItHasAnIdAndLives) {
    struct Unit {
        std::string initId;
        bool dead = false;
        bool getBDead() const { return dead; }
    };
    const Unit alive{"1_card"}, dead{"1_card", true}, nameless;
    EXPECT_TRUE(HFunc::isSoldierValid(&alive));
    // All entries of the braced list need one type, hence the cast of nullptr.
    for (const Unit* unit : {&dead, &nameless, static_cast<const Unit*>(nullptr)})
        EXPECT_FALSE(HFunc::isSoldierValid(unit));
}

TEST(HFunc, GreyPauseAndSpeedReachTheWholeTree) {
    TestStage stage;
    Node& top = stage.add<Node>();
    Node& leaf = top.add<Node>().add<Node>();
    HFunc::setAllGray(top);
    // Grey is set on the whole tree but removed from this node alone, so the grandchild stays
    // grey.
    HFunc::removeGray(top);
    EXPECT_EQ(top.grey, Grey::none);
    EXPECT_EQ(leaf.grey, Grey::stone);

    // The move covers 100 a second. The paused half second adds nothing, and half a second at
    // double speed adds 100; without the pause it would be 150.
    leaf.run(moveBy(2, {200, 0}));
    HFunc::setPause(top);
    stage.wait(0.5);
    HFunc::setResume(top);
    HFunc::setWorldTimeScale(2);
    stage.wait(0.5);
    EXPECT_NEAR(leaf.pos.x, 100, 0.1);
}
