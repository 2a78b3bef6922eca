/*
 * Tests the screens where the leader's pieces are worn, given stars, washed, stripped of
 * attributes and sold. Small builders make an account with one worn and one loose piece of gloves,
 * change it, and produce plays that tap their way to a dialog. The tables of screens and actions
 * use these plays, and the tests after them cover timing, bad lines, refusals and guides. Results
 * are mostly checked twice, in the saved account and on the screen. A play settles after each tap,
 * because the next name may exist only once a dialog has opened.
 */
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/Sender.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/UI/Leader/Equipment/AttributeDialogs.h"
#include "app/scenes/UI/Leader/Equipment/MainHeroEqAUpStarNode.h"
#include "app/scenes/UI/Leader/Equipment/MainHeroEqAttributeTontrol.h"
#include "app/scenes/UI/Leader/Equipment/PieceViews.h"
#include "app/scenes/UI/Leader/Equipment/SellDialogs.h"
#include "app/scenes/UI/Leader/MainHeroLayer.h"
#include "engine/base/Settings.h"
#include "rules/leader/LeaderEquipment.h"
#include "server/families/leader/Leader.h"

namespace {

using Attributes = std::vector<Leader::Piece::Attribute>;
using Play = PromisedAction::Play;

// The last number is the value a card shows, as "ATK:+100" for the first. The two lists differ in
// length and content, so a swap between the pieces can be seen in every row.
const Attributes threeAttributes{{"attack_add", 5, 100}, {"hp_add", 4, 80}, {"defence_add", 2, 7}};
const Attributes twoAttributes{{"mdefence_add", 3, 11}, {"hp_add", 5, 200}};
// Seconds to wait after a tap until the result of a star or a wash is on the screen.
constexpr double forgingTime = 3, rollTime = 4;

// He wears gold gloves of level 30, "worn", and has gold ones of level 45, "loose", in the bag.
TestAccount gloved() {
    return ScreenRow::wellOff().stuff("105_item", 500).with([](Account& player) {
        Leader& leader = player.state<Leader>();
        leader.pieces = {{"worn", {"335_equipment", 0, threeAttributes}},
                         {"loose", {"435_equipment", 0, twoAttributes}}};
        // A piece is worn when its id stands in one of the six places. The first place holds the
        // gloves, and the screen calls it slot3; the second is slot4.
        leader.deck = {"worn", "", "", "", "", ""};
    });
}

// Adds a piece or replaces the whole piece of that id, attributes included. Changes are applied to
// the gloved account in turn, so one for "worn" or "loose" overrides what gloved() put there. In
// the ids used here the first digit goes with the level (2 for 15, 3 for 30, 4 for 45) and the
// last with the quality, from 1 for white to 5 for gold.
TestAccount::Change piece(std::string id, std::string lwid, int star = 0, Attributes attributes = twoAttributes) {
    return [=](Account& player, const Content&) {
        player.state<Leader>().pieces[id] = {lwid + "_equipment", star, attributes};
    };
}
// Keeps the three attributes, where a plain piece() would give the worn gloves the two of the
// loose ones.
TestAccount::Change wornWith(int star) {
    return piece("worn", "335", star, threeAttributes);
}
TestAccount::Change level(int lv) {
    return [lv](Account& player, const Content&) { player.property.lv = lv; };
}

// Reads the server's account anew on each call, so call it again after an action and don't keep an
// old result.
Leader saved(TestStage& stage) {
    return stage.savedAccount().state<Leader>();
}
// The index in the result is the attribute's slot counted from zero, so [3] is the fourth. The
// piece must still exist, for at() throws otherwise.
Json savedAttributes(TestStage& stage, const std::string& id) {
    return toJson(saved(stage).pieces.at(id).attributes);
}

void openLeader(TestStage& stage) {
    // Sets a mark for this player before the screen opens. The guide test at the end opens the
    // screen without it, and there the star guide starts and takes over.
    the<Settings>().set("40_upstar" + the<UserData>().getUserInfo().uid_, true);
    stage.open<MainHeroLayer>();
}
// Opens the leader's screen and taps along. The first cell of the bag is "first".
Play tapping(std::vector<std::string> taps) {
    return [taps](TestStage& stage) {
        openLeader(stage);
        // Bag cells have no name of their own to tap, so "first" stands for cell 0 of the first
        // grid on the stage.
        for (const std::string& name : taps)
            stage.tap(name == "first" ? *stage.all<GridView>().front()->cellAt(0) : stage.get(name)).settle();
    };
}
// Unlike tapping() this does not settle, so with no wait the answer to a request may still be
// outstanding when it returns.
Play tap(std::string name, double wait = 0) {
    return [=](TestStage& stage) { stage.tap(name).wait(wait); };
}
const Play toStars = tapping({"slot3/icon", "btnUpStar"});
// Washes row 1 of the worn gloves with the loose ones as material. That row is filled, so there is
// an old attribute to recover.
void toWashResult(TestStage& stage) {
    tapping({"first", "btnWash", "worn/row1", "btnDoWash"})(stage);
    stage.wait(rollTime);
}

// Takes the requests out of the stage and counts those for stars, so call it once, after the last
// try.
size_t attemptsSent(TestStage& stage) {
    return size_t(std::ranges::count(stage.takeSent(), Req::LeaderUpWeaponStar, &TestStage::Sent::request));
}

// The default way out is the cross of a dialog; screens without one must name their own.
ScreenRow row(std::string name, Play reach, TestAccount player = gloved(), std::string wayOut = "closeBtnNode") {
    return {.name = "Leader" + name, .reach = reach, .wayOut = wayOut, .player = player};
}
// Without the leader's screen, so that one way out leads home.
Play card(std::string id, std::vector<std::string> taps = {}, double wait = 0) {
    // The piece is opened by its id, worn or not, so no bag cell or slot has to be found first.
    return [=](TestStage& stage) {
        stage.open<MainHeroEqAttributeTontrol>(id);
        for (const std::string& name : taps) stage.tap(name).settle();
        stage.wait(wait);
    };
}

}  // namespace

