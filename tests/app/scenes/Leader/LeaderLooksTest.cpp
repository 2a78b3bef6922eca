/*
 * Plays through the leader's decoration, fashion and form tabs by tapping named nodes, and checks
 * both what the screen shows and what the account has saved. Two kinds of small builders carry it:
 * some return taps to play on a stage, others return a change to make in an account before the
 * stage starts. The tables of screens and actions combine the two, and the single tests build
 * their own stages for late replies, expiry, guides and levels bought in bulk. The last test takes
 * a choice from these tabs through the city into a fight.
 */
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Figures/PetFigure.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/Sender.h"
#include "app/PromisedAction.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Campaign/MapStage.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/UI/Leader/Looks/MainHeroFashionAttributeTontrol.h"
#include "app/scenes/UI/Leader/MainHeroLayer.h"
#include "engine/base/Settings.h"
#include "server/families/leader/Leader.h"

namespace {

using Play = PromisedAction::Play;
using Taps = std::vector<const char*>;

constexpr char back[] = "backBtnNode";
// Both are in seconds: a week is 7 * 86,400. Expiry times are written as start plus the seconds
// left.
constexpr int64_t start = 1'767'240'000, week = 604'800;

// The names are copied into the play, which runs long after this call has returned. Settling after
// each tap lets a popup open before the next name is looked for in it.
Play taps(Taps names) {
    return [names](TestStage& stage) {
        for (const char* name : names) stage.tap(name).settle();
    };
}

// The setting is kept under the player's uid, so it can be written only inside the play, when a
// stage with a logged-in user exists. It is set before the layer opens.
Play onTab(MainHeroLayer::Tag tab, Taps names) {
    return [=](TestStage& stage) {
        the<Settings>().set("40_upstar" + the<UserData>().getUserInfo().uid_, true);
        stage.open<MainHeroLayer>(tab);
        taps(names)(stage);
    };
}
Play decorations(Taps names = {}) {
    return onTab(MainHeroLayer::TagBtnDecoration, names);
}
Play fashions(Taps names = {}) {
    return onTab(MainHeroLayer::TagBtnFashion, names);
}
Play forms(Taps names = {}) {
    return onTab(MainHeroLayer::TagBtnShaper, names);
}

enum class Waits { no, forBreak };

// Gives the same level to each decoration. Waiting for a break-through is a flag of its own and
// does not follow from the level, so level 20 can be made with or without it.
TestAccount::Change decorated(int level, Waits waits = Waits::no) {
    return [=](Account& player, const Content&) {
        for (Leader::Decoration& decoration : player.state<Leader>().decorations)
            decoration = {.lv = level, .need_break = waits == Waits::forBreak};
    };
}

TestAccount::Change atLevel(int level) {
    return [=](Account& player, const Content&) { player.property.lv = level; };
}

// The inner assignment puts the form on and hands its id to the insert, so a worn form is owned as
// well. Used twice, the later one is worn and both are owned: "4_leader" and then "3_leader"
// leaves the leader in the third form with the fourth to choose.
TestAccount::Change inForm(std::string form) {
    return [=](Account& player, const Content&) { player.property.owned_shaper.insert(player.property.shaper = form); };
}

// The member pointer says which place the fashion takes, clothing or city. A copy is added to the
// bag too, so an account that was also given one by stuff() holds two.
TestAccount::Change wearing(std::string Property::*kind, std::string id, int64_t secondsLeft) {
    return [=](Account& player, const Content&) {
        player.amountOf(id) += 1;
        player.property.*kind = id;
        player.property.fashion_record[id] = start + secondsLeft;
    };
}

// Reads the saved account and not the screen, so a level that was only drawn does not count. The
// levels come in the order of the slots.
std::vector<int> levels(TestStage& stage) {
    std::vector<int> all;
    Account saved = stage.savedAccount();
    for (const Leader::Decoration& decoration : saved.state<Leader>().decorations) all.push_back(decoration.lv);
    return all;
}

// Hidden figures may remain in the scene, so a matching id counts only while the figure is shown.
bool showsFigure(TestStage& stage, std::string_view id) {
    return std::ranges::any_of(stage.all<ComHeroArmature>(),
                               [&](auto* one) { return one->shown() && one->getId() == id; });
}

// The clothing has 25 hours left, a little over a day, and the city's fashion 3650 days, so the
// screens show a short and a very long remaining time.
TestAccount dressedUp() {
    return account()
        .full()
        .with(wearing(&Property::leader_fashion, "5_fashion", 90'000))
        .with(wearing(&Property::city_fashion, "17_fashion", 315'360'000));
}

}  // namespace

// The break-through screen sets a player of level 19 against decorations of level 20, the same
// shortfall that the BreakThrough action lists as too early. Level 100 is the top that the
// Strengthen action refuses to pass.
SCREENS(Decoration) {
    return {{.name = "Decorations", .reach = decorations(), .wayOut = back, .player = account().full()},
            {.name = "Decorations-break",
             .reach = decorations({"decoration6/icon"}),
             .wayOut = back,
             .player = account().lv(19).with(decorated(20, Waits::forBreak))},
            {.name = "Decorations-top",
             .reach = decorations(),
             .wayOut = back,
             .player = account().lv(100).with(decorated(100))}};
}

SCREENS(Fashion) {
    return {{.name = "Fashions", .reach = fashions(), .wayOut = back, .player = dressedUp()},
            {.name = "Fashions-none", .reach = fashions(), .wayOut = back},
            {.name = "Fashions-cards", .reach = fashions({"3_fashion"}), .wayOut = back, .player = dressedUp()}};
}

SCREENS(Form) {
    return {{.name = "Forms", .reach = forms(), .wayOut = back, .player = account().full()},
            {.name = "Forms-skill",
             .reach = forms({"shaperNode3/skill"}),
             .wayOut = back,
             .player = account().lv(35).with(inForm("4_leader"))}};
}

ACTIONS(Decoration) {
    // The price is read from the screen, so the test holds the game to what it showed the player
    // and needs no price table of its own.
    const auto paysShownGold = [](TestStage& stage) {
        return Amounts{{"gold", -shownNumber(stage, "strengthening/gold")}};
    };
    // After a break-through the strengthen button has to be back, which shows that the decoration
    // no longer waits.
    const auto brokeThrough = [](TestStage& stage) {
        EXPECT_TRUE(stage.toasted(getLanText("MHDNodeTip1", "Bronze Ring")) && stage.shows("btnStrengthen"));
    };
    // Both break-through actions start from this account and add their own amount of the item to a
    // copy, so neither alters the other's start.
    const TestAccount waiting = account().lv(20).coin(100).with(decorated(20, Waits::forBreak));
    return {
        {.name = "Strengthen",
         .player = account().lv(20).gold(5000).with(decorated(3)),
         .reach = decorations({"decoration2/icon"}),
         .promise = paysShownGold,
         .act = taps({"btnStrengthen"}),
         .request = Req::LeaderDecorationUp,
         .outcome =
             [](TestStage& stage) {
                 // Only the second decoration was chosen, so it alone goes from 3 to 4.
                 EXPECT_EQ(levels(stage), (std::vector{3, 4, 3, 3, 3, 3}));
                 EXPECT_TRUE(stage.toasted(getLanText("MHDNodeTip3", "Copper Necklace", 4)));
                 EXPECT_EQ(stage.savedAccount().deeds.today["decoration_up"], 1);
             },
         .hindrances = {{"at the top", decorated(100)}, {"waits for a break-through", decorated(10, Waits::forBreak)}}},
        {.name = "BreakThrough",
         .player = TestAccount(waiting).stuff("106_item", 31),
         .reach = decorations(),
         .promise =
             [](TestStage&) {
                 // The player holds 31 and pays 30, so one must be left: taking the whole stock
                 // would fail.
                 return Amounts{{"106_item", -30}};
             },
         .act = taps({"btnBreak"}),
         .request = Req::LeaderDecorationUp,
         .outcome = brokeThrough,
         .hindrances = {{"too early", atLevel(19), "HeroLvShort"}},
         .madeUpFor = {"106_item"}},
        {.name = "BreakThroughWithDiamonds",
         .player = TestAccount(waiting).stuff("106_item", 25),
         .reach = decorations({"btnBreak"}),
         .promise =
             [](TestStage& stage) {
                 // With 25 of the 30 items, 5 are missing and the popup asks 15 diamonds for them,
                 // 3 apiece. The popup is already open here because reach ends with the break
                 // button.
                 EXPECT_EQ(shownNumber(stage, "TipNode"), 15);
                 return Amounts{{"106_item", -25}, {"coin", -15}};
             },
         .act = taps({"rightBtnNode"}),
         .request = Req::LeaderDecorationUp,
         .outcome = brokeThrough,
         .again = taps({"btnBreak", "rightBtnNode"}),
         .madeUpFor = {"106_item"}}};
}

// The three steps add up to 1302, so 9000 gold takes one decoration to 10, where the break-through
// stops it. With 1301 the third step is one short: 1301 - 357 - 432 leaves 512. Raising all takes
// one level each in slot order, so 1100 pays for three at 357 and leaves 29.
TEST(Decorations, ManyLevelsAtOnceStopAtTheGoldOrTheBreakThrough) {
    struct Case {
        const char* button;
        int64_t gold, left;
        std::vector<int> reached;
    };
    // From level 7 the three levels cost 357, 432 and 513.
    const Case cases[]{{"btnOneKey", 9000, 9000 - 1302, {10, 7, 7, 7, 7, 7}},
                       {"btnOneKey", 1301, 512, {9, 7, 7, 7, 7, 7}},
                       {"btnAllUp", 1100, 29, {8, 8, 8, 7, 7, 7}},
                       {"btnAllUp", 9000, 9000 - 6 * 357, {8, 8, 8, 8, 8, 8}}};
    for (const auto& [button, gold, left, reached] : cases) {
        TestStage stage{account().lv(20).vip(3).gold(gold).with(decorated(7))};
        decorations({button})(stage);
        EXPECT_EQ(levels(stage), reached) << button << gold;
        EXPECT_EQ(stage.savedCount("gold"), left);
        // Of these cases only the first gets to level 10, so only there may the break button
        // replace the usual ones.
        EXPECT_EQ(stage.shows("btnBreak"), reached[0] == 10);
        if (button != std::string("btnAllUp")) continue;
        // With the first decoration at 8 the next step costs 432. The button stays for the 6858
        // gold left of 9000 and goes for the 29 left of 1100.
        EXPECT_EQ(stage.shows("btnAllUp"), left > 432);
        // The fourth slot marks the border between the two cases: it rises only when the gold
        // suffices for all six, and only then may it hold a rising effect.
        EXPECT_EQ(stage.get("decoration4/risen").children().size(), size_t(reached[3] > 7));
    }
}

TEST(Decorations, RaisingAllNeedsVipAndNeverLeadsToAnUnaskedBreakThrough) {
    {
        // One VIP level below the account used further down. The button is hidden here, so the
        // request is sent directly to show that the server refuses it as well.
        TestStage stage{account().lv(20).vip(2).gold(9000)};
        decorations()(stage);
        Sender cheat;
        cheat.send(Req::LeaderAllDecorationUp, {}, anyPrice);
        EXPECT_FALSE(stage.settle().shows("btnAllUp"));
        EXPECT_TRUE(cheat.succeeded.empty());
    }
    TestStage stage{account().lv(20).vip(3).gold(9000).coin(100).with(decorated(9))};
    decorations()(stage);
    // The reply is held back so that the second tap falls while the first request is still under
    // way. The decorations go from 9 to 10 and then wait for a break-through, which diamonds could
    // pay for; the untouched 100 show that the second tap bought none.
    stage.fail(Req::LeaderAllDecorationUp, Fault::late(1));
    stage.tap("btnAllUp").tap("btnOneKey").wait(1.5).settle();
    EXPECT_TRUE(stage.shows("btnBreak"));
    EXPECT_EQ(stage.savedCount("coin"), 100);
}

TEST(Decorations, TheGemsOpenWithTheLevelOfTheFirstHole) {
    // One level on each side of the limit: at 39 there is a toast and the tab stays the only
    // layer, at 40 a second layer opens and nothing is said.
    for (const int level : {39, 40}) {
        TestStage stage{account().lv(level)};
        decorations({"btnGem"})(stage);
        EXPECT_EQ(stage.toasted(getLanText("ComFuncHeroLvOpen", 40)), level < 40);
        EXPECT_EQ(stage.all<CLayerBase>().size(), level < 40 ? 1u : 2u);
    }
}

TEST(Decorations, TheirGuideEndsWithTheFirstLevel) {
    CityStage stage{account().lv(15).gold(1000)};
    // The guide's step has to be set before the layer opens. The pupil then follows the guide
    // until the first decoration is saved at level 2, and the guide must be over by that moment.
    NewbieDialog::setOpenStep("2_9");
    NewbieDialog::setMyOpenStep(2);
    open<MainHeroLayer>(stage.city());
    Pupil(stage).followUntil([&] { return levels(stage)[0] == 2; }, 20);
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
}

ACTIONS(Fashion) {
    // Clothing with a week left serves as the start of several actions and also as the hindrance
    // to wearing a second copy.
    const auto clothing = wearing(&Property::leader_fashion, "5_fashion", week);
    return {{.name = "WearClothing",
             .player = account().lv(35).stuff("5_fashion", 1),
             .reach = fashions({"5_fashion"}),
             .act = taps({"btnWear", "rightBtnNode"}),
             .request = Req::BuyUseItems,
             .outcome =
                 [](TestStage& stage) {
                     // The new clothing must be on the figure, and its card must be gone from the
                     // list, since the single copy is now worn.
                     EXPECT_TRUE(showsFigure(stage, "a12") && stage.shows("showNode") && !stage.shows("5_fashion"));
                     // A new fashion runs for 720 hours, 30 days. A moment has passed by now, so
                     // it reads 719:59, and the seconds are left open.
                     EXPECT_TRUE(stage.text("cTimeText2").starts_with("719:59:")) << stage.text("cTimeText2");
                     EXPECT_FALSE(stage.isOpen<CardPopup>());
                 },
             .hindrances = {{"in a form", inForm("3_leader"), "canNotEqFashion"},
                            {"too early", atLevel(9), "Text_GodWeaponPlaceFloor2"},
                            {"a second copy", clothing, "MHDFTip1"},
                            {"the other leader's",
                             [](Account& player, const Content&) { player.property.leader = "2_leader"; }},
                            {"not owned", [](Account& player, const Content&) { player.amountOf("5_fashion") = 0; }}}},
            {.name = "DressTheCityInAForm",
             .player = account().lv(35).stuff("1_fashion", 1).with(clothing).with(inForm("3_leader")),
             .reach = fashions({"1_fashion"}),
             .act = taps({"btnWear", "rightBtnNode"}),
             .request = Req::BuyUseItems,
             .outcome =
                 [](TestStage& stage) {
                     // The leader wears clothing but is in a form, and the form's figure is the
                     // one shown. Dressing the city is allowed in a form, while clothing is
                     // refused there.
                     EXPECT_TRUE(showsFigure(stage, "a05"));
                     EXPECT_EQ(stage.text("cTimeText1"), getLanText("MHDFTip5"));
                     EXPECT_EQ(the<MusicDirector::Playing>().curMusicName, "sound/main_candy.mp3");
                 }},
            {.name = "TakeOff",
             .player = account().lv(35).with(clothing),
             .reach = fashions({"fCloth/icon"}),
             .act = taps({"btnTakeOff"}),
             .request = Req::BuyRemoveFashion,
             .outcome = [](TestStage& stage) { EXPECT_TRUE(showsFigure(stage, "a01") && stage.shows("5_fashion")); }},
            {.name = "CarryItsOwnWeapon",
             .player = account().lv(35).with(clothing),
             .reach = fashions(),
             .act = taps({"weaponSwitch"}),
             .request = Req::BuyUseFashionLgw,
             .outcome = [](TestStage& stage) {
                 // The tap turns the weapon switch off, and the saved flag and the screen have to
                 // agree on that.
                 EXPECT_FALSE(stage.savedAccount().property.use_fashion_lgw || stage.shows("rightRight"));
             }}};
}

TEST(Fashions, OneThatRunsOutClosesThePopupAndCostsOneCopy) {
    // Two copies are in the bag, one from stuff() and one from wearing(). The worn one has five
    // seconds left, and its popup is open when the seven seconds of waiting pass the end.
    TestStage stage{account().lv(35).stuff("5_fashion", 1).with(wearing(&Property::leader_fashion, "5_fashion", 5))};
    fashions({"fCloth/icon"})(stage);
    EXPECT_TRUE(showsFigure(stage, "a12") && stage.isOpen<CardPopup>());
    stage.wait(7).settle();
    EXPECT_FALSE(stage.isOpen<CardPopup>() || stage.shows("fCloth"));
    EXPECT_TRUE(showsFigure(stage, "a01"));

    taps({"5_fashion", "btnWear", "rightBtnNode"})(stage);
    // One of the two copies is gone with the first wearing, and the other is the one now worn,
    // with a full 30 days again.
    EXPECT_EQ(stage.savedCount("5_fashion"), 1);
    EXPECT_TRUE(stage.text("cTimeText2").starts_with("719:59:"));
}

TEST(Fashions, OneThatTheServerGoesOnReportingIsAskedAboutOnce) {
    TestStage stage{account().lv(35)};
    fashions()(stage);
    // Drops what opening the tab has sent, so the count at the end covers only the ticks.
    stage.takeSent();
    for (int tick = 0; tick < 6; ++tick) {
        // Each round puts the expired record back, as a server would that keeps reporting it. Over
        // six rounds, 3.6 seconds in all, the client may ask about it just once.
        the<UserData>().getUserInfo().fashion_record_["15_fashion"] = start - 1;
        stage.wait(0.6);
    }
    EXPECT_EQ(stage.takeSent().size(), 1u);
}

ACTIONS(Form) {
    // Builds the outcome for a change of form. The health shown right after the change is
    // remembered, then the player logs in again: the figure worked out on the spot must equal the
    // one worked out from the saved account.
    const auto shiftsTo = [](std::string form, std::string slot) {
        return [=](TestStage& stage) {
            EXPECT_EQ(stage.savedAccount().property.shaper, form);
            EXPECT_TRUE(stage.shows(slot + "/usetip"));
            const int64_t shown = shownNumber(stage, "hpText");
            stage.logInAgain();
            forms()(stage);
            EXPECT_EQ(shownNumber(stage, "hpText"), shown);
        };
    };
    return {{.name = "Buy",
             .player = account().lv(35).coin(2500),
             .reach = forms(),
             .promise =
                 [](TestStage& stage) {
                     return Amounts{{"coin", -shownNumber(stage, "shaperNode3/price")}};
                 },
             .act = taps({"shaperNode3/btnBuy", "rightBtnNode"}),
             .request = Req::LeaderBuyShaper,
             .outcome =
                 [](TestStage& stage) {
                     // Buying does not put the form on: the third slot now offers to use it, while
                     // the first is still marked as the one in use.
                     EXPECT_TRUE(stage.shows("shaperNode3/btnUse") && stage.shows("shaperNode1/usetip"));
                     EXPECT_FALSE(stage.shows("shaperNode3/cover"));
                 },
             .hindrances = {{"too early", atLevel(34)}, {"owned", inForm("3_leader")}}},
            {.name = "TakeABoughtOne",
             .player = account().lv(35).with(inForm("4_leader")).with(inForm("3_leader")),
             .reach = forms(),
             .act = taps({"shaperNode4/btnUse"}),
             .request = Req::LeaderShapeshift,
             .outcome = shiftsTo("4_leader", "shaperNode4"),
             .hindrances = {{"not owned",
                             [](Account& player, const Content&) { player.property.owned_shaper.erase("4_leader"); }}}},
            {.name = "TakeTheOwnOne",
             .player = account().lv(35).with(inForm("4_leader")),
             .reach = forms(),
             .act = taps({"shaperNode1/btnUse"}),
             .request = Req::LeaderShapeshift,
             .outcome = shiftsTo("", "shaperNode1"),
             .hindrances = {{"the other leader's",
                             [](Account& player, const Content&) { player.property.leader = "2_leader"; }}}}};
}

TEST(LeaderLooks, WhatIsChosenShowsInTheCityAndCountsInBattle) {
    struct InBattle {
        std::string figure;
        double attack, blessing;
        bool hasPet;
    };
    // Makes the choices in the leader's screens, notes the figures in the city, then goes over the
    // map into a fight. Each call has its own stage, which ends with the call, so the result holds
    // copies and no references into the fight.
    const auto play = [](const TestAccount::Change& change, const Taps& choices) {
        CityStage stage{account().lv(35).gold(9000).stuff("3_fashion", 1).with(change).with([](Account& player) {
            player.property.owned_shaper.insert("4_leader");
            player.state<Campaign>().deck = {{"pos_3", "21_card"}, {"pos_4", "20_card"}, {"pos_6", "leader"}};
        })};
        stage.tap("playBtn").settle();
        taps(choices)(stage);
        stage.tap("backBtnNode").settle().wait(0.5);
        const std::vector<ComHeroArmature*> inCity = stage.all<ComHeroArmature>();
        std::set<std::string> cityFigures;
        for (const ComHeroArmature* figure : inCity) cityFigures.insert(figure->getId());

        openMap(stage);
        stage.wait(0.6).tap("room1_1").settle().tap("btnFight").settle().wait(0.3).tap("fightBtn");
        // The layer alone is not enough: the units are read only once the fight itself has begun.
        Pupil(stage).followUntil(
            [&] { return stage.isOpen<FightLayer>() && stage.all<FightLayer>()[0]->getIsFightState(); }, 60);
        const BaseSoldier& leader = *the<FightDirector>().getFightLeader();
        // The blessing is summed over the whole army, because a companion may favour some units
        // and not others.
        double blessing = 0;
        for (const auto& unit : the<FightDirector>().getArmyArr()) blessing += unit->getFightFactor().getIPetHurtAdd();
        // The city may show other figures beside the leader, so it is enough that the one he
        // fights as was among them.
        EXPECT_TRUE(cityFigures.contains(leader.initId)) << leader.initId;
        return InBattle{leader.initId, leader.getFightFactor().getRealAttack(), blessing, stage.isOpen<PetFigure>()};
    };
    const auto nothing = [](Account&, const Content&) {};
    const auto followed = [](Account& player, const Content&) {
        player.state<Leader>().companions["1_beauty"] = {.exp = 500, .status = 1, .unlocked = true};
    };

    const InBattle plain = play(nothing, {});
    EXPECT_EQ(std::tuple(plain.figure, plain.blessing, plain.hasPet), std::tuple("a01", 0, false));
    // The companion comes with the account, while the decoration levels are bought on the screen
    // from the 9000 gold. The first is to give the blessing and the pet, the second the attack.
    const InBattle adorned = play(followed, {"btnDecoration", "btnOneKey"});
    EXPECT_GT(adorned.attack, plain.attack);
    EXPECT_GT(adorned.blessing, 0);
    EXPECT_TRUE(adorned.hasPet);
    EXPECT_EQ(play(nothing, {"btnFashion", "3_fashion", "btnWear", "rightBtnNode"}).figure, "a11");
    const InBattle shifted = play(nothing, {"btnSky", "shaperNode4/btnUse"});
    EXPECT_EQ(shifted.figure, "a04");
    // The fourth form is owned in the plain run too, so the gain has to come from taking it and
    // not from owning it.
    EXPECT_GT(shifted.attack, plain.attack);
}
