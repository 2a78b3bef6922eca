/*
 * Plays the weapon, treasure and armour screens as a player would and checks the outcome in three
 * places: the labels on screen, the client's own data and the saved account. smith() builds the
 * account, and a Play such as weaponStren walks from the hero screen to one popup. A test then
 * reads the price and the promised values, taps, lets finish() wait out the reply and looks at
 * what was saved. A fault is set on the stage before the tap whose request it should hit. Since a
 * purchase changes the account, the loops over purchases() make a new stage each time round.
 */
#include <gtest/gtest.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Common/PowerBanners.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Gear/Armor/ArmorInfoLayer.h"
#include "app/scenes/UI/HeroSys/Gear/GearChange.h"
#include "app/scenes/UI/HeroSys/Gear/SmithyCellNode.h"
#include "app/scenes/UI/HeroSys/Gear/Treasure/WeaponBabyInfoLayer.h"
#include "app/scenes/UI/HeroSys/Gear/Weapon/WeaponInfoLayer.h"
#include "server/Call.h"
#include "server/families/heroes/Army.h"

namespace {

using Play = std::function<void(TestStage&)>;
using Edit = std::function<void(Army&)>;

// Tests subtract a shown price from this, so it has to cover whatever they buy; those that need
// more or less gold override it after smith().
constexpr int64_t purse = 1'000'000;

// Lu Bu, of stage 5, in the spear, the book, the helm and the boots; and a raw hero with only what he came with.
TestAccount smith(const Edit& edit = {}) {
    TestAccount player = account().lv(50).gold(purse).given("1_card").given("2_card");
    player.stuff("11_item", 100).stuff("13_item", 100).stuff("18_item", 2);
    return player.with([edit](Account& saved) {
        Army& army = saved.state<Army>();
        Army::Hero& hero = army.heroes["1_card"];
        hero.lv = 30;
        hero.stage = 5;
        // The spear takes the place of the weapon he came with, so that one has to be let go
        // first, or two weapons would name 1_card as their wearer.
        army.weapons[hero.starterWeapon].used_by.clear();
        army.weapons["spear"] = {.kind = "21_weapon", .used_by = "1_card", .lv = 10, .refinelv = 2};
        // Of the spear's kind and still at default levels, so refining can use it up.
        army.weapons["spareSpear"] = {"21_weapon"};
        army.treasures["book"] = {.kind = "9_treasure", .used_by = "1_card", .refinelv = 2, .exp = 5000};
        army.treasures["spareBook"] = {"9_treasure"};
        // Leaves exactly the helm and the boots, which the merging test relies on when it counts
        // the pieces at the end.
        army.armor.clear();
        army.armor["helm"] = {.kind = "7_armor", .used_by = "1_card", .lv = 3};
        army.armor["boots"] = {.kind = "4_armor", .used_by = "1_card"};
        // Runs last, so a test's edit can overwrite or remove what was set above. Calling an empty
        // std::function would throw, hence the check.
        if (edit) edit(army);
    });
}

// Together with the worn helm these make five pieces of 7_armor, as many as one merge takes.
void fourHelms(Army& army) {
    for (const char* uaid : {"h1", "h2", "h3", "h4"}) army.armor[uaid] = {"7_armor"};
}

// The member pointer picks weapons, treasures or armor. This reads the saved account and not the
// client's data, and at() throws for a uid that is gone, so a piece that was used up can't pass
// for one with default values.
Army::Gear savedGear(TestStage& stage, Army::GearSet Army::*set, const std::string& uid) {
    return (stage.savedAccount().state<Army>().*set).at(uid);
}

// Taken from the client's CardData, so a check on it shows that the client followed the change,
// and not just the saved account.
int64_t powerOfLuBu() {
    return the<CardData>().getAllUserCardsByUcid("1_card")->attributes_.fightPower;
}

// Opens Lu Bu's screen and taps these, one after the other.
Play via(std::vector<std::string> taps) {
    // The taps are captured by value because the Play runs long after via() has returned. 2_card
    // is second in the list, so btnRight leads from Lu Bu to him.
    return [taps](TestStage& stage) {
        stage.open<HeroLayerNew>(0, std::vector<std::string>{"1_card", "2_card"});
        for (const std::string& name : taps) stage.tap(name).settle().wait(0.2);
    };
}

const Play weaponStren = via({"weapon/head", "btnStrengthen"}), weaponRefine = via({"weapon/head", "btnRefine"});
const Play treasureStren = via({"treasure/head", "btnStrengthen"}),
           treasureRefine = via({"treasure/head", "btnRefine"});
// btnAdd fills the slots by itself. With smith()'s stock that gives 18_item, 18_item and
// spareBook, and the fourth slot stays empty.
const Play treasureFed = via({"treasure/head", "btnStrengthen", "btnAdd"});
// armorNode1 holds smith()'s helm, so both armour walks need a piece worn there.
const Play armorStren = via({"btnArmor", "armorNode1/icon", "btnDetail", "btnStrengthen"});
const Play armorStage = via({"btnArmor", "armorNode1/icon", "btnDetail", "btnStage"});

// Gives the reply and what plays after it time to end, so that the labels read next show the final
// state.
void finish(Stage& stage) {
    stage.wait(1.3).settle();
}

// And says yes, where a dear spare would be used up.
TestStage& press(TestStage& stage, const std::string& button) {
    // The question comes up for some costs only, such as spareBook fed to the book, so the second
    // tap depends on a TipNode being open by now. Tests about the question itself use tap()
    // instead.
    stage.tap(button).wait(0.1);
    if (stage.isOpen<TipNode>()) stage.settle().tap("rightBtnNode");
    return stage;
}

// Returns with the finger still down, so the caller must release(). After the first 0.3 seconds
// the level rises once per 0.2, and the last 0.1 puts the end between two ticks. Two ticks take
// 0.3 + 0.4 + 0.1 = 0.8 seconds and bring a spear from Lv.10 to Lv.12.
void hold(TestStage& stage, int ticks) {
    stage.press(Stage::middleOf(stage.get("btnStrengthen"))).wait(0.3 + 0.2 * ticks + 0.1);
}

// The price beside a gold icon.
int64_t priceAt(TestStage& stage, const std::string& holder) {
    // stoll throws on a label that doesn't start with a number, so a missing price fails the test
    // instead of counting as 0.
    return std::stoll(stage.text(holder));
}

// One thing that can be bought, written as data so that the same tests can run over them all.
// reach has to end where both the button and costNode are on screen; request is the one to make
// fail or to look for.
struct Purchase {
    const char* name;
    Play reach;
    std::string button;
    Request request;
    std::vector<std::pair<std::string, std::string>> promises;  // the label that promises, the one that then shows it
};

// The treasure's level is reached by treasureFed and not by treasureStren, because it is paid with
// what lies in the slots as well as with gold.
const std::vector<Purchase>& purchases() {
    static const std::vector<Purchase> all{
        {"weapon level",
         weaponStren,
         "btnStrengthen",
         Req::WeaponUpLv,
         {{"lvNext", "lvNow"}, {"powerNext", "weaponPower"}}},
        {"weapon refine",
         weaponRefine,
         "btnRefine",
         Req::WeaponUpRefine,
         {{"lvNext", "lvNow"}, {"powerNext", "powerNow"}}},
        {"treasure level",
         treasureFed,
         "btnStrengthen",
         Req::TreasureLvUp,
         {{"lvNext", "lvNow"}, {"offer1Next", "offerNum1"}}},
        {"treasure refine",
         treasureRefine,
         "btnRefine",
         Req::TreasureRefineUp,
         {{"lvNext", "lvNow"}, {"offer1Next", "offer1Now"}}},
        {"armour level",
         armorStren,
         "btnStrengthen",
         Req::ArmorsUpLv,
         {{"lvNext", "lvNow"}, {"propNext1", "propNum1"}, {"propNext2", "propNum2"}}},
    };
    return all;
}

}  // namespace

