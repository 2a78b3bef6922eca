/*
 * Plays the god weapon screens as a player would: wearing, strengthening, refining, dismantling
 * and recasting, then the guide, the city and the fight. Accounts are built from smith() and
 * changes to its weapons; small Play functions then walk through the dialog by tapping paths. The
 * table of actions sets what a screen promises beside what the request does, and the tests after
 * it cover luck, late answers, scrolling and how a weapon shows elsewhere. Outcomes are read from
 * the screen and from the saved Leader, which must agree.
 */
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Fight/BattleStage.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/GodWeapon/GodWeaponPlayers.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/GodWeapon/GodWeaponBorn.h"
#include "app/scenes/UI/GodWeapon/GodWeaponDetailTontrol.h"
#include "app/scenes/UI/GodWeapon/GodWeaponLayer.h"
#include "app/scenes/UI/GodWeapon/GodWeaponLvUpNode.h"
#include "app/scenes/UI/GodWeapon/GodWeaponRAttributeNode.h"
#include "app/scenes/UI/GodWeapon/GodWeaponSellNodes.h"
#include "engine/draw/Pictures.h"
#include "engine/figure/Bone.h"
#include "server/Content.h"

namespace {

using Play = PromisedAction::Play;

// How long forging() waits after its last tap before the result can be read.
constexpr double forgingTime = 1.8;

TestAccount withSpare(std::string kind, int level = 0, Leader::Holes holes = {0}) {
    return smith().with(godWeapon("spare", kind, level, holes));
}

// Settles before each tap but not after the last one, so whoever reads the screen next must settle
// first. The paths are copied, since the Play outlives this call.
Play tapping(std::vector<std::string> paths) {
    return [paths](TestStage& stage) {
        for (const std::string& path : paths) stage.settle().tap(path);
    };
}

// Opens the dialog straight on the scene, without the city, and then taps its way on.
Play fromTheDialog(std::vector<std::string> paths) {
    return [taps = tapping(paths)](TestStage& stage) {
        open<GodWeaponLayer>(stage.scene());
        taps(stage);
    };
}

Play forging(std::vector<std::string> paths) {
    return [taps = tapping(paths)](TestStage& stage) {
        taps(stage);
        stage.wait(forgingTime);
    };
}

// A hidden node is skipped with everything below it. The texts are joined without a separator, so
// neighbouring labels run together, as in "Parting WaveLv.1Deals 180%".
void collectTexts(const Node& node, std::string& texts) {
    if (!node.visible) return;
    if (const auto* label = dynamic_cast<const Label*>(&node)) texts += label->text();
    for (const auto& child : node.drawOrder()) collectTexts(*child, texts);
}

// All that it shows, in one line.
std::string textsOf(TestStage& stage, std::string_view path) {
    std::string texts;
    collectTexts(stage.get(path), texts);
    return texts;
}

// The cost stands behind the slash: "389/400" gives 400. Without a slash find() returns npos, npos
// + 1 wraps to 0 and the whole text is read as the number.
int64_t costOn(TestStage& stage, std::string_view icon) {
    const std::string text = textsOf(stage, icon);
    return std::stoll(text.substr(text.find('/') + 1));
}

// Compares the picture on the hand's bone with the weapon's own. A picture that can't be found
// counts as not held, so two empty ones never match.
bool holds(const Figure& figure, const std::string& weaponId) {
    const Picture wanted = the<Pictures>().get("Img/Fight/weaponChange/" + weaponId + "/wuqi.png");
    return wanted && dynamic_cast<Sprite&>(*figure.bone("wuqi")->children().at(0)).picture() == wanted;
}

// Climbs from parent to parent up to the root. A node does not lie in itself.
bool liesIn(const Node& node, const Node& holder) {
    return node.parent() && (node.parent() == &holder || liesIn(*node.parent(), holder));
}

// For a promise that is known beforehand and need not be read off the screen.
auto fixed(Amounts amounts) {
    return [amounts](TestStage&) { return amounts; };
}

// The level must have been saved and be shown under the weapon's name, together with the toast.
Play expectingLevel(int level, std::string toast) {
    return [=](TestStage& stage) {
        EXPECT_EQ(savedLeader(stage).godWeapons.at("worn").lv, level);
        EXPECT_EQ(stage.text("leftNode/name"), formatText("Seven Stars+%d", level));
        EXPECT_TRUE(stage.toasted(getLanText(toast)));
    };
}

}  // namespace

