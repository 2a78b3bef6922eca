/*
 * Checks the popup that lists where an item can be got, from the opening of a row to what its tap
 * leaves behind. foundAt() gives one item whatever sources a test wants, and openGetWay() shows
 * them over the city. The callback handed in tells whether the opener was asked to close.
 */
#include <gtest/gtest.h>

#include "app/Common/Prompts/GetWayNode.h"
#include "app/Common/Prompts/PathJumpNode.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Rules/Awards.h"
#include "app/Language/Language.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"

namespace {

StuffInfo foundAt(std::vector<std::string> sources) {
    StuffInfo stuff = ComFunc::getStuffInfoById("12_item");
    stuff.get_way_ = std::move(sources);
    return stuff;
}

ScreenRow popupOf(std::string name, std::function<StuffInfo()> stuff) {
    // The item is asked for when the row is played and not when the table is built.
    return {.name = std::move(name), .reach = [stuff](TestStage& stage) { openGetWay(stage.scene(), stuff()); }};
}

}  // namespace

SCREENS(GetWay) {
    return {popupOf("GetWay",
                    [] {
                        return foundAt({"1_3", "shopItem", "pvp"});
                    }),
            popupOf("GetWayTokens",
                    [] {
                        return ComFunc::getAwardInfo({"1_card_message", 2});
                    }),
            popupOf("GetWayNowhere", [] { return foundAt({}); })};
}

TEST(GetWay, EachKindOfRowLeadsWhereItShould) {
    // What a tap should do at once: call the opener's callback, leave the popup open, change the
    // scene.
    struct Case {
        std::string source;
        bool closesOpener, stays, leavesScene;
    };
    for (const Case& c :
         {Case{"1_1", false, false, true}, Case{"1_3", false, false, false}, Case{"buy_gold", true, false, false},
          Case{"unionItem", false, true, false}, Case{"nowhere", false, true, false}}) {
        SCOPED_TRACE(c.source);
        CityStage stage{account().lv(60)};
        const Scene* city = &stage.scene();
        int closed = 0;
        openGetWay(stage.scene(), foundAt({c.source}), {7, "12_item", [&] { ++closed; }});
        // Weak, so it turns false once the popup is gone.
        const Weak<GetWayNode> popup = *stage.all<GetWayNode>().at(0);
        stage.settle().tap("source").frames(2);

        EXPECT_EQ(closed, c.closesOpener);
        EXPECT_EQ(bool(popup), c.stays);
        EXPECT_EQ(&stage.scene() != city, c.leavesScene);
        EXPECT_EQ(stage.toasted("Not open yet. First win battle 1-2."), c.source == "1_3");
        if (!c.leavesScene) continue;
        EXPECT_EQ(the<JumpFunc>().needNum, 7);
        EXPECT_EQ(the<JumpFunc>().itemId, "12_item");
        // A row that leaves the scene holds the callback back; it runs, once, through this
        // function.
        the<JumpFunc>().getClearCityFunc()();
        EXPECT_EQ(closed, 1);
    }
}

TEST(GetWay, ADragScrollsAndClosingByHandTellsNobody) {
    CityStage stage;
    bool told = false;
    openGetWay(stage.scene(), foundAt({"1_1", "buy_gold", "pvp", "star", "gacha"}), {.onJump = [&] { told = true; }});
    // The drag begins and ends on the list and must count neither as a tap on a row nor as a
    // dismissal.
    stage.settle().drag({667, 200}, {667, 400}).settle();
    EXPECT_TRUE(stage.isOpen<GetWayNode>());
    stage.tap(Point{30, 375}).settle();
    EXPECT_FALSE(stage.isOpen<GetWayNode>());
    EXPECT_FALSE(told);
}

TEST(GetWay, OnTheWorldMapARowFirstLeavesTheMap) {
    CityStage stage;
    const Scene* city = &stage.scene();
    // A bare scene on top of the city stands in for the map; the row has to uncover the same city
    // scene, not a new one.
    the<Director>().push(make<Scene>());
    stage.frame();
    GetWayNode::jumpForSLG("gold");
    stage.settle().tap(*stage.all<PathJumpNode>().at(0)).settle();
    EXPECT_EQ(&stage.scene(), city);
}