SCREENS(HeroGear) {
    // These rows play on a full() account and not on smith()'s, so the openers below go by hero or
    // look a uid up in the client's data when they run, instead of naming a known piece.
    const auto row = [](std::string name, Play reach, std::string wayOut = "closeBtnNode") {
        return ScreenRow{.name = std::move(name), .reach = reach, .wayOut = wayOut, .player = account().full()};
    };
    const auto popup = [](auto open, std::vector<std::string> taps) -> Play {
        // Settles before each tap, where via() settles after it: the page that open() has just
        // brought must come to rest before its first button is tapped.
        return [=](TestStage& stage) {
            open(stage);
            for (const std::string& name : taps) stage.settle().tap(name);
        };
    };
    const auto weapon = [](TestStage& stage) { open<WeaponInfoLayer>(stage.scene(), GearShown{"1_card"}); };
    const auto treasure = [](TestStage& stage) { open<WeaponBabyInfoLayer>(stage.scene(), GearShown{"1_card"}); };
    const auto armor = [](TestStage& stage) {
        // Null when nothing is worn there, which an earlier walk on the same account can bring
        // about; NotThere then says why the screen can't be reached.
        const auto worn = the<CardData>().getAllUserCardsByUcid("1_card")->armorData(6);
        if (!worn) throw Stage::NotThere("The armour is taken off.");
        open<ArmorInfoLayer>(stage.scene(), GearShown{.uid = worn->uaid_});
    };
    const auto spearOfMany = [](TestStage& stage) {
        const auto spares = the<EquipData>().getRefineUwidById("9_weapon", "", 1);
        if (!spares) throw Stage::NotThere("The spare spears are used up.");
        open<WeaponInfoLayer>(stage.scene(), GearShown{.uid = spares->front(), .isSmithy = true});
    };
    // ArmorTab is part of the hero screen and not a popup over the scene, so it is reached by
    // via() and left by btnBack.
    return {row("WeaponInfo", weapon),
            row("WeaponOfMany", spearOfMany),
            row("WeaponStren", popup(weapon, {"btnStrengthen"})),
            row("WeaponRefine", popup(weapon, {"btnRefine"})),
            row("WeaponChange", popup(weapon, {"btnChange"})),
            row("TreasureInfo", treasure),
            row("TreasureStren", popup(treasure, {"btnStrengthen", "btnAdd"})),
            row("TreasureChoose", popup(treasure, {"btnStrengthen", "itemNode1/icon"})),
            row("TreasureRefine", popup(treasure, {"btnRefine"})),
            row("TreasureChange", popup(treasure, {"btnChange"})),
            row("ArmorInfo", armor),
            row("ArmorStren", popup(armor, {"btnStrengthen"})),
            row("ArmorStage", popup(armor, {"btnStage"})),
            row("ArmorTab", via({"btnArmor"}), "btnBack")};
}