SCREENS(GodWeapon) {
    // Two gems, one open hole and one closed one, so that the three states of a hole show side by
    // side.
    const auto gemmed = godWeapon("worn", "4_lgweapon", 12, {"103_gem", "605_gem", 0, -1});
    const TestAccount rich =
        smith()
            .with(gemmed)
            .given("5_lgweapon", 9)
            .given("2_lgweapon", 3)
            .with(godWeapon("spare", "8_lgweapon", 11, {"104_gem", "205_gem", "305_gem", "406_gem"}));
    // Reached through the dialog by taps, while popup() below opens its layer directly. Both use
    // the rich player, whose bag holds several kinds of weapon.
    const auto row = [&](std::string name, std::vector<std::string> taps, std::string wayOut = ScreenRow::outside) {
        return ScreenRow{.name = "GodWeapon" + name, .reach = fromTheDialog(taps), .wayOut = wayOut, .player = rich};
    };
    const auto popup = [&](std::string name, Play reach) {
        return ScreenRow{.name = "GodWeapon" + name, .reach = reach, .wayOut = ScreenRow::outside, .player = rich};
    };
    // The empty bag names no player, so that it doesn't get the rich one.
    return {row("Bag", {}, "closeBtnNode"),
            {.name = "GodWeaponEmptyBag", .reach = fromTheDialog({})},
            row("Refine", {"tab2"}, "closeBtnNode"),
            popup("Cards", [](TestStage& stage) { open<GodWeaponDetailTontrol>(stage.scene(), "spare"); }),
            popup("OfAnother",
                  [](TestStage& stage) {
                      // This popup takes the weapon itself and a leader instead of an id, since
                      // the weapon of another player is not in the own bag.
                      open<GodWeaponDetailTontrolEx>(
                          stage.scene(),
                          GodWeaponDetailTontrolEx::Shown{
                              the<LeaderGodData>().getLeaderGInfo().getEqTeamWithOutDeck().back(), "4_leader"});
                  }),
            popup("Strengthen", [](TestStage& stage) { open<GodWeaponLvUpNode>(stage.scene(), "worn"); }),
            popup("RefineOne",
                  [](TestStage& stage) {
                      stage.open<GodWeaponRAttributeNode>(1);
                      // Taps a point inside the list, turned into world coordinates, to choose a
                      // material there.
                      stage.tap(stage.get("list").toWorld({260, 380}));
                  }),
            popup("Recast", [](TestStage& stage) { open<GodWeaponBorn>(stage.scene(), "spare"); }),
            popup("DecomposeOne", [](TestStage& stage) { open<GodWeaponSellOneNode>(stage.scene(), "spare"); }),
            popup("DecomposeAll", [](TestStage& stage) { open<GodWeaponSellAllNode>(stage.scene()); })};
}

