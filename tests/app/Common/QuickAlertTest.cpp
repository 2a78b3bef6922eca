/*
 * Tests toasts, purse checks and banners by showing them and stepping the stage's clock. The waits
 * lie just before and just after the moment something should vanish, so a changed duration makes a
 * test fail. Toasts with a turn are refused while another one lives on the same scene, and banners
 * keep to their own line, upper or lower.
 */
#include <gmock/gmock.h>

#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Language/Language.h"
#include "app/TestStage.h"
#include "engine/text/Label.h"

using QuickAlert::showDlg;
using QuickAlert::Turn;

TEST(QuickAlert, AToastRisesGoesAndThenCallsBack) {
    TestStage stage;
    int ends = 0;
    // The count rises only if the toast is already gone when the callback runs, so this checks the
    // order too.
    showDlg("Well met.", Turn::always, {stage.scene(), [&] { ends += !stage.shows("toast"); }});
    EXPECT_NEAR(stage.wait(1.5).get("toast").pos.y, 375 + 146, 0.1);
    EXPECT_TRUE(stage.wait(0.55).shows("toast"));
    stage.wait(0.1);
    EXPECT_EQ(ends, 1);
}

TEST(QuickAlert, OneAtATimeYieldsToPlainToastsForAsLongAsTheyLive) {
    TestStage stage;
    const auto getsItsTurn = [&](const std::string& text) {
        showDlg(text, Turn::oneAtATime);
        return stage.toasted(text);
    };
    // Neither the burst nor the three-part text takes the turn, so "first" still shows.
    QuickAlert::showDlgBombEx("burst");
    QuickAlert::showDlgDefault("three", " ", "parts");
    EXPECT_TRUE(getsItsTurn("first"));
    stage.wait(1.9);
    EXPECT_FALSE(getsItsTurn("too early"));
    // A plain toast shows at once, at 1.9, and renews the wait: at 2.9 it still blocks, and at 4.1
    // it is gone. Refused texts are not queued.
    showDlg("always");
    stage.wait(1);
    EXPECT_FALSE(getsItsTurn("the second still shows"));
    stage.wait(1.2);
    EXPECT_TRUE(getsItsTurn("in time"));

    Scene& above = the<Director>().push<Scene>();
    stage.frame();
    // The toast on the scene below does not block this one.
    EXPECT_TRUE(getsItsTurn("on another scene"));
    the<Director>().pop(above);
    EXPECT_FALSE(stage.frame().shows("toast"));
}

TEST(QuickAlert, ThePurseChecksToastOnlyWhenItIsShort) {
    TestStage stage{account().gold(500).coin(30)};
    // Having exactly the amount asked for is enough.
    EXPECT_TRUE(QuickAlert::showDlgGold(500) && QuickAlert::showDlgCoin(30));
    EXPECT_FALSE(stage.shows("toast"));
    EXPECT_FALSE(QuickAlert::showDlgCoin(31));
    EXPECT_EQ(stage.text("toast"), Language::getLanText("T_noCoin"));
    EXPECT_FALSE(QuickAlert::showDlgGold(501));
    EXPECT_EQ(stage.text("toast"), Language::getLanText("T_noGold"));
}

TEST(QuickAlert, BannersShowColouredSegmentsOnScenesThatWantThem) {
    TestStage stage;
    auto& scene = the<Director>().replace<BaseScene>();
    stage.frame();
    // Each entry is a text and a colour split by "|". Entries without text give no segment, an
    // unknown or missing colour such as "Red" gives white, and anything after a second "|" is
    // ignored.
    const Json news = Json::parse(R"({"notice": {"2": ["a|red", "", "b", "c|Red", "|red", "d|", "e|orange|blue"]}})");
    QuickAlert::doBroadcast(news);
    // Until bFightScene is set, the broadcast shows nothing on this scene.
    EXPECT_FALSE(stage.shows("lowerBanner"));

    scene.bFightScene = true;
    QuickAlert::doBroadcast(news);
    EXPECT_FALSE(stage.shows("upperBanner"));
    std::vector<std::pair<std::string, Color>> segments;
    for (const Label* label : stage.all<Label>())
        if (label->shown()) segments.emplace_back(label->text(), label->style().color);
    const decltype(segments) wanted{
        {"a", {255, 0, 0}}, {"b", Color::white}, {"c", Color::white}, {"d", Color::white}, {"e", {255, 255, 0}}};
    EXPECT_EQ(segments, wanted);

    QuickAlert::doOpenBroadcast("a single text", QuickAlert::BannerLine::upper);
    // The lower banner goes between 2.35 and 2.45, while the single text above it stays until
    // between 3.35 and 3.45.
    EXPECT_TRUE(stage.wait(2.35).shows("lowerBanner"));
    EXPECT_FALSE(stage.wait(0.1).shows("lowerBanner"));
    EXPECT_EQ(stage.wait(0.9).text("upperBanner"), "a single text");
    EXPECT_FALSE(stage.wait(0.1).shows("upperBanner"));
}