TEST(HeroGear, BringsWhatItPromises) {
    for (const Purchase& purchase : purchases()) {
        SCOPED_TRACE(purchase.name);
        TestStage stage{smith()};
        purchase.reach(stage);
        const int64_t price = priceAt(stage, "costNode"), power = powerOfLuBu();
        std::map<std::string, std::string> promised;
        for (const auto& [next, now] : purchase.promises) {
            // Keyed by the label that will show the value later. The promise must differ from the
            // present text, or the check after the purchase would pass with nothing bought.
            promised[now] = stage.text(next);
            EXPECT_NE(stage.text(now), promised[now]);
        }

        // The first press is refused, so no gold may go and the price must stand. The fault hits
        // one request only: the second press goes through without further setup.
        stage.fail(purchase.request, Fault::refuse(5));
        finish(press(stage, purchase.button));
        EXPECT_EQ(stage.savedCount("gold"), purse);
        EXPECT_EQ(priceAt(stage, "costNode"), price);

        finish(press(stage, purchase.button));
        EXPECT_EQ(stage.savedCount("gold"), purse - price);
        for (const auto& [now, text] : promised) EXPECT_EQ(stage.text(now), text) << now;
        EXPECT_GT(powerOfLuBu(), power);
    }
}

TEST(HeroGear, SendsNothingThatCannotBePaid) {
    for (const Purchase& purchase : purchases()) {
        SCOPED_TRACE(purchase.name);
        TestStage stage{smith().gold(10)};
        purchase.reach(stage);
        // A plain tap and not press(), so the shortage has to be told before any question about a
        // spare could get in the way.
        finish(stage.tap(purchase.button));
        EXPECT_TRUE(stage.toasted(getLanText("T_noGold")));
        EXPECT_FALSE(stage.lastSent(purchase.request).exists());
    }
    // A spare that was itself improved isn't used up: the weapon at lv 2 and the treasure at
    // refinelv 1 leave nothing to refine with. Gold is short here too, yet the missing spare must
    // be told.
    for (const Play& reach : {weaponRefine, treasureRefine}) {
        TestStage stage{smith([](Army& army) {
                            army.weapons["spareSpear"].lv = 2;
                            army.treasures["spareBook"].refinelv = 1;
                        }).gold(10)};
        reach(stage);
        stage.tap("btnRefine").settle();
        EXPECT_TRUE(stage.toasted(getLanText("notEnough")));
    }
}

TEST(HeroGear, RefiningIsMarkedWhileItCanBePaid) {
    for (const char* head : {"weapon/head", "treasure/head"}) {
        TestStage stage{smith()};
        via({head})(stage);
        EXPECT_TRUE(stage.shows("btnRefine/redTip")) << head;
        // The first tap opens the popup and the second buys, which uses up the only spare. Back on
        // the page the button is still there but its mark is gone, as the next step can't be paid.
        stage.tap("btnRefine").settle().tap("btnRefine").settle().wait(5);
        stage.tap("closeBtnNode").settle().tap(head).settle();
        EXPECT_TRUE(stage.shows("btnRefine")) << head;
        EXPECT_FALSE(stage.shows("btnRefine/redTip")) << head;
    }
}

