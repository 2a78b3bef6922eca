/*
 * Puts the game's small controls on one stage in fixed rows, takes a screenshot and then searches
 * the whole scene for shown sprites without a picture. The fixture's buttons, labels and heads
 * each fill their own part of the screen, with put placing the nodes. The test calls them before
 * the wait and the press, which needs the button that buttons() names "pressed".
 */
#include <gtest/gtest.h>

#include <set>

#include "app/Common/Buttons/BtnListNode.h"
#include "app/Common/Buttons/QVButtonEx.h"
#include "app/Common/Icons/CircleClip.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComVipNode.h"
#include "app/Common/Icons/UIRedTipEx.h"
#include "app/Common/Icons/UISpriteEx.h"
#include "app/Common/Labels/ComImgLabel.h"
#include "app/Common/Labels/ComProgress.h"
#include "app/Common/Labels/NumAddNode.h"
#include "app/Common/Labels/NumIcon.h"
#include "app/Data/Rules/Colors.h"
#include "app/TestStage.h"
#include "engine/draw/ColorLayer.h"

namespace {

// All controls in their states, on the game's own pictures.
struct ControlsGalleryTest : testing::Test {
    TestStage stage;

    // Forwards the arguments to the control's constructor and sets the position afterwards. The
    // stage keeps the node; the reference returned is for chaining further calls.
    template <class T, class... A>
    T& put(Point pos, A&&... args) {
        T& node = stage.add<T>(std::forward<A>(args)...);
        node.pos = pos;
        return node;
    }

    void buttons() {
        // Columns are 215 apart, so column 5, the last one used, is at 130 + 5 * 215 = 1205.
        const auto button = [&](int column, const char* text) -> QVButton& {
            return put<QVButton>({130 + column * 215, 670}, "IMGUI/Common/anniu1.png",
                                 QVButton::Caption{text, 28, AnniuOLColor[1]});
        };
        UIRedTipEx::extend(button(0, "Plain"), {88, 28}, true);
        // The test finds the button to hold down by this name.
        button(1, "Pressed").name = "pressed";
        button(2, "Dimmed").setDark(true);
        button(3, "Dark").DarkBtn();
        button(4, "Disabled").setBtnEnabled(false);
        UIRedTipEx::extendHaveDouble(button(5, "Double"), {50, 24}, true);

        auto& tabs = put<BtnListNode>({130, 560}, BtnListNode::Items{{.itag = 1, .text = "Items"},
                                                                     {.itag = 2, .pt = {180, 0}, .text = "Shards"},
                                                                     {.itag = 3, .pt = {360, 0}, .text = "Gear"}});
        tabs.setState(1);
        // Index 1 is the second tab, which gets the green badge.
        UIRedTipEx::extendGreen(*tabs.myBtnList()[1], {72, 22}, true);
        const QVButtonEx::Faces off{"IMGUI/Common/label_off.png", "IMGUI/MainCityRes/City/vip.png"};
        UIRedTipEx::extendDownDouble(put<QVButtonEx>({700, 560}, QVButtonEx::Params{off, off}), {50, 22}, true);
        // The same control with a two-digit number and with a six-digit one, to show how it copes
        // with both widths.
        put<NumAddNode>({1070, 560}, 0, 999999).setMyNum(25);
        put<NumAddNode>({1070, 470}, 0, 999999).setMyNum(999999);
    }

    void labels() {
        // One line mixes text, a VIP badge and sprites. Centring comes last because it shifts the
        // pieces that are already in the line.
        auto& line = put<ColorLabel>({400, 470});
        line.addStringOutline({.text = "Reach ", .color = QualityColor::green});
        line.addVipNode(make<ComVipNode>(12, Align::left));
        line.addString(" to get");
        auto icon = make<Sprite>("IMGUI/Stuff/StuffCase/scase4.png");
        // Has to be done before the sprite is moved into the line, as the pointer is given away
        // there.
        icon->setScale(0.4f);
        line.addSpriteWithComStuff(std::move(icon));
        line.addString("for ");
        line.addSprite("IMGUI/Common/diamond.png");
        line.addString("280", QualityColor::gold);
        line.setCenter();

        put<ComImgLabel>({110, 380}, ComImgLabel::Params{.text = "12000", .space = -5});
        put<NumIcon>({320, 380}, NumIcon::Params{.num = 123456});
        put<NumIcon>({550, 380},
                     NumIcon::Params{.num = 987654321, .iconname = "IMGUI/Common/gold.png", .isLong = true});
        put<ComVipNode>({750, 380}, 0);
        put<ComVipNode>({860, 380}, 16);
        put<ComProgress>({1070, 380}, "Img/Fight/bloodBg.png", "Img/Fight/blood2.png").setProgress(60);
    }

    void heads() {
        // Covers leader and card heads with and without a frame, a head without a level, and a
        // wholly empty record.
        const PlayerHead players[] = {{{"1_leader"}, 8},
                                      {{"1_card", "vip_1"}, 45},
                                      {{"2_leader", "vip_12"}, 120},
                                      {{"2_card", "vip_15"}, 99},
                                      {{"customer"}},
                                      {}};
        // The column goes up inside the position, which places the six heads from x = 110 to x =
        // 860. The dark one after the loop takes the next place, 1010.
        for (int column = 0; const PlayerHead& player : players)
            put<ComLeaderHead>({110 + 150 * column++, 250}, player);
        put<ComLeaderHead>({1010, 250}, players[1]).setDark(true);

        const char* head = "IMGUI/Card/Head/1_card.png";
        put<CircleClip>({110, 90}, head, 100);
        // Shows progress 0, 50 and 100 at x = 260, 410 and 560.
        for (int step = 0; step < 3; ++step)
            put<CircleClip>({260 + 150 * step, 90}, head, 100, 90).setProgress(step * 50);
        // Added directly because create already gives a finished node with its position, which put
        // could not construct.
        stage.scene().content().add(UISpriteEx::create(head, {710, 90}));
    }
};

// Walks the tree depth first. The set names a missing file once, however many sprites use it.
void collectBlanks(const Node& node, std::set<std::string>& files) {
    const auto* sprite = dynamic_cast<const Sprite*>(&node);
    // A sprite that isn't shown may lack its picture, but the walk still goes on to its children.
    if (sprite && sprite->shown() && !sprite->picture()) files.insert(sprite->file());
    for (const Node* child : node.children()) collectBlanks(*child, files);
}

TEST_F(ControlsGalleryTest, NoControlLacksAPicture) {
    stage.add<ColorLayer>(Color::hex(0x35302c));
    buttons();
    labels();
    heads();
    // The finger is not lifted, so the screenshot catches the button in its pressed look.
    stage.wait(0.2).press(Stage::middleOf(stage.get("pressed"))).shot("controls");
    std::set<std::string> blanks;
    collectBlanks(stage.scene(), blanks);
    // Compared with an empty set, and not just tested for emptiness, so that a failure prints the
    // missing files.
    EXPECT_EQ(blanks, std::set<std::string>{});
}

}  // namespace
