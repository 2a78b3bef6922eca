/*
 * Checks the setting, taking out, upgrading and composing of gems from both sides: what the
 * screens offer and what the server accepts. SCREENS lists the views and ACTIONS the requests with
 * their promised change of goods, while the tests after them cover refusals, marks, late replies
 * and the guide. The helpers return functions that the tables run later on a stage or an account.
 * Position 0 stands for the worn weapon and 1 upwards for the decorations, and the tab of a
 * position is one higher.
 */
#include <gmock/gmock.h>

#include "app/Data/Heroes/CardData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Language/Language.h"
#include "app/Network/Sender.h"
#include "app/PromisedAction.h"
#include "app/Screens/HomeStage.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/UI/Leader/Gems/GemDetailLayer.h"
#include "app/scenes/UI/Leader/Gems/GemLayer.h"
#include "server/families/leader/Leader.h"

using Language::getLanText;

namespace {

using Holes = Leader::Holes;
using Play = PromisedAction::Play;

// Gems are "CLL_gem": colour 1 is red, 2 orange, 6 blue. At level 50 those of level 4 can be set, and no better ones.
TestAccount jeweller() {
    return account().lv(50).coin(20).with([](Account& player) { player.property.has_put_gem = true; });
}

// Returns a reference into the account, so that holes() can write through it. Position 3 is
// decorations[2]; position 0 goes to the weapon that lgw_deck names.
Holes& holesOf(Account& player, int position) {
    Leader& leader = player.state<Leader>();
    return position == 0 ? leader.godWeapons.at(leader.lgw_deck).hole : leader.decorations[size_t(position - 1)].hole;
}

// An entry is a gem's id, 0 for an open and empty hole, or -1 for a locked one.
TestAccount::Change holes(int position, Holes entries) {
    return [=](Account& player, const Content&) { holesOf(player, position) = entries; };
}

// Works on the first decoration, which is position 1 and tab 2.
TestAccount::Change ringAt(int level, bool waitsForBreak = false) {
    return [=](Account& player, const Content&) {
        player.state<Leader>().decorations[0].lv = level;
        player.state<Leader>().decorations[0].need_break = waitsForBreak;
    };
}

TestAccount::Change playerAt(int level) {
    return [=](Account& player, const Content&) { player.property.lv = level; };
}

// Checks the saved holes and then the screen, where a gem must show exactly where an entry is
// text. The tab of that position has to be open, because the hole names don't say whose they are.
Play holesAre(int position, Holes entries) {
    return [=](TestStage& stage) {
        // A copy of its own, since holesOf() takes an account that can be changed.
        Account player = stage.savedAccount();
        EXPECT_EQ(Json::array(holesOf(player, position)).dump(), Json::array(entries).dump());
        for (int number = 1; const Json& entry : entries)
            EXPECT_EQ(stage.shows(formatText("hole%d/gem", number++)), entry.isText());
    };
}

// Settles after each tap, so the screen is at rest when the action begins.
Play onTab(int tab, std::vector<std::string> taps = {}) {
    return [=](TestStage& stage) {
        stage.open<GemLayer>(tab);
        for (const std::string& name : taps) stage.tap(name).settle();
    };
}

// Settles before each tap but not after the last, which leaves the request that it sends to the
// caller.
Play taps(std::vector<std::string> names) {
    return [=](TestStage& stage) {
        for (const std::string& name : names) stage.settle().tap(name);
    };
}

// The tables ask for a function of the stage, so a fixed change is wrapped in one.
std::function<Amounts(TestStage&)> changes(Amounts amounts) {
    return [=](TestStage&) { return amounts; };
}

}  // namespace

SCREENS(GemInlay) {
    TestAccount rich = jeweller().with(holes(0, {"102_gem", "601_gem", 0, -1})).with(holes(2, {"201_gem", 0, -1}));
    // The number grows with the colour: colour 2 at level 3 gives "203_gem", 10 pieces. The fixed
    // 0 in the name holds for levels below 10.
    for (int colour = 1; colour <= 7; ++colour)
        for (const int level : {1, 3, 4}) rich.stuff(formatText("%d0%d_gem", colour, level), 5 * colour);
    return {{.name = "GemInlayDecoration", .reach = onTab(3), .player = rich},
            {.name = "GemInlayEmpty", .reach = onTab(1), .player = account().lv(35)},
            {.name = "GemInlayOpenHole", .reach = onTab(1, {"hole4"}), .player = rich},
            {.name = "GemCards", .reach = onTab(1, {"104_gem"}), .player = rich},
            {.name = "GemCompose", .reach = onTab(1, {"104_gem", "btnCombine"}), .player = rich},
            {.name = "GemComposeQuestion", .reach = onTab(1, {"104_gem", "btnCombine", "btnCompose"}), .player = rich},
            {.name = "GemComposeAll", .reach = onTab(1, {"btnComposeAll"}), .player = rich}};
}