SCREENS(LeaderEquipment) {
    // Six copies of one attribute, which fills every slot of a piece, and not a list of two
    // elements.
    const Attributes six{6, {"hp_add", 5, 1234}};
    return {row("Full", openLeader, account().full(), "backBtnNode"),
            row("Beginner", openLeader, account(), "backBtnNode"),
            row("Cards", card("loose"), gloved().with(piece("worn", "435", 7, six)).with(piece("loose", "635", 9)),
                ScreenRow::outside),
            row("PlainCards", card("loose"), gloved().lv(20).with(piece("loose", "132")), ScreenRow::outside)};
}

SCREENS(LeaderEquipmentDialog) {
    // The cap in the second place gives the star dialog another worn piece to turn to.
    return {row("Stars", card("worn", {"btnUpStar"}),
                gloved().with(wornWith(4)).with(piece("cap", "315")).with([](Account& player) {
                    // Being in pieces is not enough: without its id in the deck the cap would lie
                    // in the bag.
                    player.state<Leader>().deck[1] = "cap";
                })),
            row("Transfer", card("loose", {"btnTransfer"})),
            row("Wash", card("loose", {"btnWash"})),
            row("WashResult", card("loose", {"btnWash", "worn/row1", "btnDoWash"}, rollTime), gloved(), "btnKeep"),
            row("Sell", card("loose", {"btnSell"})),
            row("SellStars", card("loose", {"btnSell"}), gloved().with(piece("loose", "435", 7))),
            row(
                "AllStars", [](TestStage& stage) { open<MainHeroEqAUpStarNode>(stage.scene(), "worn"); },
                gloved().with(wornWith(9))),
            row("SellAll", [](TestStage& stage) {
                stage.open<MainHeroEqSellAllNode>();
                stage.tap("quality2");
            })};
}