ACTIONS(GodWeapon) {
    // Sets the rank of the first attribute and the best level together, because the rank may not
    // pass that level.
    const auto atRank = [](int rank, int bestLevel) {
        return editing("worn", [=](auto& weapon) { weapon.attributes[0].grade = rank, weapon.max_lv = bestLevel; });
    };
    // Iron alone would not be enough to take away: what is missing can be bought with coin.
    const auto poor = [](Account& saved, const Content&) { saved.amountOf("8_item") = saved.amountOf("coin") = 0; };
    // Once the weapon has been used up, its card must not stay open either.
    const auto spareIsGone = [](TestStage& stage) {
        EXPECT_FALSE(savedLeader(stage).godWeapons.contains("spare"));
        EXPECT_FALSE(stage.isOpen<GodWeaponDetailTontrol>());
    };
    return {
        {.name = "Wear",
         .player =
             withSpare("2_lgweapon").lv(20).with(editing("worn", [](auto& weapon) { weapon.hole = {"103_gem"}; })),
         .reach = fromTheDialog({"list/icon"}),
         .promise = fixed({{"103_gem", 1}}),  // else nobody would look for it in the old one
         .act = tapping({"btnWear"}),
         .request = Req::GWUseulgw,
         .outcome =
             [](TestStage& stage) {
                 EXPECT_EQ(stage.text("wornName"), "Wave Parter");
                 // The old weapon, +8 by smith()'s default, moves into the bag as the new one
                 // leaves it.
                 EXPECT_EQ(stage.text("list/name"), "Seven Stars+8");
                 EXPECT_TRUE(holds(*stage.all<ComHeroArmature>().at(0)->getArmature(), "2_lgweapon"));
             },
         .hindrances = {{"a level short", [](Account& saved, auto&) { saved.property.lv = 19; }, "gwdNotReachLv"}}},
        {.name = "Unload",
         .player = smith(),
         .reach = fromTheDialog({"wornIcon"}),
         .act = tapping({"btnUnload"}),
         .request = Req::GWUseulgw,
         .outcome =
             [](TestStage& stage) {
                 // The hand is never left empty: the default weapon takes over, and the one taken
                 // off adds one to the bag.
                 EXPECT_EQ(stage.text("wornName"), "Heaven's Edge");
                 EXPECT_EQ(stage.text("bagCount"), "1/200");
             },
         .hindrances = {{"the first weapon",
                         [](Account& saved, auto&) {
                             // With the default weapon in hand there is nothing to fall back on,
                             // so it can't be taken off.
                             saved.state<Leader>().lgw_deck = saved.state<Leader>().default_lg;
                         },
                         "canNotUnload"}}},
        {.name = "Strengthen",
         .player = smith(1),
         .reach = fromTheDialog({"btnStrengthen"}),
         .promise =
             [](TestStage& stage) {
                 // At this low level only iron is asked for, and the right side already shows the
                 // level after success.
                 EXPECT_FALSE(stage.shows("material2"));
                 EXPECT_EQ(stage.text("rightNode/name"), "Seven Stars+2");
                 return Amounts{{"8_item", -costOn(stage, "material1")}};
             },
         .act = forging({"btnForge"}),
         .request = Req::GWdUpulgw,
         .outcome = expectingLevel(2, "GodWeaponDTip7"),
         .hindrances = {{"at the top", godWeapon("worn", "4_lgweapon", 20), "Text_GodWeaponLvUpNode2"},
                        {"neither iron nor diamonds", poor}},
         .madeUpFor = {"8_item"}},
        {.name = "StrengthenSurelyWithBoughtIron",
         .player = smith(19).stuff("8_item", 389),
         .reach = fromTheDialog({"btnStrengthen"}),
         .promise =
             [](TestStage& stage) {
                 // Of the 400 needed, 389 are owned. The 11 missing cost 2 coin, one for every 10
                 // begun, and the iron goes down to 0.
                 EXPECT_EQ(costOn(stage, "material1"), 400);
                 return Amounts{
                     {"8_item", -389}, {"coin", -2}, {"9_item", -costOn(stage, "material2")}, {"10_item", -11}};
             },
         .act = forging({"btnForge", "rightBtnNode", "rightBtnNode"}),
         .request = Req::GWdUpulgw,
         .outcome =
             [](TestStage& stage) {
                 // At +20 there is no next level, so neither the arrow nor the cost may be shown
                 // any more.
                 expectingLevel(20, "GodWeaponDTip7")(stage);
                 EXPECT_FALSE(stage.shows("arrow_tip") || stage.shows("material1"));
             },
         .madeUpFor = {"8_item"}},
        {.name = "Refine",
         .player = withSpare("5_lgweapon", 9, {"103_gem"}),
         .reach = fromTheDialog({"tab2", "row1/btnRefine"}),
         .promise =
             [](TestStage& stage) {
                 // The iron is read from the screen, as the promise has to match what the player
                 // sees. The gem comes back because the material that held it is used up.
                 EXPECT_EQ(stage.text("upText"), "Gives 50~75");
                 return Amounts{{"8_item", -shownNumber(stage, "needNum")}, {"103_gem", 1}};
             },
         .act = tapping({"choose", "Node_26"}),
         .request = Req::GWdUpFineUp,
         .outcome =
             [](TestStage& stage) {
                 const auto refined = savedLeader(stage).godWeapons.at("worn").attributes[0];
                 // Turns rank and rest back into the points gained: rank 1 takes 20 points and
                 // rank 2 is reached at 60. Rank 1 with 35 left means 55 gained, which lies
                 // between the 50 and 75 promised.
                 const int64_t gained = refined.exp + (refined.grade == 1 ? 20 : 60);
                 EXPECT_TRUE(gained >= 50 && gained <= 75) << gained;
                 // A rank is worth 5 % of the 60 attack, so 3 points for the first and 6 for two.
                 EXPECT_EQ(stage.text("iconTypeAdd"), refined.grade == 1 ? "ATK:+63" : "ATK:+66");
                 EXPECT_TRUE(stage.shows("tipText"));
                 // The material has been used up, so another tap without choosing a new one gives
                 // only a toast.
                 stage.tap("Node_26");
                 EXPECT_TRUE(stage.toasted(getLanText("Text_GodWeaponRAttribute4")));
             },
         .hindrances = {{"at the top", atRank(20, 20), "Text_GodWeaponRAttribute2"},
                        {"at the best level", atRank(8, 8), "Text_GodWeaponRAttribute3"},
                        {"+7", godWeapon("worn", "4_lgweapon", 7), "add8Refining"},
                        {"purple", godWeapon("worn", "2_lgweapon", 10), "add8Refining"},
                        {"a material of +10", godWeapon("spare", "5_lgweapon", 10)},
                        {"a material for another level", godWeapon("spare", "7_lgweapon")},
                        {"a material without attack",
                         editing("spare", [](auto& weapon) { weapon.attributes.assign(3, {"hp_add"}); })},
                        {"neither iron nor diamonds", poor}},
         .madeUpFor = {"8_item"}},
        {.name = "Decompose",
         .player = withSpare("5_lgweapon", 9, {"103_gem", "203_gem"}),
         .reach = fromTheDialog({"list/icon", "btnSell"}),
         .promise = fixed({{"8_item", 200 + 900 / 2}, {"9_item", 4 + 10 / 2}, {"103_gem", 1}, {"203_gem", 1}}),
         .act = tapping({"sureBtnNode"}),
         .request = Req::GWdisulgw,
         .outcome =
             [=](TestStage& stage) {
                 spareIsGone(stage);
                 // Names the amounts promised above: 200 + 900 / 2 = 650 iron and 4 + 10 / 2 = 9
                 // stones.
                 EXPECT_TRUE(stage.toasted("Dismantled.  Meteor Iron +650  Thunder Stone +9"));
                 EXPECT_EQ(stage.text("bagCount"), "0/200");
             }},
        {.name = "DecomposeAll",
         .player = withSpare("2_lgweapon").with(godWeapon("worn", "3_lgweapon")).given("4_lgweapon"),
         .reach = fromTheDialog({"btnSellAll"}),
         .promise = fixed({{"8_item", 60}, {"9_item", 1}}),
         .act = tapping({"recallBtnNode"}),
         .request = Req::GWdisulgw,
         .outcome = [](TestStage& stage) { EXPECT_EQ(stage.text("bagCount"), "1/200"); },
         .hindrances = {{"only the worn one is purple", godWeapon("spare", "5_lgweapon"),
                         "Text_GodWeaponSellALLNode3"}}},
        {.name = "Recast",
         .player = withSpare("5_lgweapon", 10, {"103_gem"}).coin(50),
         .reach = fromTheDialog({"list/icon", "btnRecast"}),
         .promise =
             [](TestStage& stage) {
                 // The promise is collected from the screen: the price in coin, then whatever
                 // icons lie inside "yield" and not elsewhere.
                 Amounts shown{{"coin", -shownNumber(stage, "price")}};
                 for (const ComStuffHead* icon : stage.all<ComStuffHead>())
                     if (liesIn(*icon, stage.get("yield"))) shown[icon->stuffInfo().myId_] = icon->num();
                 // The weapon itself is shown among the yield but isn't a counted stuff, so it is
                 // checked and then set to 0 before the amounts are compared.
                 EXPECT_EQ(std::exchange(shown["5_lgweapon"], 0), 1);
                 EXPECT_EQ(shown["8_item"], 1100);
                 return shown;
             },
         .act = tapping({"sureBtnNode"}),
         .request = Req::GWdRecastUlgw,
         .outcome =
             [=](TestStage& stage) {
                 spareIsGone(stage);
                 // The new one bears its bare name, without the +10 of the weapon it was made
                 // from.
                 EXPECT_EQ(stage.text("list/name"), "Red Firmament");
             }},
    };
}