TEST(HeroGear, SellsNothingAtTheCap) {
    // The player is raised to level 100 too, so that the end of the scale stops the piece and not
    // the player's level, which would otherwise bound it.
    const std::pair<Play, Edit> cases[] = {{weaponStren, [](Army& army) { army.weapons["spear"].lv = 100; }},
                                           {treasureStren, [](Army& army) { army.treasures["book"].exp = 900'000; }}};
    for (const auto& [reach, atTheCap] : cases) {
        TestStage stage{smith(atTheCap).lv(100)};
        reach(stage);
        EXPECT_EQ(stage.text("lvNext"), "(max)");
        EXPECT_FALSE(stage.shows("costNode"));
        // At the cap the button sells nothing and closes the popup instead.
        stage.tap("btnStrengthen").settle();
        EXPECT_FALSE(stage.isOpen<GearPopup>());
    }
    // 20 is as far as this helm goes, the same level that btnOne brings it to in
    // AForgingIsForThePieceThatItBeganWith. The spear stands one refine below the last, and the
    // larger stock, the gold and two more spares are there to pay for that step.
    TestStage stage{smith([](Army& army) {
                        army.armor["helm"].lv = 20;
                        army.weapons["spear"].refinelv = 9;
                    })
                        .stuff("11_item", 550)
                        .gold(9 * purse)
                        .given("21_weapon", 2)};
    armorStren(stage);
    EXPECT_TRUE(stage.shows("maxNode"));
    EXPECT_FALSE(stage.shows("btnOne"));
    stage.tap("closeBtnNode").settle().tap("btnGrowth").settle().tap("weapon/head").settle();

    EXPECT_TRUE(stage.shows("btnRefine/redTip"));
    // Opens the popup, then goes from 9 to the last step. The next tap, now at the cap, closes the
    // popup, and the page opened afresh has lost the button itself and not just its mark.
    stage.tap("btnRefine").settle().tap("btnRefine").settle();
    EXPECT_EQ(stage.text("lvNext"), "(max)");
    stage.tap("btnRefine").settle().tap("weapon/head").settle();
    EXPECT_FALSE(stage.shows("btnRefine"));
}

TEST(HeroGear, PlansLevelsAndTheBoundWinsATie) {
    // Keyed by the level to be reached and then by column 3: level 2 costs 10, level 3 costs 20
    // and level 4 costs 30. A Plan holds the levels gained, their total price and whether the
    // bound ended it.
    const GearGrowth::LevelPrices prices{Json::parse(R"({"2": {"3": 10}, "3": {"3": 20}, "4": {"3": 30}})"), 3};
    using Plan = GearGrowth::LevelPrices::Plan;
    // 10 + 20 = 30 fits into 59, but level 4 would make it 60, so gold ends the plan after two
    // levels.
    EXPECT_EQ(prices.plan(1, 4, 59), (Plan{2, 30, false}));
    // The 30 gold run out just as the bound of 3 is reached; in such a tie the bound is given as
    // the reason.
    EXPECT_EQ(prices.plan(1, 3, 30), (Plan{2, 30, true}));
    // The table ends at level 4, before the bound of 9: 10 + 20 + 30 = 60, and the flag stays
    // false though gold is left.
    EXPECT_EQ(prices.plan(1, 9, 999), (Plan{3, 60, false}));
    // A start above the bound gives 0 levels for nothing, and not -2.
    EXPECT_EQ(prices.plan(4, 2, 0), (Plan{0, 0, true}));
}

TEST(HeroGear, AHeldPressCountsUpOnACopyAndBuysOnRelease) {
    // The player's level of 13 leaves the spear three levels above its 10, so oneNode shows the
    // price of all three.
    TestStage stage{smith().lv(13)};
    weaponStren(stage);
    const int64_t allThree = priceAt(stage, "oneNode");
    EXPECT_TRUE(stage.shows("btnOne/redTip"));

    stage.fail(Req::WeaponUpLv, Fault::refuse(5));
    // Two ticks show Lv.12 before the server has agreed to anything; the refusal that follows the
    // release puts the label back to Lv.10.
    hold(stage, 2);
    EXPECT_EQ(stage.text("lvNow"), "Lv.12");
    stage.release().wait(0.42).shot("GearForging");
    finish(stage);
    EXPECT_EQ(stage.text("lvNow"), "Lv.10");

    stage.wait(2);
    // Five ticks are more than the three levels left, so the count stops with a toast, and the
    // release buys those three for the price read at the start.
    hold(stage, 5);
    EXPECT_TRUE(stage.toasted(getLanText("weaponLvNotBigHero")));
    finish(stage.release());
    EXPECT_EQ(savedGear(stage, &Army::weapons, "spear").lv, 13);
    EXPECT_EQ(stage.savedCount("gold"), purse - allThree);
    EXPECT_FALSE(stage.shows("btnOne/redTip"));
}

// Every other tap skips the anvil, which mustn't keep the rest of them from the button.
TEST(HeroGear, QuickTapsStrengthenWithoutAPause) {
    // Of 60 taps about 30 can buy a level, and the check asks for 27, which leaves room for three
    // lost ones. Neither the gold nor the player's level of 50, 40 above the spear, is meant to
    // end it sooner.
    TestStage stage{smith().gold(9 * purse)};
    weaponStren(stage);
    for (int taps = 0; taps < 60; ++taps) stage.tap("btnStrengthen").wait(0.17);
    EXPECT_GE(savedGear(stage, &Army::weapons, "spear").lv, 10 + 27);
}

TEST(HeroGear, AForgingIsForThePieceThatItBeganWith) {
    TestStage stage{smith()};
    armorStren(stage);
    const int64_t price = priceAt(stage, "oneNode");
    // The reply takes 2 seconds and the page turns to the boots after 0.2, so it arrives while
    // another piece is shown.
    stage.fail(Req::ArmorsUpLv, Fault::late(2));
    stage.tap("btnOne").wait(0.2).tap("btnRight").wait(1.2);
    EXPECT_EQ(stage.text("weaponName"), "Leather Boots");
    // About 1.4 seconds in, the helm's forging is still under way, so this tap must buy nothing:
    // the boots stay at 1 and one price is paid. The toast, too, has to tell of the helm's 20.
    stage.tap("btnOne").wait(4).settle();
    EXPECT_EQ(savedGear(stage, &Army::armor, "helm").lv, 20);
    EXPECT_EQ(savedGear(stage, &Army::armor, "boots").lv, 1);
    EXPECT_EQ(stage.savedCount("gold"), purse - price);
    EXPECT_TRUE(stage.toasted(getLanText("ArmorStrenTip1", 20)));

    stage.tap("btnRight").tap("btnStage").settle();
    EXPECT_FALSE(stage.shows("btnRight"));
    stage.tap("closeBtnNode").settle();
    EXPECT_FALSE(stage.isOpen<GearPopup>());
}

TEST(HeroGear, FeedsATreasureWhatWasChosenWithItsGaps) {
    TestStage stage{smith([](Army& army) { army.treasures["humble"] = {"1_treasure"}; })};
    // Slots 1 to 3 now hold 18_item, 18_item and spareBook. The humble treasure was not added,
    // though the fourth slot is free.
    treasureFed(stage);
    EXPECT_EQ(stage.text("itemNode4/name"), getLanText("WBabyInfoTipStr2"));
    stage.tap("itemNode2/icon").settle();
    // Cells of the choice list are told from others by lying inside bg_04. It is a lambda because
    // the list must be read when it is open.
    const auto entries = [&] {
        std::vector<Node*> icons;
        for (UiNode* cell : stage.all<UiNode>())
            if (cell->shown() && stage.get("bg_04").holds(*cell)) icons.push_back(cell->seek("icon"));
        return icons;
    };
    ASSERT_EQ(entries().size(), 2u);  // taking it out, and the humble treasure
    // The first entry takes the second 18_item out again. Strengthening then asks first, as
    // spareBook would be used up, and leftBtnNode says no, so nothing may be sent.
    stage.tap(*entries()[0]).settle().tap("btnStrengthen").settle().shot("TreasureQuestion");
    EXPECT_NE(stage.text("myContent").find("Three Strategies"), std::string::npos);
    finish(stage.tap("leftBtnNode"));
    EXPECT_FALSE(stage.lastSent(Req::TreasureLvUp).exists());
    finish(press(stage, "btnStrengthen"));
    // The emptied slot is sent as null and the others keep their places, so one 18_item of two is
    // spent.
    EXPECT_EQ(stage.lastSent(Req::TreasureLvUp)["costs"].dump(), R"(["18_item",null,"spareBook"])");
    EXPECT_EQ(stage.savedCount("18_item"), 1);
    EXPECT_FALSE(stage.savedAccount().state<Army>().treasures.contains("spareBook"));
    EXPECT_EQ(stage.text("itemNode1/name"), getLanText("WBabyInfoTipStr2"));
}

// The arrows to the next hero lie over all popups.
TEST(HeroGear, AnotherHeroTakesTheQuestionAboutATreasureAway) {
    TestStage stage{smith()};
    treasureFed(stage);
    stage.tap("btnStrengthen").settle();
    // Asserted, because without an open question the last check would pass for no reason.
    ASSERT_TRUE(stage.isOpen<TipNode>());
    stage.tap("btnRight").settle().wait(0.6);
    EXPECT_FALSE(stage.isOpen<TipNode>());
}

TEST(HeroGear, ATreasuresSpareExperienceCountsAsSoonAsThePlayerRises) {
    // Adds experience point by point to a copy and keeps the last state that is still level 12. A
    // single point more then brings level 13, whatever the level table says.
    const auto almostLevel13 = [](Account& saved, const Content& content) {
        Account risen = saved;
        while (risen.property.lv == 12) {
            saved = risen;
            risen.give({{"leader_exp", 1}}, content);
        }
        saved.deed("meal");
    };
    // The book has far more experience than level 12 needs and is held there by the player's
    // level. almostLevel13 must come after lv(12), as its loop does nothing at any other level.
    TestStage stage{smith([](Army& army) { army.treasures["book"].exp = 10'000'000; }).lv(12).with(almostLevel13)};
    const auto level = [] { return the<WeaponBabyData>().getAllUserWeaponBabyByUWid("book")->lv_; };
    ASSERT_EQ(level(), 12);
    struct : RequestTarget {
    } hub;
    // The award for the meal brings the missing experience. level() reads the client's data, so
    // the treasure has to rise there along with the player.
    hub.send(Req::ActiveGetUsualAward, {{"award_type", "daily_task"}, {"award_id", "meal"}});
    stage.settle();
    EXPECT_EQ(level(), 13);
}

TEST(HeroGear, AutoAddStopsAtThePlayersLevel) {
    // The book starts from exp 0 and there are four 20_item to feed it. They would carry it past
    // the player's 12, so adding stops there and says so.
    TestStage stage{
        smith([](Army& army) { army.treasures["book"].exp = 0; }).lv(12).stuff("18_item", 0).stuff("20_item", 4)};
    treasureFed(stage);
    EXPECT_TRUE(stage.toasted(getLanText("WBabyInfoTip7")));
    EXPECT_EQ(priceAt(stage, "costNode"), 2500);
    EXPECT_EQ(stage.text("lvNext"), "Lv.12");
}

TEST(HeroGear, RefiningOpensWithThePlayersLevel) {
    // Each player is one level short: 24 for a weapon's 25, 41 for a treasure's 42.
    const std::tuple<Play, int, std::string> cases[] = {{weaponRefine, 24, "Opens at level 25."},
                                                        {treasureRefine, 41, "Refining treasures opens at level 42."}};
    for (const auto& [reach, level, toast] : cases) {
        TestStage stage{smith().lv(level)};
        reach(stage);
        EXPECT_TRUE(stage.toasted(toast));
        // One popup is the page opened from the head; the refused refine must not lie on top of
        // it.
        EXPECT_EQ(stage.all<GearPopup>().size(), 1u);
    }
}

TEST(HeroGear, ARefineWithoutSparesNamesAnEmptyObject) {
    // The fields are kind, used_by and lv, so refinelv is at its default. The next step from there
    // takes no spare weapon, and spareSpear, though at hand, isn't sent.
    TestStage stage{smith([](Army& army) { army.weapons["spear"] = {"21_weapon", "1_card", 50}; })};
    weaponRefine(stage);
    stage.tap("btnRefine").frames(5);
    EXPECT_NE(powerBanners(stage), "");
    EXPECT_EQ(stage.lastSent(Req::WeaponUpRefine)["cost_uwids"].dump(), "{}");
}

TEST(HeroGear, ABetterWeaponIsMarkedUntilItIsWorn) {
    walkOnABadLine({.player = smith([](Army& army) { army.weapons["lance"] = {.kind = "33_weapon", .lv = 20}; }),
                    .steps = {{.take = via({"weapon/head"})},
                              {.take =
                                   [](TestStage& stage) {
                                       EXPECT_TRUE(stage.shows("btnChange/redTip"));
                                       stage.tap("btnChange");
                                   }},
                              {.take = [](TestStage& stage) { stage.tap(*stage.all<SmithyCellNode>().at(0)); }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_EQ(savedGear(stage, &Army::weapons, "lance").used_by, "1_card");
                        // Changing is a swap: the old weapon must end without a wearer, or both
                        // would count as his.
                        EXPECT_EQ(savedGear(stage, &Army::weapons, "spear").used_by, "");
                        stage.wait(5).tap("closeBtnNode").settle();
                        EXPECT_EQ(stage.text("weaponName"), "Sky-Warding Lance");
                        EXPECT_FALSE(stage.shows("btnChange/redTip"));
                    }});
}

TEST(HeroGear, ThePageShowsTheNewWeaponWhenTheListWasClosedBeforeTheReply) {
    TestStage stage{smith([](Army& army) { army.weapons["lance"] = {.kind = "33_weapon", .lv = 20}; })};
    via({"weapon/head", "btnChange"})(stage);
    // The list is closed while the reply is still 0.8 seconds away, so when it comes only the page
    // beneath is left to show it.
    stage.fail(Req::WeaponUsedBy, Fault::late(0.8));
    stage.tap(*stage.all<SmithyCellNode>().at(0)).tap("closeBtnNode").wait(1).settle();
    EXPECT_EQ(stage.text("weaponName"), "Sky-Warding Lance");
}

TEST(HeroGear, WhoLosesATreasureToAnotherHeroLosesItsPower) {
    // At stage 5 this hero may wear a treasure; raw as he comes, the server refuses him one.
    TestStage stage{smith([](Army& army) { army.heroes["2_card"].stage = 5; })};
    const int64_t power = powerOfLuBu();
    stage.open<WeaponBabyChange>(GearShown{"2_card"});
    EXPECT_EQ(stage.all<SmithyCellNode>().at(0)->ui().get<Label>("eqBabyWhoName").text(), "Lu Bu");
    stage.tap(*stage.all<SmithyCellNode>().at(0)).settle();
    EXPECT_EQ(savedGear(stage, &Army::treasures, "book").used_by, "2_card");
    EXPECT_LT(powerOfLuBu(), power);
}

TEST(HeroGear, AHeroWithoutATreasureIsGivenOneOnHisPage) {
    // The one treasure left is worn by nobody, so the tap on the empty head leads straight to the
    // list, with no btnChange between.
    TestStage stage{smith([](Army& army) { army.treasures = {{"book", {.kind = "9_treasure"}}}; })};
    via({"treasure/head"})(stage);
    stage.tap(*stage.all<SmithyCellNode>().at(0)).settle().wait(4).tap("closeBtnNode").settle();
    EXPECT_EQ(savedGear(stage, &Army::treasures, "book").used_by, "1_card");
    EXPECT_EQ(stage.text("treasure/gearName"), "Three Strategies");
}

TEST(HeroGear, AHeroWithoutThePieceShowsNothingOfTheLast) {
    // smith() gives 2_card no treasure, so without his starter weapon he has neither piece, and
    // one account serves all four popups.
    const auto unarmed = [](Army& army) { army.weapons.erase(army.heroes["2_card"].starterWeapon); };
    for (const Play& reach : {weaponStren, weaponRefine, treasureFed, treasureRefine}) {
        TestStage stage{smith(unarmed)};
        reach(stage);
        stage.tap("btnRight").settle().wait(0.6);
        EXPECT_EQ(stage.text("weaponName"), "???");
        for (const char* control : {"btnStrengthen", "btnOne", "btnRefine", "btnAdd", "costNode"})
            EXPECT_FALSE(stage.shows(control)) << control;
    }
}

TEST(HeroGear, AnEmptySlotOffersTheBestArmourThatFits) {
    TestStage stage{smith([](Army& army) {
        army.heroes["1_card"].stage = 2;
        army.armor["raised"] = {.kind = "9_armor", .lv = 20};
        army.armor["fine"] = {"21_armor"};
        army.armor["cloak"] = {"11_armor"};
        army.armor["pouch"] = {"6_armor"};
    })};
    via({"btnArmor", "armorNode6/icon"})(stage);
    EXPECT_TRUE(stage.toasted(getLanText("HeroArmorTip2") + the<DICT>().officeConfig["5"]["general_title"].toText()));
    // Nothing in stock fits slot 2. The cloak and the pouch would fit 5 and 6, but those aren't
    // open to a hero of stage 2.
    for (const char* slot : {"armorNode2", "armorNode5", "armorNode6"})
        EXPECT_FALSE(stage.shows(slot + std::string("/btnEquip"))) << slot;
    EXPECT_TRUE(stage.shows("btnArmor/redTip"));
    // The fine piece is put on although the raised one has level 20, so level alone doesn't
    // decide. The mark then goes out, even with the cloak and the pouch still lying there.
    stage.tap("armorNode3/btnEquip").settle();
    EXPECT_EQ(savedGear(stage, &Army::armor, "fine").used_by, "1_card");
    EXPECT_FALSE(stage.shows("btnArmor/redTip"));
}

TEST(HeroGear, ArmourIsComparedBeforeItIsWorn) {
    TestStage stage{smith([](Army& army) {
        army.armor["cloak"] = {"29_armor"};
        army.armor["other"] = {.kind = "13_armor", .used_by = "2_card"};
    })};
    via({"btnArmor"})(stage);
    // Finds a piece by the name written on it and taps the icon beside it. A name that isn't shown
    // taps nothing, and the step after it fails.
    const auto choose = [&](std::string_view name) {
        for (Label* label : stage.all<Label>())
            if (label->shown() && label->text() == name) stage.tap(*label->parent()->seek("icon"));
        stage.wait(0.2);
    };
    choose("Golden Dragon Cloak");
    // A tap at the edge this soon after the choice must leave the box open, since btnWear is
    // tapped next.
    stage.tap(Point{5, 375}).wait(0.4).tap("btnWear").settle();
    EXPECT_TRUE(stage.toasted("Needs hero stage Purple+2"));
    stage.tap(Point{5, 375}).settle().wait(2);

    choose(the<DICT>().getBaseArmorByAid("13_armor")["name"].toText());
    stage.shot("ArmorChoice");
    EXPECT_EQ(stage.blemishes(), std::vector<std::string>{});
    EXPECT_FALSE(stage.shows("wornBox/btnWear"));
    // The piece is on 2_card; wearing it takes it from him and sets the helm of the same slot
    // free.
    stage.tap("tappedBox/btnWear").settle();
    EXPECT_EQ(savedGear(stage, &Army::armor, "other").used_by, "1_card");
    EXPECT_EQ(savedGear(stage, &Army::armor, "helm").used_by, "");
    EXPECT_FALSE(stage.shows("tappedBox"));
}

TEST(HeroGear, TheSuitShowsOnlyWhenAllSixMatch) {
    // The helm is 7_armor, so 8, 9, 11 and 12 with boots of 10_armor complete the suit, while
    // boots of 4_armor leave it at five.
    for (const char* boots : {"10_armor", "4_armor"}) {
        TestStage stage{smith([boots](Army& army) {
            army.armor["boots"].kind = boots;
            for (const char* kind : {"8_armor", "9_armor", "11_armor", "12_armor"}) army.armor[kind] = {kind, "1_card"};
        })};
        via({"btnArmor", "armorNode1/icon"})(stage);
        const auto isSuit = [](const Label* line) { return line->text() == getLanText("taoZhuang"); };
        EXPECT_EQ(std::ranges::any_of(stage.all<Label>(), isSuit), boots == std::string("10_armor"));
    }
}

TEST(HeroGear, FivePiecesMergeIntoOneOfTheNextStage) {
    // The worn helm goes in with the four spares and one 13_armor comes out; with the untouched
    // boots that makes two pieces.
    walkOnABadLine({.player = smith(fourHelms),
                    .steps = {{.take = armorStage}, {.take = [](TestStage& stage) { stage.tap("comBtnNode"); }}},
                    .arrived = [](TestStage& stage) {
                        const Army::GearSet armor = stage.savedAccount().state<Army>().armor;
                        ASSERT_EQ(armor.size(), 2u);
                        EXPECT_EQ(armor.begin()->second.kind, "13_armor");
                        EXPECT_TRUE(stage.wait(1).shows("centre"));
                    }});

    TestStage stage{smith(fourHelms)};
    armorStage(stage);
    // Tapping place3 takes that piece out again, and four must be turned down before anything is
    // sent.
    stage.tap("place3").settle().tap("comBtnNode").settle();
    EXPECT_TRUE(stage.toasted(getLanText("notEnough")));
    EXPECT_FALSE(stage.lastSent(Req::ArmorsUpStage).exists());
}

TEST(HeroGear, TheSmithysGuideEndsWithAStrengthenedWeapon) {
    TestStage stage{smith()};
    // Set before the page opens, so that it opens in the middle of the guide.
    NewbieDialog::setOpenStep("2_5");
    NewbieDialog::setMyOpenStep(3);
    stage.open<WeaponInfoLayer>(GearShown{.uid = "spear", .isSmithy = true});
    EXPECT_FALSE(stage.shows("btnChange"));
    // The first tap opens the popup and the second buys one level, 10 to 11, which also ends the
    // guide.
    finish(stage.wait(1).tap("btnStrengthen").wait(1.5).tap("btnStrengthen"));
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
    EXPECT_EQ(savedGear(stage, &Army::weapons, "spear").lv, 11);
}

TEST(HeroGear, TheServerRefusesWhatNoScreenWouldSend) {
    // Some go one past a limit: num 41 would take the spear from 10 to 51 with the player at 50,
    // and num 18 the helm from 3 to 21. Others name a piece twice, use it up on itself, put a helm
    // into slot 2 or spend three 18_item where two are in stock.
    const std::pair<Request, const char*> cases[] = {
        {Req::WeaponUpLv, R"({"uwid": "spear", "num": 41})"},
        {Req::WeaponUpLv, R"({"uwid": "spear", "num": -1})"},
        {Req::WeaponUsedBy, R"({"ucid": "1_card", "uwid": "sword"})"},
        {Req::WeaponUpRefine, R"({"uwid": "spear", "cost_uwids": {}})"},
        {Req::WeaponUpRefine, R"({"uwid": "spear", "cost_uwids": ["spear"]})"},
        {Req::WeaponUpRefine, R"({"uwid": "spear", "cost_uwids": ["sword"]})"},
        {Req::WeaponTreasureUse, R"({"ucid": "2_card", "utid": "spareBook"})"},
        {Req::TreasureLvUp, R"({"treasure": "spareBook", "costs": ["spareBook"]})"},
        {Req::TreasureLvUp, R"({"treasure": "book", "costs": ["spareBook", "spareBook"]})"},
        {Req::TreasureLvUp, R"({"treasure": "book", "costs": ["18_item", "18_item", "18_item"]})"},
        {Req::TreasureRefineUp, R"({"utid": "book", "cost_utids": ["fed"]})"},
        {Req::ArmorsUsedBy, R"({"ucid": "1_card", "user_armor_id": "h1", "pos": 2})"},
        {Req::ArmorsUsedBy, R"({"ucid": "2_card", "user_armor_id": "cloak", "pos": 5})"},
        {Req::ArmorsUpLv, R"({"user_armor_id": "helm", "num": 18, "bonus_type": "2_1"})"},
        {Req::ArmorsUpStage, R"({"armor": ["h1", "h1", "h2", "h3", "h4"], "bonus_type": "2_1"})"},
        {Req::ArmorsUpStage, R"({"armor": ["boots", "h1", "h2", "h3", "h4"], "bonus_type": "2_1"})"},
    };
    TestStage stage{smith([](Army& army) {
        fourHelms(army);
        army.weapons["sword"] = {"1_weapon"};
        // Its experience bars it from being used up in a refine.
        army.treasures["fed"] = {.kind = "9_treasure", .exp = 500};
        army.armor["cloak"] = {"5_armor"};
    })};
    // One snapshot serves all cases on this one stage, as no request may change the army.
    const Json before = toJson(stage.savedAccount().state<Army>());
    RequestTarget sender;
    for (const auto& [request, fields] : cases) {
        sender.send(request, Json::parse(fields), anyPrice);
        stage.settle();
        EXPECT_EQ(toJson(stage.savedAccount().state<Army>()), before) << fields;
    }
}

TEST(HeroGear, AHeroWhoseWeaponIsTakenGoesBackToHisOwn) {
    // Filled in while the stage is being built and read by GearShown afterwards, so it has to be
    // declared before the stage.
    std::string rival;
    TestStage stage{smith().with([&](Account& saved, const Content& content) {
        for (const auto& [cid, row] : content.table("cardconfig").members())
            if (cid != "1_card" && row["default_weapon"].toText() == "3_weapon" && rival.empty()) rival = cid;
        saved.state<Army>().recruit(rival, content);
    })};
    stage.open<WeaponChange>(GearShown{rival});
    stage.tap(*stage.all<SmithyCellNode>().at(0)).settle();
    // One tap moves three weapons: the spear to the rival, Lu Bu's starter back to him, and the
    // rival's own to nobody.
    const Army army = stage.savedAccount().state<Army>();
    EXPECT_EQ(army.weapons.at("spear").used_by, rival);
    EXPECT_EQ(army.weapons.at(army.heroes.at("1_card").starterWeapon).used_by, "1_card");
    EXPECT_EQ(army.weapons.at(army.heroes.at(rival).starterWeapon).used_by, "");
}