ACTIONS(LeaderEquipment) {
    // Makes a promise that reads the price from its label once the dialog is open, and turns it
    // negative as a cost.
    const auto costs = [](std::string stuff, std::string label) {
        return [=](TestStage& stage) { return Amounts{{stuff, -shownNumber(stage, label)}}; };
    };
    const auto looseIsGone = [](TestStage& stage) {
        EXPECT_FALSE(saved(stage).pieces.contains("loose"));
        // Worn pieces are not counted in the bag, so with "loose" gone it shows 0 while "worn"
        // still exists.
        EXPECT_EQ(stage.text("bagCount"), "0");
    };
    return {
        {.name = "Wear",
         .player = gloved(),
         .reach = tapping({"first"}),
         .act = tap("btnWear"),
         .request = Req::LeaderUseLWeapon,
         .outcome =
             [](TestStage& stage) {
                 EXPECT_EQ(saved(stage).deck[0], "loose");
                 EXPECT_FALSE(stage.isOpen<MainHeroEqAttributeTontrol>());
                 // The number on the screen must follow the change of gloves, so it is compared
                 // with one worked out afresh from the pieces now worn.
                 EXPECT_EQ(shownNumber(stage, "fightPower"), PieceViews::leader().getHeroAddInfo().fightPower);
             },
         .hindrances = {{"level 44", level(44), "Text_MHEqAttributeDetailNode3"}}},
        {.name = "WearTheBestOnAnEmptyPlace",
         .player = gloved().with(piece("plain", "342")).with(piece("noble", "344")).with(piece("old", "245")),
         .reach = openLeader,
         .act = tap("slot4/btnPutOn"),
         .request = Req::LeaderUseLWeapon,
         .outcome =
             [](TestStage& stage) {
                 // Level goes before quality: "noble" is purple of level 30 and beats "old", which
                 // is gold but of level 15. Against "plain", of the same level, the better quality
                 // decides.
                 EXPECT_EQ(saved(stage).deck[1], "noble");
                 EXPECT_FALSE(stage.shows("slot4/btnPutOn"));
             },
         .hindrances = {{"level 14", level(14)}}},
        {.name = "Star",
         .player = gloved(),
         .reach = toStars,
         .promise =
             [](TestStage& stage) {
                 // The first star is certain, so this action needs no luck; the ninth, tried
                 // further below, can fail.
                 EXPECT_EQ(stage.text("rate"), "100%");
                 return Amounts{{"gold", -shownNumber(stage, "goldOne")}, {"105_item", -2}};
             },
         .act = tap("btnOne", forgingTime),
         .request = Req::LeaderUpWeaponStar,
         .outcome =
             [](TestStage& stage) {
                 EXPECT_EQ(saved(stage).pieces.at("worn").star, 1);
                 EXPECT_EQ(stage.savedAccount().deeds.total["leader_star_up"], 1);
                 EXPECT_TRUE(stage.toasted(getLanText("upStarTips1", 1)));
             },
         .hindrances = {{"nine stars", wornWith(9), "gwdUpStarTips1"},
                        {"purple", piece("worn", "334"), "gwdUpStarTips2"},
                        {"of level 15", piece("worn", "235"), "gwdUpStarTips2"},
                        {"level 39", level(39)}}},
        {.name = "Transfer",
         .player = gloved(),
         .reach = tapping({"first", "btnTransfer"}),
         .promise = costs("gold", "price"),
         .act = tap("btnMove"),
         .request = Req::LeaderExchangeAttr,
         .outcome =
             [](TestStage& stage) {
                 // The attributes change places whole. The worn gloves had three and now have two,
                 // so their third row is empty, while the loose ones show the attack of 100.
                 EXPECT_EQ(stage.text("price"), "40000");
                 EXPECT_EQ(savedAttributes(stage, "loose"), toJson(threeAttributes));
                 EXPECT_EQ(savedAttributes(stage, "worn"), toJson(twoAttributes));
                 EXPECT_EQ(stage.text("loose/row1/text"), "ATK:+100");
                 EXPECT_EQ(stage.text("worn/row3/text"), "");
                 EXPECT_FALSE(stage.shows("btnMove"));
             },
         .hindrances = {{"a lower quality", piece("loose", "434")}}},
        {.name = "WashIntoTheEmptyRow",
         .player = gloved(),
         .reach = tapping({"first", "btnWash"}),
         .promise = costs("gold", "price"),
         .act = tap("btnDoWash", rollTime),
         .request = Req::LeaderChooseSecondAttr,
         .outcome =
             [=](TestStage& stage) {
                 // The roll takes one of the two attributes of the loose gloves, and the lit row
                 // tells which. If row 2 is lit, lit is 1 and the new attribute must be
                 // twoAttributes[1], with the same text as that row.
                 const size_t lit = stage.shows("loose/row2/lit") ? 1 : 0;
                 // No row was tapped, so the attribute goes to the first empty slot, the fourth,
                 // and the three old ones stay.
                 EXPECT_EQ(savedAttributes(stage, "worn")[3], toJson(twoAttributes[lit]));
                 EXPECT_EQ(stage.text("newText"), stage.text(formatText("loose/row%d/text", lit + 1)));
                 // Nothing was overwritten, so there is no old attribute to buy back.
                 EXPECT_TRUE(stage.shows("noRecover"));
                 stage.tap("btnKeep").settle();
                 EXPECT_FALSE(stage.isOpen<MainHeroEqAttributeWashNode>());
                 looseIsGone(stage);
             },
         .hindrances = {{"level 39", level(39)}, {"green", piece("loose", "432")}}},
        {.name = "Recover",
         .player = gloved(),
         .reach = toWashResult,
         .promise = costs("coin", "recoverPrice"),
         .act = tap("btnRecover"),
         .request = Req::LeaderLeqRecover,
         .outcome =
             [=](TestStage& stage) {
                 // Recovering brings the old attribute back for 50 coins, but the material stays
                 // used up.
                 EXPECT_EQ(savedAttributes(stage, "worn"), toJson(threeAttributes));
                 EXPECT_EQ(stage.savedCount("coin"), 50'000 - 50);
                 looseIsGone(stage);
             }},
        {.name = "Sell",
         .player = gloved().with(piece("loose", "435", 5)),
         .reach = tapping({"first", "btnSell"}),
         .promise =
             [](TestStage& stage) {
                 return Amounts{{"gold", shownNumber(stage, "value")}};
             },
         .act = tap("btnSure"),
         .request = Req::LeaderSellLWeapons,
         .outcome = looseIsGone},
        {.name = "SellWithStars",
         .player = gloved().with(piece("loose", "435", 6)),
         .reach = tapping({"first", "btnSell"}),
         .promise =
             [](TestStage& stage) {
                 // Both amounts are taken from the icons on display, so what is paid out must
                 // match what the player was shown.
                 return Amounts{{"gold", stage.get<ComStuffHead>("returns/gold").num()},
                                {"105_item", stage.get<ComStuffHead>("returns/105_item").num()}};
             },
         .act = tap("btnSure"),
         .request = Req::LeaderSellLWeapons,
         .outcome = looseIsGone},
        {.name = "SellAll",
         .player = gloved()
                       .with(piece("worn", "333"))
                       .with(piece("white", "111"))
                       .with(piece("green", "112"))
                       .with(piece("blue", "113")),
         .reach = tapping({"btnSellAll", "quality3", "quality2", "quality1", "quality2"}),
         .promise =
             [](TestStage&) {
                 // The white and the blue piece from the bag; the worn blue one adds nothing.
                 return Amounts{{"gold", 120 + 480}};
             },
         .act = tap("btnSure"),
         .request = Req::LeaderSellLWeapons,
         .outcome =
             [](TestStage& stage) {
                 // The qualities are sent in rising order, though 3 was tapped before 1. The green
                 // and the gold piece remain, hence a bag of 2.
                 EXPECT_EQ(stage.lastSent(Req::LeaderSellLWeapons)["stage"], Json::array({1, 3}));
                 EXPECT_EQ(stage.text("bagCount"), "2");
                 stage.tap("btnSellAll").settle();
                 // The choice is remembered when the dialog is opened again, ticks and missing
                 // ticks alike.
                 EXPECT_TRUE(stage.shows("quality3/tick"));
                 EXPECT_FALSE(stage.shows("quality2/tick"));
             },
         .hindrances = {{"only a worn one is of those",
                         [](Account& player, const Content&) {
                             for (const char* id : {"white", "blue"}) player.state<Leader>().pieces.erase(id);
                         },
                         "Text_MainHeroEqSellAllNode3"}}},
    };
}

TEST(LeaderEquipmentRules, StarsAddWholeNumbers) {
    // The second number is a percentage and the gain is what it adds, rounded down: 19 x 110 / 100
    // is 20.9, so 1 is added. Below 100 the gain is 0 and never a loss.
    EXPECT_EQ(LeaderEquipment::starGain(100, 115), 15);
    EXPECT_EQ(LeaderEquipment::starGain(19, 110), 1);
    EXPECT_EQ(LeaderEquipment::starGain(100, 90), 0);
}

TEST(LeaderEquipmentRules, TheServerRefusesWhatNoScreenSends) {
    // Requests written by hand, among them a deck with gloves in two places, an unknown id, a deck
    // of one place, the sale of a worn piece, the same piece sold twice, a wash with itself as
    // material, slot 5 while slot 4 is empty, and a recovery with no wash before it.
    const std::pair<Request, const char*> cases[] = {
        {Req::LeaderUseLWeapon, R"({"l_weapon_deck": ["worn", "loose", "", "", "", ""]})"},
        {Req::LeaderUseLWeapon, R"({"l_weapon_deck": ["nobody's", "", "", "", "", ""]})"},
        {Req::LeaderUseLWeapon, R"({"l_weapon_deck": ["loose"]})"},
        {Req::LeaderSellLWeapons, R"({"sell_ulwids": ["loose", "worn"]})"},
        {Req::LeaderSellLWeapons, R"({"sell_ulwids": ["loose", "loose"]})"},
        {Req::LeaderUpWeaponStar, R"({"weapon_id": "loose"})"},
        {Req::LeaderExchangeAttr, R"({"master_ulwid": "cap", "salve_ulwid": "worn"})"},
        {Req::LeaderChooseSecondAttr, R"({"master_ulwid": "worn", "pos": 1, "salve_ulwid": "worn"})"},
        {Req::LeaderChooseSecondAttr, R"({"master_ulwid": "worn", "pos": 5, "salve_ulwid": "loose"})"},
        {Req::LeaderLeqRecover, "{}"},
    };
    TestStage stage{gloved().with(piece("cap", "315"))};
    for (const auto& [request, fields] : cases) {
        // A new sender for each case, so that the one refusal counted belongs to this request. All
        // cases can share the stage, because a refused request leaves the account as it was.
        Sender sender;
        sender.send(request, Json::parse(fields), anyPrice);
        stage.settle();
        EXPECT_EQ(sender.refused.size(), 1u) << fields;
    }
}

TEST(LeaderEquipmentSale, IsToldAlsoToWhoHasLeft) {
    TestStage stage{gloved()};
    tapping({"first", "btnSell"})(stage);
    // The answer comes a second late, when the dialog has already been cancelled. The sale still
    // counts: the bag must empty and the toast must appear on the screen behind.
    stage.fail(Req::LeaderSellLWeapons, Fault::late(1));
    stage.tap("btnSure").wait(0.1).tap("btnCancel").wait(2);
    EXPECT_EQ(stage.text("bagCount"), "0");
    EXPECT_TRUE(stage.toasted("You received: Gold x 16000"));
}

TEST(LeaderStars, TheWayToMoreStonesClosesTheLeadersScreen) {
    CityStage stage{gloved()};
    toStars(stage);
    stage.tap("stone").settle();
    // The grid opened last is the list of places that give stones. Its fourth cell is scrolled to
    // before it is asked for and tapped.
    stage.all<GridView>().back()->scrollToItem(3);
    stage.settle().tap(*stage.all<GridView>().back()->cellAt(3)).settle();
    EXPECT_FALSE(stage.isOpen<MainHeroLayer>());
    EXPECT_TRUE(stage.shows("btnRefresh")) << "the shop";
}

TEST(LeaderStars, KeepTryingUntilOneHoldsOrTheStonesRunOut) {
    constexpr int64_t stones = 18;  // for the ninth star
    for (const int64_t tries : {2, 40}) {
        // The extra stone is too little for another try, so the run must stop with it left over.
        // For 2 tries there are 37 stones, and two failures leave 1.
        TestStage stage{gloved().with(wornWith(8)).stuff("105_item", tries * stones + 1)};
        toStars(stage);
        // Allows 0.7 seconds for each try the stones can pay for.
        stage.tap("btnAll").wait(double(tries) * 0.7).settle();
        const int64_t made = int64_t(attemptsSent(stage));
        EXPECT_EQ(stage.savedCount("105_item"), (tries - made) * stones + 1);
        const bool held = saved(stage).pieces.at("worn").star == 9;
        EXPECT_EQ(stage.shows("maxView"), held);
        EXPECT_EQ(stage.toasted(getLanText("upStarTips3")), !held);
        // Ending without the star is accepted only when both of two tries were used up; with
        // stones for 40 the star must be reached.
        EXPECT_TRUE(held || (tries == 2 && made == 2));
    }
}

TEST(LeaderStars, ATouchOrARefusalEndsTheTrying) {
    for (const bool touches : {true, false}) {
        TestStage stage{gloved().with(wornWith(8))};
        toStars(stage);
        // An answer of code 0 with empty data is a try that failed to hold, after which the run
        // would go on. A refusal ends it without any touch.
        stage.fail(Req::LeaderUpWeaponStar,
                   touches ? Fault::answer(R"({"return_code": 0, "data": {}})") : Fault::refuse(5));
        stage.tap("btnAll").wait(0.15);
        // This point lies beside the dialog, where a tap normally closes it. During a run it only
        // stops the trying, so the dialog must still be open afterwards.
        if (touches) stage.tap(Point{40, 375});
        stage.wait(forgingTime).settle();
        EXPECT_EQ(attemptsSent(stage), 1u);
        EXPECT_EQ(stage.toasted(getLanText("upStarTips2")), touches);
        EXPECT_TRUE(stage.isOpen<MainHeroEqAUpStarNode>());
    }
}

TEST(LeaderStars, ADoubleTapEndsTheTryingForGoodAndClosesNothing) {
    for (const bool isBesideTheDialog : {false, true}) {
        TestStage stage{gloved().with(wornWith(8))};
        toStars(stage);
        // Nine failing answers, more than the run can use, so that only the taps can end it.
        stage.fail(Req::LeaderUpWeaponStar, Fault::answer(R"({"return_code": 0, "data": {}})"), 9);
        const Point place = isBesideTheDialog ? Point{40, 375} : Stage::middleOf(stage.get("btnAll"));
        // By 0.7 seconds the second try is out, and the first tap stops the run there. The second
        // tap must neither start a new run on btnAll nor close the dialog from beside it.
        stage.tap("btnAll").wait(0.7).tap(place).wait(0.2).tap(place).wait(forgingTime).settle();
        EXPECT_EQ(attemptsSent(stage), 2u);
        EXPECT_TRUE(stage.isOpen<MainHeroEqAUpStarNode>());
    }
}

TEST(LeaderStars, AGainOnAnotherPieceIsPassedOnHoweverTheDialogCloses) {
    TestStage stage{gloved().with(wornWith(5)).with(piece("cap", "315")).with([](Account& player) {
        player.state<Leader>().deck[1] = "cap";
    })};
    Changed heard = Changed::no;
    // Starts from "no", so a "yes" can only come from the callback of the card.
    stage.open<MainHeroEqAttributeTontrol>("worn").onClose = [&](Changed changed) { heard = changed; };
    // The card is for the gloves, but btnRight turns the dialog to the cap and the star goes
    // there. The tap on "rate" is inside the dialog and must leave it open.
    stage.tap("btnUpStar").settle().tap("btnRight").tap("rate").tap("btnOne").wait(forgingTime).settle();
    EXPECT_TRUE(stage.toasted(getLanText("upStarTips1", 1)));
    EXPECT_EQ(saved(stage).pieces.at("cap").star, 1);
    stage.tap(Point{40, 375});
    EXPECT_EQ(heard, Changed::yes);
}

TEST(LeaderWash, SendsTheSlotAndNotTheRow) {
    // Rows list the filled slots first and the empty ones after them. Here slots 1 and 3 are
    // filled, so row 2 stands for slot 3 and row 3 for the empty slot 2.
    for (const auto& [row, slot] : {std::pair{"worn/row2", 3}, {"worn/row3", 2}}) {
        TestStage stage{gloved()};
        stage.merge(R"({"leader": {"l_weapon_deck": ["worn", "", "", "", "", ""], "l_weapons": {
            "worn": {"lwid": "335_equipment", "second_attr": [{"attr_stage": 1, "hp_add": 5}, {}, {"attr_stage": 2, "hp_add": 9}]},
            "loose": {"lwid": "435_equipment", "second_attr": [{"attr_stage": 1, "hp_add": 7}]}}}})");
        stage.open<MainHeroEqAttributeWashNode>("worn", "loose");
        stage.tap(row).tap("btnDoWash").settle();
        EXPECT_EQ(stage.lastSent(Req::LeaderChooseSecondAttr)["pos"], slot);
    }
}