TEST(GodWeapon, AFailedTrySaysWhatItCost) {
    constexpr int weapons = 12;
    // A failed try at +8 costs no level, one at +14 falls back to +13, and each has its own toast.
    // With success at no more than 60 %, twelve in a row are very unlikely.
    for (const auto& [level, after, toast] : {std::tuple(8, 8, "GodWeaponDTip8"), {14, 13, "GodWeaponDTip6"}}) {
        TestAccount player = smith().stuff("8_item", 9000).stuff("9_item", 500);
        for (int i = 0; i < weapons; ++i) player.with(godWeapon(formatText("w%d", i), "2_lgweapon", level));
        TestStage stage{player};
        // Starts above the level so that the loop is entered, and goes on with a fresh weapon
        // until one try has failed.
        int reached = level + 1;
        for (int i = 0; i < weapons && reached > level; ++i) {
            // Checked before every try, so the toast can only come from the failure and not from a
            // success before it.
            EXPECT_FALSE(stage.toasted(getLanText(toast)));
            CLayerBase& dialog = stage.open<GodWeaponLvUpNode>(formatText("w%d", i));
            stage.tap("btnForge").settle();
            // Turns down what the popup offers before forging; the 10_item count at the end must
            // therefore still be 20.
            if (stage.isOpen<TipNode>()) stage.tap("leftBtnNode");
            stage.wait(forgingTime).settle();
            reached = savedLeader(stage).godWeapons.at(formatText("w%d", i)).lv;
            // The popup has to go before the next weapon's opens, or the path "btnForge" could
            // meet two of them.
            dialog.deleteMe();
        }
        EXPECT_EQ(reached, after);
        EXPECT_TRUE(stage.toasted(getLanText(toast)));
        EXPECT_EQ(stage.savedCount("10_item"), 20);
    }
}

