/*
 * Covers the temple and its gods, from the table of screens to the rules on the server. Most tests
 * start from one prepared worshipper and open a list, a page or a popup directly. Those about the
 * guide start in the city, because the guide has to lead the player from there. Results are read
 * from the screen, from the client's data and from the saved account, so a reply that one of them
 * missed comes to light. The last tests ask the server without a screen and check the skill texts
 * by themselves.
 */
#include <gmock/gmock.h>

#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/Language/Language.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Campaign/MapStage.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/UI/MainCity/GaCha/GaChaLayer.h"
#include "app/scenes/UI/MainCity/HeroTemple/GodUpDialogs.h"
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleCfg.h"
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleDetailList.h"
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleEqView.h"
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleList.h"
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleRecruit.h"
#include "app/scenes/UI/MainCity/HeroTemple/TempleViews.h"
#include "server/Account.h"
#include "server/families/heroes/Temple.h"

using Language::getLanText;
using testing::ElementsAre;

namespace {

using Ids = std::vector<std::string>;

// The first four gods are awake. The second has made all offerings, and the first can compose its first one.
TestAccount worshipper() {
    return account()
        .lv(40)
        .gold(50'000)
        .stuff("1_gitem", 4)
        .stuff("2_gitem", 1)
        .stuff("26_gitem", 5)
        .with([](Account& player) {
            // The state is uneven on purpose of the tests: 3_god is left out so that it can be
            // recruited, 1_god has ten stars but no offerings, and 2_god has all four offerings
            // and few stars. The deck keeps three slots, with an empty string for the free one.
            Temple& temple = player.state<Temple>();
            temple.current_god = "4_god";
            temple.gods["1_god"] = {.lv = 5, .star = 10};
            temple.gods["2_god"] = {.gitem = {"2_gitem", "3_gitem", "4_gitem", "1_gitem"}};
            temple.gods["4_god"] = {.lv = 5, .star = 7};
            temple.god_deck = {"1_god", "4_god", ""};
        });
}

void openPage(TestStage& stage, int index) {
    // The index counts within this list and not by the god's number: 1 opens 2_god and 2 opens
    // 4_god.
    stage.open<HeroTempleDetailList>(Ids{"1_god", "2_god", "4_god"}, index);
    stage.wait(0.4);
}

Road::Step tapping(std::string name) {
    // The wait lets a popup finish opening before the tap. The name is captured by value because
    // the step is taken later.
    return {[=](TestStage& stage) { stage.wait(0.3).tap(name); }};
}

struct Sender : RequestTarget {
    // Stays false when the request is answered, so an accepted request can be told from a refused
    // one.
    bool refused = false;
    void cbRefused(Request) override { refused = true; }
};

}  // namespace

SCREENS(TempleGods) {
    const auto row = [](std::string name, std::function<void(TestStage&)> reach, std::string wayOut = "closeBtnNode") {
        // Rows leave by closeBtnNode unless they name another way. Popups without such a button
        // are given ScreenRow::outside.
        return ScreenRow{.name = "Temple" + name, .reach = reach, .wayOut = wayOut, .player = worshipper()};
    };
    const auto slot = [](std::string god) { return [god](TestStage& stage) { stage.open<HeroTempleEqView>(god, 0); }; };
    // A function and not a value, so each screen builds its own GodRise when it is reached, with
    // the stage already there.
    const auto rise = [] { return GodRise{TempleModule{"1_god"}, TempleViews::god("1_god"), 112345, 123456}; };
    return {row("List", [](TestStage& stage) { stage.open<HeroTempleList>(); }),
            row("Locked",
                [](TestStage& stage) { stage.open<HeroTempleList>(), stage.all<GridView>()[0]->scrollToItem(4); }),
            row("Recruit", [](TestStage& stage) { stage.open<HeroTempleRecruit>("3_god"); }),
            row(
                "Skill", [](TestStage& stage) { stage.open<HeroSkillInfoDlg>("6_god"); }, ScreenRow::outside),
            row(
                "Page", [](TestStage& stage) { openPage(stage, 2); }, "page/closeBtnNode"),
            row("Item", slot("2_god"), ScreenRow::outside),
            row("Craft", slot("1_god")),
            row("Level", [=](TestStage& stage) { stage.open<LevelUpConfirmLayer>(rise()); }),
            row("Star", [=](TestStage& stage) { stage.open<UpConfirmLayer>(rise()); }),
            row("StarPath", [](TestStage& stage) { stage.open<HeroTempleStarPath>("25_gitem", 5); }),
            row("Deck", [](TestStage& stage) { stage.open<HeroTempleCfg>(); }),
            row("Choice", [](TestStage& stage) { stage.open<HeroTempleCfgSelect>(); })};
}

TEST(TempleGods, TheFirstGodIsRecruitedRaisedByTheGuideAndTakenIntoBattle) {
    CityStage stage{account().room("3_2").gold(2000).with([](Account& player) {
        // The battle at the end needs a deck of its own, so one card and the leader are placed
        // beforehand.
        player.state<Campaign>().deck = {{"pos_3", "21_card"}, {"pos_6", "leader"}};
    })};
    stage.tap("templeBtn").settle().wait(0.3);
    // Noted before the god is recruited, so that the changed number further down can be put down
    // to him.
    EXPECT_EQ(stage.text("hpNum"), "+0");
    stage.tap("1_god/btnNode").settle().wait(0.3).tap("btnRecruit").settle().wait(0.3);
    stage.tap("1_god/touch").wait(1);
    for (const char* target :
         {"page/itemNode4/icon", "btnWear", "page/lvUpBtnNode", "btnConfirm", "page/starUpBtnNode"}) {
        // The guide keeps the same step through all five taps. It is asked before each of them,
        // and a guide that stopped too early is reported with the target it failed to reach.
        ASSERT_EQ(NewbieDialog::getOpenStep(), "4_2_2") << target;
        stage.tap(target).wait(4);
    }
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
    stage.tap("btnConfirm").wait(0.5).tap("page/closeBtnNode").wait(0.5);
    EXPECT_NE(stage.text("hpNum"), "+0");

    stage.tap("gotoTempleCfgBtnNode").wait(1).tap("slot1").wait(0.5).tap("head1_god").tap("btnSave").settle();
    // One rise in level and one in stars take the new god from 1 to 2 in both. The slots left
    // empty must not appear in the list.
    EXPECT_THAT(the<LeaderData>().getLeaderInfo().getHeroAddInfo().godlv, ElementsAre(DeckGod{"1_god", 2, 2}));
    // The 2000 gold at the start is just what the guided steps cost, so a step that charged twice
    // or not at all would show.
    EXPECT_EQ(stage.savedCount("gold"), 0);
    // The rise in level and the rise in stars count as one deed each.
    EXPECT_EQ(stage.savedAccount().deeds.total["god_up"], 2);

    openMap(stage);
    stage.wait(0.6).tap("room3_2").settle().tap("btnFight").settle().wait(0.3).tap("fightBtn");
    // Tapping the skill makes sense once the fight itself is running, not while its layer is still
    // being set up.
    stage.waitUntil([&] { return stage.isOpen<FightLayer>() && stage.all<FightLayer>()[0]->getIsFightState(); });
    const auto cast = [] { return the<FightDirector>().getFightLeader()->getBaseSkill().getRealeaseTempleSkill(); };
    ASSERT_FALSE(cast());
    // The skill isn't ready at a known moment, so the button is tapped until something is cast.
    // Sixty taps with 0.3 seconds between them end the try after about 18 seconds.
    for (int taps = 0; taps < 60 && !cast(); ++taps) stage.tap("huSkBtn").wait(0.3);
    ASSERT_TRUE(cast());
    EXPECT_EQ(cast()->skId.view(), "3001");
}

TEST(TempleGods, TheGuideOfTheTutorialsGodGoesOnWhenEachRequestIsRefusedOnce) {
    CityStage stage{account().room("3_2").with(sendTheFirstGod)};
    // Set before the temple is entered, so the guide meets a refusal both at the offering and at
    // the rise in level. It has to offer the same step again and not end or hang.
    for (const Request request : {Req::GodSetGodItem, Req::GodLvUp}) stage.fail(request, Fault::refuse(11));
    stage.tap("templeBtn").settle().wait(0.3).tap("1_god/touch");
    // The stars are raised last, so two of them mean the whole guide was followed. The 40 keeps a
    // stuck guide from running forever.
    Pupil{stage}.followUntil([&] { return stage.savedAccount().state<Temple>().gods["1_god"].star == 2; }, 40);
    EXPECT_EQ(stage.savedAccount().state<Temple>().gods["1_god"].lv, 2);
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
}

TEST(TempleGods, TheGuideEndsWhereAnotherOfferingIsStillMissing) {
    CityStage stage{account().room("3_2").with(sendTheFirstGod).with([](Account& player) {
        // Index 0 is the first offering, while the guide places the fourth. Once that is done the
        // god still can't rise, so the guide must let the player go and not point at a button that
        // refuses him.
        player.state<Temple>().gods["1_god"].gitem[0].clear();
    })};
    stage.tap("templeBtn").settle().wait(0.3).tap("1_god/touch").wait(1);
    for (const char* target : {"page/itemNode4/icon", "btnWear"}) {
        ASSERT_EQ(NewbieDialog::getOpenStep(), "4_2_2") << target;
        stage.tap(target).wait(4);
    }
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
}

TEST(TempleGods, APopupClosedBeforeItsReplyLeavesNothingStale) {
    TestStage stage{worshipper().stuff("9_gitem", 1)};
    for (const Request request : {Req::GodCallGod, Req::GodSetGodItem}) stage.fail(request, Fault::late(0.8));
    // The tap at the left edge closes the popup while the reply is still 0.8 seconds off. The wait
    // of 1 outlasts it, so the screen beneath has to take in the answer.
    const auto sendAndLeave = [&](const char* button) { stage.tap(button).tap(Point{5, 375}).wait(1).settle(); };
    stage.open<HeroTempleList>();
    stage.wait(0.3).tap("3_god/btnNode").settle();
    sendAndLeave("btnRecruit");
    EXPECT_TRUE(stage.shows("3_god/owned"));

    stage.tap("1_god/touch").settle().tap("page/itemNode1/icon").settle();
    sendAndLeave("btnWear");
    // The offering was placed although its popup had gone, so the page may no longer mark the slot
    // as open.
    EXPECT_FALSE(stage.shows("page/itemNode1/state"));
}

TEST(TempleGods, OwnedGodsComeFirstAndThePagesWrapRound) {
    TestStage stage{worshipper()};
    EXPECT_THAT(stage.open<HeroTempleList>().gods(),
                ElementsAre("1_god", "4_god", "2_god", "3_god", "5_god", "6_god", "7_god", "8_god"));
    stage.wait(0.3).tap("2_god/touch").wait(0.5);
    EXPECT_EQ(stage.text("page/title"), "Wind God");
    // 2_god is the last of the owned ones, so the arrow to the right leads round to 1_god, the
    // first.
    stage.tap("btnRight").wait(0.5);
    EXPECT_EQ(stage.text("page/title"), "Thunder God");
    EXPECT_FALSE(stage.shows("page/starUpNode"));
    // This god has made no offerings yet, so the button answers with a toast.
    stage.tap("page/lvUpBtnNode").wait(0.5);
    EXPECT_TRUE(stage.toasted(getLanText("Text_HTDetaillistcellNode4")));
}

TEST(TempleGods, LeavingTheTrialLeavesTheTemple) {
    TestStage stage{worshipper()};
    stage.open<HeroTempleList>();
    stage.wait(0.3).tap("gotoGachaBtnNode").settle();
    ASSERT_TRUE(stage.isOpen<GaChaLayer>());
    // The trial is closed directly and not by its button. The temple list beneath it has to go as
    // well, or the player would land in it again.
    stage.all<GaChaLayer>()[0]->deleteMe();
    stage.settle();
    EXPECT_FALSE(stage.isOpen<HeroTempleList>());
}

TEST(TempleGods, AMaterialNamesWhereItIsFound) {
    TestStage stage{worshipper()};
    openPage(stage, 0);
    stage.tap("page/itemNode1/icon").settle();
    stage.all<HeroTempleEqPathNode>()[0]->creatTree("1_gitem");
    // Both ways are joined into one string, so a failure shows the two of them together.
    EXPECT_EQ(stage.text("way1/text") + "/" + stage.text("way2/text"), "Trial of the Gods/" + getLanText("PackTextA5"));
    stage.shot("TempleMaterial");
}

TEST(TempleGods, AnOfferingIsComposedFromTheBottomUpAndPlacedOnce) {
    // The offering 9_gitem needs two of 5_gitem, and each of those takes two of 1_gitem. The tree
    // is set to 5_gitem before each of the first two compositions, and the third tap on btnCompose
    // makes the offering itself.
    walkOnABadLine({.player = worshipper(),
                    .steps = {{[](TestStage& stage) { openPage(stage, 0), stage.tap("page/itemNode1/icon"); }},
                              {[](TestStage& stage) { stage.all<HeroTempleEqPathNode>()[0]->creatTree("5_gitem"); }},
                              tapping("btnCompose"),
                              {[](TestStage& stage) { stage.all<HeroTempleEqPathNode>()[0]->creatTree("5_gitem"); }},
                              tapping("btnCompose"),
                              tapping("btnCompose"),
                              tapping("btnWear")},
                    .arrived = [](TestStage& stage) {
                        // Two parts at 500 and the offering at 1500 leave 47,500 of the 50,000. A
                        // composition paid twice would show in this sum.
                        EXPECT_EQ(stage.savedCount("gold"), 50'000 - 2 * 500 - 1500);
                        // All four of 1_gitem and both parts are used up, and the finished
                        // offering has left the bag for its slot.
                        for (const char* id : {"1_gitem", "5_gitem", "9_gitem"}) EXPECT_EQ(stage.savedCount(id), 0);
                        EXPECT_FALSE(stage.isOpen<HeroTempleEqView>());
                        EXPECT_FALSE(stage.shows("page/itemNode1/state"));
                    }});
}

TEST(TempleGods, AStarIsPaidOnceAndShownBeforeAndAfter) {
    walkOnABadLine({.player = worshipper().stuff("26_gitem", 40),
                    .steps = {{[](TestStage& stage) { openPage(stage, 1); }}, tapping("page/starUpBtnNode")},
                    .arrived = [](TestStage& stage) {
                        stage.wait(3);
                        // The star costs 5 of the 40, so 30 here would mean it was paid twice.
                        EXPECT_EQ(stage.savedCount("26_gitem"), 35);
                        // The second star must be missing on the old side and present on the new
                        // one. If both were drawn from the god as he is now, they would look
                        // alike.
                        EXPECT_FALSE(stage.shows("oldNode/templeHeadStar2"));
                        EXPECT_TRUE(stage.shows("newNode/templeHeadStar2"));
                    }});
}

TEST(TempleGods, ADeckThatWasNotSavedIsDropped) {
    TestStage stage{worshipper()};
    stage.open<HeroTempleCfg>();
    // 1_god already stands in the first slot, so tapping his head changes a choice that is still
    // unsaved. The tap at the edge then leaves without btnSave.
    stage.wait(0.3).tap("slot1").wait(0.5).tap("head1_god").tap(Point{20, 375}).wait(0.5);
    EXPECT_EQ(stage.text("slot1/skillName"), "Wildfire");
    stage.tap("btnOk").settle();
    // The tap on btnOk must keep the deck as it was, and the empty third slot isn't listed.
    EXPECT_THAT(the<TempleData>().getTempTempleDeck(), ElementsAre("1_god", "4_god"));
}

TEST(TempleGods, TheServerRefusesWhatTheRulesForbid) {
    // So many of 25_gitem are given that a refused star can't be put down to a lack of them.
    TestStage stage{worshipper().stuff("25_gitem", 999)};
    // Among the cases are a god already owned, a rise for a god who lacks his offerings and one
    // for a god not owned, a slot already filled, a slot 5 where there are four, and an offering
    // the player doesn't have. The last three decks name one god twice, name a god he lacks, and
    // give one slot where three are kept.
    const std::pair<Request, const char*> cases[] = {
        {Req::GodCallGod, R"({"god_id": "5_god"})"},
        {Req::GodCallGod, R"({"god_id": "1_god"})"},
        {Req::GodLvUp, R"({"god_id": "1_god"})"},
        {Req::GodLvUp, R"({"god_id": "3_god"})"},
        {Req::GodStarUp, R"({"god_id": "1_god"})"},
        {Req::GodStarUp, R"({"god_id": "4_god"})"},
        {Req::GodSetGodItem, R"({"god_id": "2_god", "index": 1})"},
        {Req::GodSetGodItem, R"({"god_id": "2_god", "index": 5})"},
        {Req::GodSetGodItem, R"({"god_id": "1_god", "index": 1})"},
        {Req::GodProduceGitem, R"({"gitem": "1_gitem"})"},
        {Req::GodProduceGitem, R"({"gitem": "9_gitem"})"},
        {Req::GodGodDeck, R"({"god_deck": ["1_god", "1_god", ""]})"},
        {Req::GodGodDeck, R"({"god_deck": ["3_god", "", ""]})"},
        {Req::GodGodDeck, R"({"god_deck": ["1_god"]})"},
    };
    for (const auto& [request, fields] : cases) {
        // A new sender for each case, so a refusal can't be carried over into the next one.
        Sender sender;
        sender.send(request, Json::parse(fields), anyPrice);
        stage.settle();
        EXPECT_TRUE(sender.refused) << fields;
    }
}

TEST(TempleGods, SkillTextsGrowWithLevelAndStars) {
    const Json row = Json::parse(R"({"baseValue": 2.1, "grow": 0.1, "buffRate": 0.3, "effect_value": 0,
        "effect_grow": 0.1, "effect_time": 2, "effect_time_grow": 1, "desc1": "%d %d %d", "desc2": "%d"})");
    // The rate of 0.3 is written as 30 and the time is 2 at one star. The third value is still 0
    // there, and a zero is left blank.
    EXPECT_EQ(TempleViews::skillTexts(row, 3, 1).effect, "30 2 ");
    // Two more stars add 1 each to the time, which makes 4, and 0.1 each to the value, which makes
    // 0.2 and is written as 20.
    EXPECT_EQ(TempleViews::skillTexts(row, 3, 3).effect, "30 4 20");
    // Two steps of 0.1 on top of 2.1 make 2.3, written as 230.
    EXPECT_EQ(TempleViews::skillTexts(row, 3, 3).range, "230");
}