TEST(LeaderWash, AsksForARowAndBeforeStarsAreLost) {
    TestStage stage{
        gloved().with(piece("worn", "335", 0, Attributes{6, threeAttributes[0]})).with(piece("loose", "435", 6))};
    tapping({"first", "btnWash", "btnDoWash"})(stage);
    EXPECT_TRUE(stage.toasted(getLanText("Text_MainHeroEqAttributeWash2")));
    stage.tap("worn/row6").tap("btnDoWash").settle();
    EXPECT_TRUE(stage.isOpen<TipNode>());
    // Nothing may be sent until the question is answered; the second answer lets the wash go on.
    EXPECT_FALSE(stage.lastSent(Req::LeaderChooseSecondAttr).exists());
    stage.all<TipNode>().front()->deleteMe(TipNode::Answer::two);
    stage.settle();
    EXPECT_EQ(stage.lastSent(Req::LeaderChooseSecondAttr)["pos"], 6);
}

TEST(LeaderWash, ClosesWhenTheMaterialHadNothingToGive) {
    // The material has no attributes, so there is no result to show. It is used up all the same,
    // and the dialog closes by itself.
    TestStage stage{gloved().with(piece("loose", "435", 0, {}))};
    tapping({"first", "btnWash", "btnDoWash"})(stage);
    EXPECT_FALSE(stage.isOpen<MainHeroEqAttributeWashNode>());
    EXPECT_EQ(stage.text("bagCount"), "0");
}