TEST(GodWeapon, ATryGoesOutOnceAndHoldsItsPopupUntilItIsKnown) {
    // From +0 to +1 a try can't fail, so level and iron are certain below.
    TestStage stage{smith(0)};
    fromTheDialog({"btnStrengthen"})(stage);
    stage.fail(Req::GWdUpulgw, Fault::late(2));
    // Forges three times in a row and then taps outside, all before the answer arrives: none but
    // the first tap may count, and the popup must stay.
    stage.settle().tap("btnForge").wait(0.3).tap("btnForge").wait(0.2).tap("btnForge").wait(0.2).tap({20, 375});
    stage.wait(0.2);
    EXPECT_TRUE(stage.isOpen<GodWeaponLvUpNode>());
    // With the answer in, the same tap outside closes the popup.
    stage.wait(3).settle().tap({20, 375}).settle();
    EXPECT_FALSE(stage.isOpen<GodWeaponLvUpNode>());
    EXPECT_EQ(stage.takeSent().size(), 1u);
    EXPECT_EQ(stage.text("wornName"), "Seven Stars+1");
    // 1000 less 20 iron, so the extra taps have cost nothing.
    EXPECT_EQ(shownNumber(stage, "num2"), 980);
}

TEST(GodWeapon, WhatOneTurnsIntoIsToldAlsoToWhoHasLeft) {
    TestStage stage{withSpare("2_lgweapon")};
    fromTheDialog({"list/icon", "btnSell"})(stage);
    // The late answer leaves time to close the popup after the request has gone out.
    stage.fail(Req::GWdisulgw, Fault::late(1));
    stage.settle().tap("sureBtnNode").wait(0.1).tap("recallBtnNode").wait(2);
    // The popup that asked is gone by now, yet the toast must still tell the yield.
    EXPECT_TRUE(stage.toasted("Dismantled.  Meteor Iron +60  Thunder Stone +1"));
}

TEST(GodWeapon, ARecastSurvivesABadLine) {
    // A recast costs 50 of the 500 coin, so 450 means that it was paid for exactly once, whatever
    // was lost on the way.
    walkOnABadLine({.player = withSpare("5_lgweapon", 10),
                    .steps = {{.take = [](TestStage& stage) { open<GodWeaponBorn>(stage.scene(), "spare"); }},
                              {.take = tapping({"sureBtnNode"})}},
                    .arrived = [](TestStage& stage) { EXPECT_EQ(stage.savedCount("coin"), 450); }});
}

