/*
 * Checks the shared display helpers of ComFunc: star rows, dice, the marker for empty lists, item
 * rows, tabs, and short texts for numbers and names. Most display tests call a helper again on the
 * same nodes, since these routines change what is there and hide what isn't needed. spritesOf
 * turns a row into short strings that show picture and place together.
 */
#include <gmock/gmock.h>

#include "app/Common/Buttons/QVButtonEx.h"
#include "app/Common/Buttons/TabBox.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Icons/TripodDice.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/Data/Rules/ResIcons.h"
#include "app/TestStage.h"
#include "engine/base/Format.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/Layout.h"

namespace {

using namespace testing;

// "name@x" of each sprite that is shown.
std::vector<std::string> spritesOf(const Node& row) {
    std::vector<std::string> shown;
    for (const Node* child : row.children()) {
        // The cast to a reference throws if a child isn't a sprite, so a row must hold nothing
        // else.
        const auto& sprite = dynamic_cast<const Sprite&>(*child);
        // Checked for hidden sprites too, although just the visible ones are listed.
        EXPECT_TRUE(sprite.picture()) << sprite.file();
        if (sprite.visible) shown.push_back(formatText("%s@%d", Path(sprite.file()).stem().string(), sprite.pos.x));
    }
    return shown;
}

TEST(DisplayRoutines, StarsAreCentredAndBeginAnewInTheUpperTier) {
    TestStage stage;
    Node& row = stage.add<Node>();
    StarRow stars;
    // Five stars at x = 0 to 80; the helpers are expected to move them.
    for (int i = 0; i < 5; ++i) stars.emplace_back(&row.add<Sprite>())->pos.x = float(20 * i);

    // Seven is one full tier of five plus two, so two stars of the next look remain, at -10 and 10
    // around the centre. The other three are hidden.
    ComFunc::showStar(stars, 7);
    EXPECT_THAT(spritesOf(row), ElementsAre("star_03@-10", "star_03@10"));
    // The effect hangs on the first star but has to appear at the middle of the row, so it must
    // make up for the star's own -10.
    EXPECT_EQ(stars[0]->children().at(0)->toWorld({}), row.toWorld({}));
    // Three stars around 100 stand at 80, 100 and 120. This variant must also take away the effect
    // that the call before left on the first star.
    ComFunc::showStarNoParticle(stars, 3, true, 100);
    EXPECT_THAT(spritesOf(row), ElementsAre("star_02@80", "star_02@100", "star_02@120"));
    EXPECT_THAT(stars[0]->children(), IsEmpty());
    // Shows all five: the first in the lower look, the rest in the higher one. They start from 80,
    // where the last call put the first star.
    ComFunc::showUpStar(stars, 1);
    EXPECT_THAT(spritesOf(row), ElementsAre("star_01@80", "star_02@100", "star_02@120", "star_02@140", "star_02@160"));
}

TEST(DisplayRoutines, RowsAndMarkersAreMadeOnceAndThenChanged) {
    TestStage stage;
    Node &dice = stage.add<Node>(), &list = stage.add<Node>();
    EXPECT_THAT(spritesOf(ComFunc::createTHead(dice)), ElementsAre("1@0", "2@110", "3@220", "4@330", "5@440", "6@550"));
    // Just two values are given, and the missing four are filled with ones.
    EXPECT_THAT(spritesOf(ComFunc::createTEx(dice, {6, 4})),
                ElementsAre("6Ex@0", "4Ex@45", "1Ex@90", "1Ex@135", "1Ex@180", "1Ex@225"));

    ComFunc::shwNoTip(list, {5, 0}, 0);
    EXPECT_THAT(spritesOf(list), ElementsAre("nothingTip@5"));
    // With entries in the list the marker is hidden, and its new position plays no part.
    ComFunc::shwNoTip(list, {}, 3);
    EXPECT_THAT(spritesOf(list), IsEmpty());

    const auto icons = ComFunc::showItem(list, std::vector<StuffInfo>(2), 20);
    EXPECT_EQ(std::pair(icons[0]->pos.x, icons[1]->pos.x), std::pair(-70.f, 70.f));
}

TEST(DisplayRoutines, OnlyTheOtherTabsOfABoxCanBeChosen) {
    TestStage stage;
    Node& box = stage.add<Node>();
    // The holders are named before the call, because the tabs are put into them by name.
    for (int i = 1; i <= 3; ++i) {
        Node& holder = box.add<Node>();
        holder.name = formatText("btn%d", i);
        holder.pos = {200 * i, 300};
    }
    std::vector<int> chosen;
    // Tab 1 is chosen from the start. Tapping it reports nothing, and of the three holders only
    // the second leads to a call.
    const auto tabs =
        ComFunc::initCommonBox1(Layout(box), enHeroBackgroundType::StageUp, 1, [&](int tab) { chosen.push_back(tab); });
    stage.wait(0.3);
    for (QVButtonEx* tab : tabs) {
        EXPECT_TRUE(tab->btnSp1().picture());
        // Uses the holder's position, since a tab's own is relative to that holder.
        stage.tap(tab->parent()->pos);
    }
    EXPECT_THAT(chosen, ElementsAre(2));
}

TEST(DisplayRoutines, Texts) {
    TestStage stage;
    // Digits are cut and not rounded, so 999,999 stays 999.9K and doesn't become 1000K. A zero
    // decimal is left out, and negative numbers aren't shortened.
    const std::pair<int64_t, const char*> numbers[] = {{999, "999"},        {1000, "1K"},        {1500, "1.5K"},
                                                       {999'999, "999.9K"}, {2'500'000, "2.5M"}, {3'000'000'000, "3B"},
                                                       {-5000, "-5000"}};
    for (const auto& [number, text] : numbers) EXPECT_EQ(ComFunc::setWan(number), text);

    EXPECT_EQ(ComFunc::getResSmallIcon("5_item"), "IMGUI/Stuff/small/5_item.png");
    EXPECT_EQ(ComFunc::getResSmallIcon("1_card"), "");
    EXPECT_TRUE(ComFunc::getIsPureText("pure_text_10"));
    EXPECT_FALSE(ComFunc::getIsPureText("pure_text_11"));

    // The name comes from the table, while room and level come from the server's reply, under the
    // dungeon's number and the room's: god2 with 1 reads "2_1".
    stage.setTable("sepcialdungeonworldconfig", R"({"god2": {"name": "Hall"}})");
    stage.merge(R"({"god_weapon_rooms_config": {"2_1": {"name": "Easy", "need_lv": 30}}})", Req::GodPalceInfo);
    EXPECT_EQ(ComFunc::getGodNmaeById("god2", "1").title, "Hall【Easy】Lv.30");
    // The reply has no "2_2", so the title is the one for unknown rooms.
    EXPECT_EQ(ComFunc::getGodNmaeById("god2", "2").title, "???");
}

}  // namespace