TEST(LeaderWash, CannotBeLeftBeforeTheOldAttributeIsOfferedBack) {
    TestStage stage{gloved()};
    tapping({"first", "btnWash", "worn/row1"})(stage);
    // The place of the cross is noted before the wash starts, so that the tap lands there whatever
    // the dialog shows by then.
    const Point cross = Stage::middleOf(stage.get("closeBtnNode"));
    stage.fail(Req::LeaderChooseSecondAttr, Fault::late(2));
    // While the answer is two seconds late, both the cross and a tap beside the dialog must do
    // nothing; otherwise the player would lose the offer to recover.
    stage.tap("btnDoWash").wait(0.2).tap(cross).wait(0.2).tap({20, 375}).wait(2 + rollTime);
    EXPECT_TRUE(stage.shows("btnRecover"));
}

TEST(LeaderWash, IsPaidAndRecoveredOnceOnABadLine) {
    // The row is chosen, washed and recovered in separate steps. The sums allow one payment of
    // 10'000 gold and one of 50 coins, so a request that is sent again must not be charged again.
    walkOnABadLine({.player = gloved(),
                    .steps = {{tapping({"first", "btnWash", "worn/row1"})}, {tap("btnDoWash")}, {[](TestStage& stage) {
                                  stage.wait(rollTime).tap("btnRecover");
                              }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_EQ(stage.savedCount("gold"), 5'000'000 - 10'000);
                        EXPECT_EQ(stage.savedCount("coin"), 50'000 - 50);
                        EXPECT_EQ(savedAttributes(stage, "worn"), toJson(threeAttributes));
                    }});
}

TEST(LeaderScreen, StaysOnTheEquipmentWhileOtherTabsAreClosed) {
    TestStage stage{account().room("2_1").lv(34)};
    // Asks for the decoration tab, which is still closed to this player, and must land on the
    // equipment.
    stage.open<MainHeroLayer>(MainHeroLayer::TagBtnDecoration);
    EXPECT_TRUE(stage.shows("equipTab"));
    stage.tap("btnSky").wait(5);
    // The toast names the level that opens the tab, one above the player's 34.
    EXPECT_TRUE(stage.toasted(getLanText("ComFuncHeroLvOpen", 35)));
    // The fashion tab is open to him but its data is refused, so the screen must stay where it was
    // and not show an empty tab.
    stage.fail(Req::MainRefreshGoods, Fault::refuse(5));
    stage.tap("btnFashion").settle();
    EXPECT_TRUE(stage.shows("equipTab"));
}

TEST(LeaderGuides, TheTutorialHasTheFirstPiecePutOn) {
    CityStage stage{account().room("1_3").inTutorial(4)};
    Pupil pupil(stage);
    // Follows the guide until the server has moved past step 4, with 30 as the limit so that a
    // stuck guide ends the test.
    pupil.followUntil([] { return NewbieDialog::getServerStep() > 4; }, 30);
    stage.settle();
    EXPECT_NE(saved(stage).deck[0], "");
    stage.tap("backBtnNode");
    EXPECT_FALSE(stage.isOpen<MainHeroLayer>());
}

TEST(LeaderGuides, StarsAreTaughtOnceWhenGlovesAreWorn) {
    // Nothing is worn at first, so both pairs of gloves lie in the bag. The guide must wait until
    // one is put on, as it leads to the stars of a worn piece.
    CityStage stage{gloved().with([](Account& player) { player.state<Leader>().deck[0] = ""; })};
    stage.open<MainHeroLayer>();
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
    stage.tap("slot3/btnPutOn").settle().wait(1).tap("slot3/icon").wait(1);
    EXPECT_EQ(NewbieDialog::getMyOpenStep(), 2);
    stage.tap("btnUpStar").settle();
    EXPECT_TRUE(stage.isOpen<MainHeroEqAUpStarNode>());
    stage.tap("closeBtnNode").tap("backBtnNode").settle();
    // After the star dialog has been visited once, a fresh opening of the screen must start no
    // guide, though gloves are still worn.
    stage.open<MainHeroLayer>();
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
}