TEST(GodWeapon, TheCardShowsRangeOrBonusAndTheFormsVersion) {
    TestStage stage{smith(3).with(godWeapon("spare", "2_lgweapon", 0, {"103_gem"}))};
    stage.open<GodWeaponDetailTontrol>("spare");
    const auto expectOn = [&](std::string_view card, std::vector<std::string> parts) {
        const std::string texts = textsOf(stage, card);
        for (const std::string& part : parts) EXPECT_NE(texts.find(part), texts.npos) << part << " in " << texts;
    };
    // At +3 the bonus is 16.5 %, rounded down: 9.9 of 60 attack shows as +9 and 118.8 of 720 hit
    // points as +118.
    expectOn("card1", {"Seven Stars+3", "In hand", "+16.5%", "ATK:+60  +9", "HP:+720  +118", "Lv.4"});
    // At +0 there is no bonus to show, so the card gives the range of the roll instead: 0.7 to 1.1
    // times a base of 24 is 16.8 to 26.4, shown as 16-26.
    expectOn("card2", {"Attributes  ATK:+24  (16-26)", "(201-316)ATK+", "Parting WaveLv.1Deals 180%"});
    // A tap on the card itself must not close it, unlike the tap outside that follows.
    stage.tap("card2/godPower").settle();
    EXPECT_TRUE(stage.isOpen<GodWeaponDetailTontrol>());
    stage.tap({20, 375}).settle();
    EXPECT_FALSE(stage.isOpen<GodWeaponDetailTontrol>());

    const LGWeaponModule weapon = *the<LeaderGodData>().getLeaderGInfo().lgw_deck_data();
    // The same weapon is shown for two leaders: its name and look follow the leader, while the
    // level stays +3.
    stage.open<GodWeaponDetailTontrolEx>(GodWeaponDetailTontrolEx::Shown{weapon, "4_leader"},
                                         GodWeaponDetailTontrolEx::Shown{weapon, "3_leader"});
    expectOn("card1", {"Moon Staff+3", "In hand"});
    expectOn("card2", {"Thunder Axe+3"});
    EXPECT_FALSE(stage.shows("card2/eqWhoName") || stage.shows("btnUp"));
}

TEST(GodWeapon, TheBagKeepsItsPlaceUnlessItHasChangedALot) {
    // One weapon gone out of 31 keeps the place. Going from 55 to 30 leads back to the top, and so
    // does going from 40 to 30 when scrolled down to 700.
    const struct {
        int decomposed;
        float scrolled, after;
    } cases[] = {{1, 200, 200}, {25, 200, 0}, {10, 700, 0}};
    for (const auto& [decomposed, scrolled, after] : cases) {
        TestStage stage{smith().given("4_lgweapon", 22).given("2_lgweapon", decomposed).given("5_lgweapon", 8)};
        stage.open<GodWeaponLayer>();
        // Taken before the popup opens. The reference is used again at the end, so the bag must be
        // refreshed in place and not built anew.
        GridView& bag = *stage.all<GridView>().at(0);
        bag.scrollTo({0, scrolled});
        tapping({"btnSellAll", "recallBtnNode"})(stage);
        EXPECT_EQ(stage.settle().text("bagCount"), "30/200");
        EXPECT_EQ(bag.offset().y, after) << decomposed;
    }
}

TEST(GodWeapon, TheGemScreenHidesTheBagUntilItCloses) {
    TestStage stage{smith()};
    fromTheDialog({"btnGem"})(stage);
    stage.settle();
    EXPECT_FALSE(stage.shows("wornIcon"));
    // The gem arrives while the bag is hidden, so it shows at the end only if the bag is brought
    // up to date when it returns.
    stage.merge(R"({"god_weapons": {"god_weapons": {"worn": {"lgw_id": "4_lgweapon", "hole": ["103_gem"]}}}})");
    // The layer on top is the gem screen.
    stage.all<CLayerBase>().back()->deleteMe();
    stage.settle();
    EXPECT_TRUE(stage.shows("worn/holes/gem"));
}