// Composing turns three gems into one of the next level. From 10 of 101_gem, 9 go in, 3 of 102_gem
// come out and one is left. Composing everything goes on through the levels: 9 of 602_gem make 3
// of 603_gem and these one 604_gem, so 2 become 3. It ends there, as level 5 can't be set at
// player level 50; a single compose may go beyond that, but asks first.
ACTIONS(GemInlay) {
    // A hindrance is a change to the row's player that must stop the action, with the toast
    // expected where one is named. Most lie just past a limit: level 49 for a hole that opens at
    // 50, level 44 for a gem of level 4. Setting a gem looks for a hole of its own colour first,
    // so 102_gem pushes out 101_gem and leaves the free first hole alone.
    return {
        {.name = "OpenWeaponHole",
         .player = jeweller().stuff("104_gem", 1).with(holes(0, {0, 0, -1, -1})),
         .reach = onTab(1),
         .promise = changes({{"coin", -20}}),
         .act = taps({"hole3", "rightBtnNode"}),
         .request = Req::GemLgwOpenHole,
         .outcome = holesAre(0, {0, 0, 0, -1}),
         .hindrances = {{"behind a locked one", holes(0, {0, -1, -1, -1}), "GetLayerTip6"},
                        {"open already", holes(0, {0, 0, 0, -1}), "GetLayerTip5"}}},
        {.name = "OpenDecorationHole",
         .player = jeweller().with(ringAt(40)),
         .reach = onTab(2),
         .promise = changes({{"coin", -20}}),
         .act = taps({"hole2", "rightBtnNode"}),
         .request = Req::GemDecorationOpenHole,
         .outcome = holesAre(1, {-1, 0, -1}),
         .hindrances = {{"before the break-through", ringAt(40, true)}, {"player too low", playerAt(49)}}},
        {.name = "EmbedInANewWeapon",
         .player = jeweller().stuff("104_gem", 1),
         .reach = onTab(1),
         .promise = changes({{"104_gem", -1}}),
         .act = taps({"104_gem", "btnEmbed"}),
         .request = Req::GemLgwPutGem,
         .outcome = holesAre(0, {"104_gem", -1, -1, -1}),
         .hindrances = {{"player too low", playerAt(44), "GemDetailTip3"}}},
        {.name = "EmbedInPlaceOfItsColour",
         .player = jeweller().with(holes(0, {0, "601_gem", "101_gem", -1})).stuff("102_gem", 1),
         .reach = onTab(1),
         .promise = changes({{"102_gem", -1}, {"101_gem", 1}}),
         .act = taps({"102_gem", "btnEmbed"}),
         .request = Req::GemLgwPutGem,
         .outcome = holesAre(0, {0, "601_gem", "102_gem", -1}),
         .hindrances = {{"no free hole", holes(0, {"201_gem", "601_gem", -1, -1}), "GemDetailTip4"}}},
        {.name = "EmbedInADecoration",
         .player = jeweller().with(holes(1, {0, 0, -1})).stuff("201_gem", 1),
         .reach = onTab(2),
         .promise = changes({{"201_gem", -1}}),
         .act = taps({"201_gem", "btnEmbed"}),
         .request = Req::GemDecorationPutGem,
         .outcome = holesAre(1, {0, "201_gem", -1}),
         .hindrances = {{"its hole is locked", holes(1, {0, -1, -1}), "GemDetailTip5"}}},
        // The worn weapon's unique id reads like this decoration's position.
        {.name = "TakeOut",
         .player = jeweller().with(holes(0, {"601_gem", -1, -1, -1})).with(holes(1, {"101_gem", "201_gem", -1})),
         .reach = onTab(2),
         .promise = changes({{"101_gem", 1}}),
         .act = taps({"hole1", "btnTakeOut"}),
         .request = Req::GemGemOut,
         .outcome = holesAre(1, {0, "201_gem", -1})},
        {.name = "TakeAllOut",
         .player = jeweller().with(holes(0, {"601_gem", 0, "101_gem", -1})),
         .reach = onTab(1),
         .promise = changes({{"101_gem", 1}, {"601_gem", 1}}),
         .act = taps({"btnUnload"}),
         .request = Req::GemGemOut,
         .outcome = holesAre(0, {0, 0, 0, -1}),
         .hindrances = {{"nothing is set", holes(0, {0, 0, -1, -1}), "GetLayerTip1"}}},
        {.name = "UpgradeToTheBestAllowed",
         .player = jeweller().with(holes(0, {"103_gem", -1, -1, -1})).stuff("104_gem", 1).stuff("105_gem", 1),
         .reach = onTab(1),
         .promise = changes({{"104_gem", -1}, {"103_gem", 1}}),
         .act = taps({"hole1", "btnUpgrade"}),
         .request = Req::GemGemBestSuit,
         .outcome = holesAre(0, {"104_gem", -1, -1, -1})},
        {.name = "Compose",
         .player = jeweller().stuff("101_gem", 7),
         .reach = onTab(1, {"101_gem", "btnCombine"}),
         .promise = changes({{"101_gem", -3}, {"102_gem", 1}}),
         .act = taps({"btnCompose"}),
         .request = Req::GemGemProduce,
         .outcome = [](TestStage& stage) { EXPECT_EQ(shownNumber(stage, "leftIcon"), 4); }},
        {.name = "ComposeBeyondHisLevelWhenAsked",
         .player = jeweller().stuff("104_gem", 3),
         .reach = onTab(1, {"104_gem", "btnCombine"}),
         .promise = changes({{"104_gem", -3}, {"105_gem", 1}}),
         .act = taps({"btnCompose", "rightBtnNode"}),
         .request = Req::GemGemProduce},
        {.name = "ComposeTheStack",
         .player = jeweller().stuff("101_gem", 10),
         .reach = onTab(1, {"101_gem", "btnCombine"}),
         .promise = changes({{"101_gem", -9}, {"102_gem", 3}}),
         .act = taps({"btnComposeMost"}),
         .request = Req::GemGemProduce,
         .outcome = [](TestStage& stage) { EXPECT_TRUE(stage.shows("list/102_gem")); },
         .madeUpFor = {"101_gem"}},
        {.name = "ComposeAllAsFarAsTheyCanBeSet",
         .player = jeweller().stuff("602_gem", 10).stuff("604_gem", 2).stuff("101_gem", 2),
         .reach = onTab(1),
         .promise = changes({{"602_gem", -9}, {"604_gem", 1}}),
         .act = taps({"btnComposeAll", "btnSure"}),
         .request = Req::GemTotalGemLvUp,
         .outcome = [](TestStage& stage) { EXPECT_EQ(shownNumber(stage, "604_gem"), 3); },
         .hindrances = {{"only stacks at the highest usable level",
                         [](Account& player, const Content&) {
                             // Replaces the whole stock instead of adding to it, so the 602_gem of
                             // the row are gone. Three of 604_gem would make a level too high, and
                             // two of 101_gem are too few.
                             player.stuff = {{"604_gem", 3}, {"101_gem", 2}};
                         },
                         "GetLayerTip3"}},
         .madeUpFor = {"602_gem"}},
    };
}

