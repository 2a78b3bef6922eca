/*
 * Feeds hero portraits with different data and looks and reads back the pictures and texts that
 * they show. One portrait is updated again and again, so each check also proves that nothing of
 * the previous state is left over. A wider scene then sets portraits, roster tiles and body
 * pictures side by side and tries their taps and long press.
 */
#include <gmock/gmock.h>

#include "app/Common/Figures/ComCardBodyNode.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComHeroHeadEx.h"
#include "app/Common/Icons/StuffInfoTip.h"
#include "app/Data/Heroes/CardData.h"
#include "app/TestStage.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/ProgressBar.h"

namespace {

using namespace testing;

// Gives the file name without folder and extension, such as "6_card", or an empty string when the
// node isn't shown, so one comparison covers both.
std::string pictureOf(TestStage& stage, std::string_view node) {
    return stage.shows(node) ? Path(stage.get<Sprite>(node).file()).stem().string() : "";
}

TEST(ComHeroHead, ItsFrameAndBadgeTellTheStage) {
    TestStage stage;
    auto& head = stage.add<ComHeroHead>();
    EXPECT_FALSE(head.visible);
    // The frame covers a span of stages and the plus counts within it: 10 and 15 share scase5,
    // without a plus and with +5. Stage 2 comes last to prove that the old plus is cleared.
    const std::tuple<int, std::string, std::string> cases[] = {
        {5, "scase4", "1"}, {10, "scase5", ""}, {15, "scase5", "5"}, {2, "scase2", ""}};
    for (const auto& [heroStage, frame, plus] : cases) {
        head.updateUI(HeroPortrait::of("1_card", 30, heroStage, 3)).showName();
        EXPECT_EQ(pictureOf(stage, "templeBg"), frame);
        EXPECT_EQ(stage.shows("stageAddNum") ? stage.text("stageAddNum") : "", plus);
        EXPECT_EQ(stage.text("nameLb"), plus.empty() ? "Lu Bu" : "Lu Bu+" + plus);
    }

    head.updateUI({});
    EXPECT_FALSE(head.visible);
    // An empty portrait hides the head but doesn't erase whose it was.
    EXPECT_EQ(head.getUcid(), "1_card");

    head.setNoHero(true);
    head.updateUI(HeroPortrait::of("999_card", 30, 15, 3));
    EXPECT_EQ(pictureOf(stage, "templeBg"), "scase1");
    EXPECT_EQ(pictureOf(stage, "templeHeadSp"), "jntb");
    EXPECT_FALSE(stage.shows("templeHeadLv"));
    head.setNoHero(false);
    // The placeholder look hid the data without losing it, so the stored portrait can be drawn
    // again.
    head.updateUI(head.cardInfo());
    EXPECT_EQ(stage.text("templeHeadLv"), "30");
    EXPECT_TRUE(stage.shows("templeHeadLv"));

    for (const auto& [belong, badge] : {std::pair{4, "4.png"}, {5, "1.png"}, {6, "6.png"}, {7, "1.png"}})
        EXPECT_THAT(countryBadge(belong), EndsWith(badge));
}

TEST(ComHeroHead, OnlyAHurtHeroHasAFigureOnItsHealthBar) {
    TestStage stage;
    auto& head = stage.add<ComHeroHead>(HeroPortrait::of("1_card", 1, 1, 1));
    // A living hero never reads 0%: a share of 0.001 shows as 1%. The text is empty at both ends,
    // while the bar keeps the exact share.
    for (const auto& [share, text] : {std::pair{0.0, ""}, {0.5, "50%"}, {1.0 / 3, "33%"}, {0.001, "1%"}, {1.0, ""}}) {
        head.showBlood(share);
        EXPECT_EQ(stage.text("bloodText"), text);
        EXPECT_DOUBLE_EQ(stage.all<ProgressBar>().at(0)->percent(), share * 100);
    }
}

TEST(ComHeroHead, PortraitsAndTilesSideBySide) {
    TestStage stage{account().stuff("6_card_patch", 20)};
    stage.add<ColorLayer>(Color::hex(0x22262e));
    std::vector<ComHeroHead*> heads;
    for (int i = 0; i < 8; ++i) {
        const auto look = i == 6   ? ComHeroHead::Look::isNothing
                          : i == 7 ? ComHeroHead::Look::noHero
                                   : ComHeroHead::Look();
        const auto hero = HeroPortrait::of(std::to_string(i * 7 + 1) + "_card", 20 * i, 1 + i * 2, 2 * i);
        heads.push_back(&stage.add<ComHeroHead>(hero, look));
        heads.back()->pos = {95 + i * 160, 675};
    }
    heads[0]->showName().setDarkLee(true);
    heads[1]->showBlood(0.42);
    heads[2]->showForbiden(true);
    heads[3]->showNameAndSkPropEx().addLongCall();
    heads[4]->showName().showLight(true);

    using enum ComHeroHeadEx::Kind;
    CardModule hero = the<CardData>().getBaseCardByCid("6_card");
    hero.attributes_.fightPower = 123'456;
    int taps = 0, recruits = 0;
    ComHeroHeadEx* tile = nullptr;
    // tile is left pointing at the last kind, recruitable, which is the one that has the button
    // tapped below.
    for (const auto kind : {owned, notOwned, recruitable}) {
        tile = &stage.add<ComHeroHeadEx>().updateUI(hero, kind);
        tile->pos = {320, 470 - 180 * int(kind)};
    }
    tile->onClick = [&] { ++taps; };
    tile->onRecruit = [&] { ++recruits; };
    for (const auto look : {ComCardBodyNode::Look::plain, ComCardBodyNode::Look::greyed}) {
        auto& card = stage.add<ComCardBodyNode>();
        card.updateUI("6_card", look);
        // An unknown hero must leave the picture drawn just before in place.
        card.updateUI("999_card");
        card.pos = {800 + 350 * int(look), 290};
        card.setScale(0.72f);
    }
    stage.wait(0.3).shot("portraits");

    EXPECT_EQ(pictureOf(stage, "body"), "6_card");
    EXPECT_EQ(stage.text("shardNum"), "20/" + std::to_string(hero.card_patch_));
    stage.tap(tile->recruitBtn()).tap(tile->pos - Point{100, 0});
    // The recruit button keeps its tap from the tile around it, so the two taps raise one counter
    // each.
    EXPECT_EQ(std::pair(taps, recruits), std::pair(1, 1));
    stage.press(heads[3]->pos).wait(0.35);
    // The fourth portrait has stage 1 + 3 * 2 = 7, which reads as +3. The press works because
    // addLongCall() was set on it above.
    EXPECT_EQ(stage.text("eTitle"), heads[3]->cardInfo().name_ + "+3");
}

}  // namespace