TEST(GodWeapon, OneCanBeWornWhileNoneIs) {
    // The weapon is erased but lgw_deck still names it, so there is an id in hand without a weapon
    // behind it.
    TestStage stage{
        withSpare("2_lgweapon").with([](Account& saved) { saved.state<Leader>().godWeapons.erase("worn"); })};
    // Passes the refine tab and the strengthen button on the way, which must both bear an empty
    // hand.
    fromTheDialog({"tab2", "btnStrengthen", "list/icon", "card1/btnWear"})(stage);
    EXPECT_EQ(stage.settle().text("wornName"), "Wave Parter");
}

TEST(GodWeapon, TheGuideLeadsFromTheCityToTheForge) {
    CityStage stage{account().room("5_5").given("7_lgweapon").with([](Account& saved, const Content& content) {
        // Gives the first reward of room 5_4, as if the player had just earned it there.
        saved.give(content.own("campaign")["rooms"]["5_4"].need("first"), content);
    })};
    // Puts the guide at its first step by hand; myNewBie() then starts it in the city.
    NewbieDialog::setOpenStep("5_4");
    NewbieDialog::setMyOpenStep(1);
    stage.city().myNewBie();
    // The counter starts at 2, so the five targets belong to steps 2 to 6.
    for (int step = 2; const char* target : {"godWeaponBtn", "list", "btnWear", "wornIcon", "btnUp"}) {
        stage.waitUntil([&] { return NewbieDialog::getMyOpenStep() == step; }, 10).wait(0.6);
        stage.shot(formatText("GodWeaponGuide%d", step));
        // Step 3 is "list", where the first cell of the grid is tapped instead of a node of that
        // name. The counter moves on in the same line, after the picture has been taken under the
        // old number.
        step++ == 3 ? stage.tap(*stage.all<GridView>().back()->cellAt(0)) : stage.tap(target);
    }
    // The guide is over once the forge is open; the forging itself is left to the player.
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
    forging({"btnForge"})(stage);
    EXPECT_EQ(stage.settle().text("leftNode/name"), "Wave Parter+1");
}

TEST(GodWeapon, TheOneThatIsPutOnShowsInTheCity) {
    CityStage stage{withSpare("2_lgweapon")};
    // Looks only at the figure "a01", since other figures in the city may hold weapons of their
    // own.
    const auto cityShows = [&](const std::string& weaponId) {
        return std::ranges::any_of(stage.all<ComHeroArmature>(), [&](const ComHeroArmature* figure) {
            return figure->getId() == "a01" && holds(*figure->getArmature(), weaponId);
        });
    };
    EXPECT_FALSE(cityShows("2_lgweapon"));
    // The dialog has a figure of its own that wears the weapon, so it must be closed before the
    // city is looked at.
    tapping({"godWeaponBtn", "list/icon", "btnWear", "closeBtnNode"})(stage);
    stage.settle();
    EXPECT_FALSE(stage.isOpen<GodWeaponLayer>());
    EXPECT_TRUE(cityShows("2_lgweapon"));
}

TEST(GodWeapon, TheOneInHandFightsWithItsLookSkillAndAttributes) {
    // Starts a battle of its own for each weapon, so that nothing but kind and level differs
    // between the attacks it returns.
    const auto attackWith = [](const std::string& kind, int level, std::string_view skill) {
        BattleStage stage{smith().with(godWeapon("worn", kind, level))};
        // The leader must be in the deck, because getFightLeader() is dereferenced below without a
        // check.
        the<DungeonData>().setNowDeck(std::string(Deck::leader), 5);
        stage.start({.waves = {{.enemies = {{.cell = {9, 2}}}}}});
        BaseSoldier& leader = *stage.director().getFightLeader();
        EXPECT_TRUE(holds(*leader.armature, kind));
        EXPECT_EQ(leader.getBaseSkill().getShenSkill()->skId.view(), skill);
        return leader.getFightFactor().getRealAttack();
    };
    const double purple = attackWith("2_lgweapon", 0, "2003"), gold = attackWith("4_lgweapon", 0, "2014");
    // Two attack attributes of 60 on the gold weapon against two of 24 on the purple one: at least
    // 72 more.
    EXPECT_GE(gold - purple, 2 * (60 - 24));
    // At +5 the bonus is 30 %, so two times 60 gains 36; the 1 taken off allows for rounding.
    EXPECT_GE(attackWith("4_lgweapon", 5, "2014") - gold, 2 * 60 * 0.3 - 1);
}