TEST(GemInlay, TheServerRefusesWhatNoScreenOffers) {
    // The player owns what the requests name, three of 110_gem included, so a refusal can't come
    // from an empty stock.
    TestStage stage{jeweller()
                        .with(holes(0, {"101_gem", 0, -1, -1}))
                        .with(holes(1, {0, 0, -1}))
                        .stuff("102_gem", 1)
                        .stuff("110_gem", 3)
                        .stuff("8_item", 3)};
    const Json weapon = GemBearer{}.id();
    // The weapon has four holes, so position 5 is past the end, and its hole 3 is locked, so there
    // is nothing to take out. 8_item is owned but is no gem.
    const std::pair<Request, Json> cases[] = {
        {Req::GemLgwPutGem, {{"pos", 2}, {"ulgw_id", weapon}, {"use_gem", "102_gem"}}},  // a second red one
        {Req::GemLgwPutGem, {{"pos", 2}, {"ulgw_id", weapon}, {"use_gem", "8_item"}}},
        {Req::GemLgwPutGem, {{"pos", 5}, {"ulgw_id", weapon}, {"use_gem", "102_gem"}}},
        {Req::GemLgwPutGem, {{"pos", 1}, {"ulgw_id", "999"}, {"use_gem", "102_gem"}}},
        {Req::GemDecorationPutGem, {{"pos", 2}, {"decoration_pos", 1}, {"use_gem", "102_gem"}}},  // an orange hole
        {Req::GemGemOut, {{"change_id", 7}, {"change_hole", "all"}}},
        {Req::GemGemOut, {{"change_id", weapon}, {"change_hole", 3}}},
        {Req::GemGemProduce, {{"gem_id", "110_gem"}, {"is_max", false}}},
        {Req::DigGem, {{"num", 0}}},
    };
    for (const auto& [request, fields] : cases) {
        // A new sender for each case keeps its list of refusals to the one request.
        Sender sender;
        sender.send(request, fields, anyPrice);
        stage.settle();
        EXPECT_THAT(sender.refused, testing::ElementsAre(request)) << fields.dump();
    }
}

