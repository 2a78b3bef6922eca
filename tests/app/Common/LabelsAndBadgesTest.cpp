/*
 * Checks the layout of ColorLabel and the labels and badges built on it, the red, green and double
 * badges, and the player's avatar. The label tests register a 40 by 40 picture, so that widths can
 * be worked out by hand. The badge and avatar tests call the same routines repeatedly on one node,
 * since they are meant to update what is there and not pile up copies.
 */
#include <gtest/gtest.h>

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComVipNode.h"
#include "app/Common/Icons/UIRedTipEx.h"
#include "app/Common/Labels/ComImgLabel.h"
#include "app/TestStage.h"
#include "engine/draw/Pictures.h"

namespace {

struct ColorLabelTest : testing::Test {
    TestStage stage;

    ColorLabelTest() { the<Pictures>().add("icon", Image(40, 40, Color::white)); }
};

TEST_F(ColorLabelTest, LaysItsPiecesInARowAndAlignsOnlyThose) {
    auto& line = stage.add<ColorLabel>();
    const Label& text = line.addString("Costs");
    const float textWidth = text.size.width;
    // The 5 pulls the next piece closer, so the icon takes up 35 of its 40, and the 3 raises it.
    const Sprite& icon = line.addSprite("icon", 5, 3);
    auto stuff = make<Sprite>("icon");
    stuff->setScale(0.5);
    // At half scale it is 20 wide and gets 5 of room on each side, which makes the 30 in the sum
    // below.
    const Node& item = line.addSpriteWithComStuff(std::move(stuff));
    auto inner = make<ColorLabel>();
    inner->addSprite("icon");
    const Node& nested = line.addColorLb(std::move(inner));
    // Added as a plain child and not as a piece, so it must neither widen the line nor move with
    // it.
    const Node& stranger = line.add<Node>();
    EXPECT_FLOAT_EQ(line.getContentWidth(), textWidth + 35 + 30 + 40);
    // Tags count up from 101 in the order of adding: the text has 101, the icon 102.
    EXPECT_EQ(line.childByTag(102), &icon);

    line.setRight();
    EXPECT_FLOAT_EQ(text.box().left(), -line.getContentWidth());
    // The pieces from the icon on are 35 + 30 + 40 = 105 wide, hence -105. Its lower edge is half
    // its height down, raised by 3: -20 + 3 = -17.
    EXPECT_LT(distance(icon.box().origin, {-105, -17}), 0.01);
    // The next piece begins at -105 + 35 = -70, and its room of 5 puts the sprite at -65.
    EXPECT_NEAR(item.box().left(), -65, 0.01);
    EXPECT_NEAR(nested.wholeBox().right(), 0, 0.01);
    EXPECT_EQ(stranger.pos, Point());

    line.cleanUp();
    const Sprite& alone = line.addSprite("icon");
    line.setCenter();
    // cleanUp starts the tags anew, so the single piece gets 101 again.
    EXPECT_EQ(line.childByTag(101), &alone);
    EXPECT_EQ(line.wholeBox(), (Rect{{-20, -20}, {40, 40}}));
}

TEST_F(ColorLabelTest, AHolderKeepsOneIconLabelWithItsFirstIcon) {
    auto& holder = stage.add<Node>();
    holder.name = "cost";
    ComImgLabel::create(holder, {.text = "5", .imgPath = "icon", .space = -5, .align = Align::left}, {100, 0});
    // The holder already has a label, so this changes its text and leaves the place and icon from
    // the first call.
    ComImgLabel& label = ComImgLabel::create(holder, {.text = "70", .imgPath = "missing"});
    EXPECT_EQ(holder.children().size(), 1);
    EXPECT_EQ(stage.text("cost"), "70");
    // Tag 102 is the text behind the icon. The label is at 100, the icon is 40 wide and a space of
    // -5 pushes the text 5 further: 145. With the missing picture it would not add up.
    EXPECT_EQ(label.children()[0]->childByTag(102)->worldBox().left(), 145);
    ComImgLabel::create(holder, {});
    EXPECT_EQ(stage.text("cost"), "5");
}

TEST_F(ColorLabelTest, AVipBadgeIsAsWideAsWhatItShows) {
    const auto widthOf = [](const char* file) { return the<Pictures>().get(file).size().width; };
    const float vip = widthOf("IMGUI/MainCityRes/City/vip.png");
    // The widths come from the pictures themselves, so new artwork doesn't break the test. Level
    // 16 shows the svip picture alone, without a number.
    const std::pair<int, float> cases[] = {{0, vip + 28}, {15, vip + 51}, {16, widthOf("IMGUI/UserInfo/svip.png")}};
    for (const auto& [level, width] : cases) {
        auto& line = stage.add<ColorLabel>();
        line.addVipNode(make<ComVipNode>(level, Align::left, -5));
        EXPECT_EQ(line.getContentWidth(), width);
        // Width and right edge agree only if the badge starts at 0 and leaves no gap at its end.
        EXPECT_EQ(line.wholeBox().right(), width);
    }
}

TEST(BadgeTest, TheGreenDotYieldsToTheRedOne) {
    TestStage stage;
    auto& button = stage.add<Node>();
    UIRedTipEx::extendGreen(button, {}, true);
    // Asking for a badge that is off must not place one that counts later: the next call decides
    // its position.
    UIRedTipEx::extend(button, {1, 1}, false);
    UIRedTipEx::extend(button, {30, 20}, true);
    UIRedTipEx::extendGreen(button, {}, true);
    EXPECT_EQ(button.children().size(), 2);
    EXPECT_EQ(stage.get("redTip").pos, Point(30, 20));
    // Hiding the red dot doesn't bring the green one back by itself; it has to be asked for again.
    UIRedTipEx::setShow(button, UIRedTipEx::Badge::red, false);
    EXPECT_FALSE(stage.shows("greenTip"));
    UIRedTipEx::extendGreen(button, {}, true);
    EXPECT_TRUE(stage.shows("greenTip"));
}

TEST(BadgeTest, DoubleBadgesBlinkInTurnUntilThePeriodEnds) {
    TestStage stage;
    auto& button = stage.add<Node>();
    // State 3 is not one the badge knows, so nothing is created.
    UIRedTipEx::extendDouble(button, {}, 3);
    EXPECT_TRUE(button.children().empty());
    UIRedTipEx::extendDouble(button, {10, 10}, 1);
    UIRedTipEx::extendDouble(button, {10, 10}, 2);
    const Node &have = stage.get("haveDoubleTip"), &down = stage.get("haveDownTip");
    stage.wait(0.25);
    // The same state again, in the middle of a blink: it must neither move the badges nor start
    // the blink over.
    UIRedTipEx::extendDouble(button, {99, 99}, 2);
    stage.wait(0.75);
    EXPECT_EQ(have.pos, Point(10, 10));
    // One second after the start, the first badge is at full strength and the other is faded out.
    EXPECT_NEAR(have.scaleX, 0.8, 0.01);
    EXPECT_NEAR(have.opacity, 255, 9);
    EXPECT_NEAR(down.opacity, 0, 9);

    // The blink runs on to the end of its period before both are hidden, with the opacity back at
    // full so that the next showing starts right.
    UIRedTipEx::extendDouble(button, {}, 0);
    stage.wait(0.5);
    EXPECT_FALSE(have.visible || down.visible);
    EXPECT_NEAR(have.opacity, 255, 9);
}

TEST(AvatarTest, ShowsWhatThePlayersRecordSays) {
    struct Case {
        const char* record;
        std::string head, frame, ground, level;
        bool headOverFrame = false;
    };
    // The avatar in avatar_info wins over the outer one, a level may be a number or a text, and
    // vip_1 has no frame of its own. Names with a slash give no head and the normal frame.
    const Case cases[] = {
        {R"({"avatar": "12_card", "frame": "vip_12", "lv": 7})", "Card/Head/12_card", "vip_12", "normal", "7"},
        {R"({"avatar": "x", "frame": "vip_1", "avatar_info": {"avatar": "1_leader"}})", "Card/Head/1_leader", "normal",
         "normal", "", true},
        {R"({"avatar": "customer", "frame": "king", "lv": "80"})", "MainCityRes/ChatRes/customerHead", "king", "king",
         "80"},
        {R"({})", "", "normal", "normal", ""},
        {R"({"avatar": "../../Common/gold", "frame": "a/b"})", "", "normal", "normal", ""},
    };
    TestStage stage;
    // One avatar takes the records in turn, so the level of one must not stay on for the next that
    // has none.
    auto& avatar = stage.add<ComLeaderHead>();
    const auto pictureOf = [&](const char* name) { return stage.get<Sprite>(name).file(); };
    const std::string folder = "IMGUI/MainCityRes/City/headRes/";
    for (const Case& one : cases) {
        SCOPED_TRACE(one.record);
        avatar.updateUI(PlayerHead::of(Json::parse(one.record)));
        // With the head hidden, both sides come to "IMGUI/.png", which lets an empty head stand
        // for none.
        EXPECT_EQ(stage.shows("leaderHead") ? pictureOf("leaderHead") : "IMGUI/.png", "IMGUI/" + one.head + ".png");
        EXPECT_EQ(pictureOf("headBox"), folder + "head_box_" + one.frame + ".png");
        EXPECT_EQ(pictureOf("headBg"), folder + "head_bg_" + one.ground + ".png");
        EXPECT_EQ(pictureOf("userLevelBg"), folder + "head_lv_" + one.ground + ".png");
        EXPECT_EQ(stage.shows("userLv") ? stage.text("userLv") : "", one.level);
        EXPECT_EQ(stage.get("leaderHead").z > stage.get("headBox").z, one.headOverFrame);
    }
    avatar.updateUI(std::nullopt);
    EXPECT_FALSE(stage.shows("headBox"));
}

}  // namespace