TEST(GemInlay, MarksWhatCanBeDone) {
    TestStage stage{jeweller()
                        .with(holes(0, {"101_gem", -1, -1, -1}))
                        .with(holes(1, {0, -1, -1}))
                        .stuff("102_gem", 1)
                        .stuff("110_gem", 1)};
    stage.open<GemLayer>();
    // 102_gem is better than the red gem that is set. Hole 2 is the next to open, while hole 3 is
    // still behind a locked one.
    EXPECT_TRUE(stage.shows("hole1/canUp"));
    EXPECT_TRUE(stage.shows("hole2/canOpen"));
    EXPECT_FALSE(stage.shows("hole3/canOpen"));
    // Both gems in stock are red and the weapon has its red one already, so there is nothing to
    // embed here. The first decoration has an open red hole, which gives tab 2 its mark.
    EXPECT_FALSE(stage.shows("canEmbed"));
    EXPECT_TRUE(stage.shows("tab2/redTip"));
    EXPECT_FALSE(stage.shows("tab3/redTip"));

    stage.tap("110_gem").settle();
    // The first card shows the gem that is set, for comparison with the one tapped.
    EXPECT_EQ(stage.text("card1/eqName"), "Lv.1 Ruby");
    // The server refuses to compose 110_gem too, so the button is not offered.
    EXPECT_FALSE(stage.shows("btnCombine"));
    stage.tap("card2/eqName").settle();
    EXPECT_FALSE(stage.isOpen<GemDetailLayer>());

    stage.tap("tab2").settle();
    EXPECT_EQ(stage.text("hole1/colour"), "Red");
    const auto marks = stage.all<Sprite>();
    // Counted over all sprites, since several holes carry a mark of this name and just the open
    // red one may show it.
    EXPECT_EQ(std::ranges::count_if(marks, [](Node* mark) { return mark->name == "canEmbed" && mark->shown(); }), 1);
    stage.tap("hole2").frame();
    EXPECT_TRUE(stage.toasted("Opens at player level 50, once this has become a Silver Ring."));
}

TEST(GemInlay, ACardThatIsClosedBeforeItsReplyLeavesNothingStale) {
    TestStage stage{jeweller().stuff("101_gem", 1)};
    stage.fail(Req::GemLgwPutGem, Fault::late(1));
    onTab(1, {"101_gem"})(stage);
    // The tap on the name closes the card while its request is under way; 1.5 seconds then outlast
    // the reply's delay of 1.
    stage.tap("btnEmbed").tap("eqName").wait(1.5);
    holesAre(0, {"101_gem", -1, -1, -1})(stage);
    // It was the single one in stock, so its entry has to leave the list even with the card gone.
    EXPECT_FALSE(stage.shows("101_gem"));
}

TEST(GemInlay, TheGuideSetsAFirstGemThatStrengthensLeaderAndHeroes) {
    HomeStage stage{account().lv(35).given("21_card").stuff("303_gem", 1)};
    // Calculates both values anew at each call, so they can be compared before and after the gem
    // is set.
    const auto attacks = [] {
        return std::pair(the<LeaderData>().getLeaderInfo().getHeroAddInfo().stats.attack,
                         the<CardData>().getAllUserCardsByUcid("21_card")->getAttributes({.level = 35}).attack);
    };
    const auto [leader, hero] = attacks();
    stage.open<GemLayer>(2);
    // The screen was opened on tab 2, yet that tab is not to be had while the guide leads.
    EXPECT_FALSE(stage.shows("tab2"));
    Pupil(stage).followUntil([&] { return stage.savedAccount().property.has_put_gem; }, 10);
    stage.settle();
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
    // The leader's gain is known exactly; for the hero it is enough that the attack went up.
    EXPECT_EQ(attacks().first, leader + 36);
    EXPECT_GT(attacks().second, hero);
}

TEST(GemInlay, WithoutAGemNoGuideHoldsThePlayer) {
    // With no gem in stock, both ways of starting something end in the same toast instead of a
    // guide that could not be finished.
    for (const auto control : {"btnComposeAll", "hole1/hole"}) {
        HomeStage stage{account().lv(35)};
        stage.open<GemLayer>();
        EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
        stage.wait(0.5).tap(control).frame();
        EXPECT_TRUE(stage.toasted(getLanText("GetLayerTip2"))) << control;
    }
}
