/*
 * Checks the smithy's lists and the actions started from them: taking gear apart, resetting it,
 * and the rebirth of heroes. Most tests start from withSpareGear(), whose pieces have fixed short
 * ids, so a list can be compared by id and order. openOn() brings up the list on the wanted tabs,
 * a tapped cell opens a dialog or the weapon's own screen, and the saved account and listed() are
 * compared afterwards. Several tests delay a reply or change the gear from elsewhere, to see that
 * an open list follows.
 */
#include <gmock/gmock.h>

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Gear/SmithyCellNode.h"
#include "app/scenes/UI/HeroSys/Gear/Weapon/WeaponInfoLayer.h"
#include "app/scenes/UI/MainCity/Smithy/SmithyAction.h"
#include "app/scenes/UI/MainCity/Smithy/SmithyEqList.h"
#include "server/Account.h"
#include "server/GameServer.h"
#include "server/families/heroes/Army.h"

using testing::ElementsAre;

namespace {

// A raised weapon "a", a plain one "b", a humble one "c", and a raised treasure "t"; nobody wears them.
TestAccount withSpareGear() {
    return account().lv(60).gold(0).coin(50).with([](Account& account) {
        Army& army = account.state<Army>();
        // Removes the unworn weapons that the account came with. Tests compare whole lists, so a
        // leftover would make them fail.
        std::erase_if(army.weapons, [](const auto& weapon) { return weapon.second.used_by.empty(); });
        army.weapons["a"] = {.kind = "13_weapon", .lv = 10, .refinelv = 3};
        army.weapons["b"] = {.kind = "14_weapon"};
        army.weapons["c"] = {.kind = "1_weapon"};
        army.treasures["t"] = {.kind = "1_treasure", .exp = 3100};
    });
}

// Taps the tabs in the given order, a main tab before its sub tab. The wait after the loop lets
// the caller tap straight away. The reference is good for as long as the layer stays open, and
// later calls of listed() on it give the list of the moment.
SmithyEqList& openOn(TestStage& stage, std::vector<std::string> tabs) {
    auto& smithy = stage.open<SmithyEqList>();
    for (const std::string& tab : tabs) stage.wait(0.2).tap(tab).settle();
    stage.wait(0.2);
    return smithy;
}

void tapFirstCell(TestStage& stage) {
    // at(0) throws on an empty list instead of reading past its end, so a test can't go on without
    // a cell.
    stage.all<SmithyCellNode>().at(0)->triggerTouch();
    stage.settle().wait(0.2);
}

}  // namespace

SCREENS(Smithy) {
    // Builds a row from the tabs to tap and, if asked, a tap on the first cell, which leads on to
    // that piece's dialog. Name and tabs are copied into the step, which runs later.
    const auto row = [](std::string name, std::vector<std::string> tabs, bool tapsCell = false) {
        const auto reach = [=](TestStage& stage) {
            openOn(stage, tabs);
            if (tapsCell) tapFirstCell(stage);
        };
        return ScreenRow{.name = name, .reach = reach, .player = account().full()};
    };
    // SmithyReset is written out by hand: it opens the dialog directly on weapon "a", which exists
    // only in the account of withSpareGear().
    return {row("Smithy", {}),
            row("SmithyRecycle", {"tabs/tab3"}),
            row("SmithyRebirth", {"tabs/tab4"}),
            row("SmithyWeapon", {}, true),
            row("SmithyArmour", {"tabs/tab5"}, true),
            {.name = "SmithyReset",
             .reach = [](TestStage& stage) { open<SmithyAction>(stage.scene(), SmithyAction::Kind::resetWeapon, "a"); },
             .player = withSpareGear()}};
}

TEST(Smithy, EachViewListsWhatItsActionFits) {
    TestStage stage{withSpareGear()};
    const SmithyEqList& smithy = openOn(stage, {});
    // The humble "c" is missing from the first view. Only part of the list is checked, because it
    // may also hold weapons that are worn.
    EXPECT_THAT(smithy.listed(), testing::AllOf(testing::Contains("b"), testing::Not(testing::Contains("c"))));
    stage.tap("tabs/tab3").settle();
    // ElementsAre checks the order too: the humble weapon comes first and the raised one last, and
    // worn weapons are absent.
    EXPECT_THAT(smithy.listed(), ElementsAre("c", "b", "a"));
    stage.wait(0.2).tap("actionTabs/tab3").settle();
    // Only pieces with something to give back fit a reset, so of the three weapons the raised "a"
    // alone remains.
    EXPECT_THAT(smithy.listed(), ElementsAre("a"));
    stage.tap("actionTabs/tab4").settle();
    EXPECT_THAT(smithy.listed(), ElementsAre("t"));
    stage.tap("tabs/tab4").settle();
    EXPECT_THAT(smithy.listed(), ElementsAre());
}

TEST(Smithy, ThePreviewIsWhatComesBackAndItComesOnce) {
    // Pairs of a sub tab and its price in coin. The account owns 50, so each paid action uses up
    // all of it.
    for (const auto& [subTab, price] : {std::pair{2, 0}, {3, 50}, {4, 50}}) {
        // Shared between the step that reads the preview and the check that runs at the end,
        // because both lambdas are copied and run later.
        const auto shown = std::make_shared<Amounts>();
        const auto confirm = [shown](TestStage& stage) {
            // The icons of the list behind are on the stage as well, so only those held by the
            // awards node are taken. Assigning instead of adding keeps the amounts right if the
            // step runs again.
            for (Node* node : stage.get("awards").children())
                for (ComStuffHead* icon : stage.all<ComStuffHead>())
                    if (node->holds(*icon) && icon->shown()) (*shown)[icon->stuffInfo().myId_] = icon->num();
            stage.wait(0.2).tap("btnNode2");
        };
        // price is a structured binding, which C++17 lambdas can't capture by its plain name,
        // hence the init-capture.
        const auto arrived = [shown, price = price](TestStage& stage) {
            // Without this, an empty preview would pass the loop below without comparing anything.
            ASSERT_FALSE(shown->empty());
            for (const auto& [id, count] : *shown)
                if (!id.ends_with("weapon")) {
                    EXPECT_EQ(stage.savedCount(id), count) << id;
                }
            EXPECT_EQ(stage.savedCount("coin"), 50 - price);
            EXPECT_FALSE(stage.isOpen<SmithyAction>());
            // The free action takes one of the three listed weapons and leaves 2. A reset leaves
            // its piece in the account, but as there is nothing more to reset, that view's only
            // entry goes and 0 remain.
            EXPECT_EQ(stage.all<SmithyEqList>().at(0)->listed().size(), price > 0 ? 0u : 2u);
        };
        const std::string tab = "actionTabs/tab" + std::to_string(subTab);
        walkOnABadLine({.player = withSpareGear(),
                        .steps = {{[tab](TestStage& stage) {
                                      openOn(stage, {"tabs/tab3", tab});
                                  }},
                                  {[](TestStage& stage) {
                                      // The guard lets this step run again without opening a
                                      // second dialog over the first.
                                      if (!stage.isOpen<SmithyAction>())
                                          stage.all<SmithyCellNode>().at(0)->triggerTouch();
                                  }},
                                  {confirm}},
                        .arrived = arrived});
    }
}

TEST(Smithy, TheListFollowsAnActionWhoseDialogWasClosedBeforeTheReply) {
    TestStage stage{withSpareGear()};
    const SmithyEqList& smithy = openOn(stage, {"tabs/tab3"});
    tapFirstCell(stage);
    // The delay of 2 outlasts the wait of 0.5 below, so the dialog is gone before the answer
    // comes.
    stage.fail(Req::WeaponDisintegrate, Fault::late(2));
    stage.tap("btnNode2").tap("btnNode1").wait(0.5);
    ASSERT_FALSE(stage.isOpen<SmithyAction>());
    stage.wait(2).settle();
    // The first cell was "c", so it is the one missing, and the list has been updated without its
    // dialog.
    EXPECT_THAT(smithy.listed(), ElementsAre("b", "a"));
}

TEST(Smithy, AResetNeedsItsDiamonds) {
    // One coin short of the price of 50.
    TestStage stage{withSpareGear().coin(49)};
    openOn(stage, {"tabs/tab3", "actionTabs/tab4"});
    tapFirstCell(stage);
    // Clears the requests made so far, so that the empty check covers the confirming tap alone.
    stage.takeSent();
    stage.tap("btnNode2").settle();
    EXPECT_TRUE(stage.takeSent().empty());
}

TEST(Smithy, ARebirthPillThatIsMissingIsNamed) {
    // The hero is raised to stage 2, so that he is offered for rebirth, while the setup gives no
    // pill.
    TestStage stage{account().lv(30).given("41_card").with(
        [](Account& account) { account.state<Army>().heroes["41_card"].stage = 2; })};
    openOn(stage, {"tabs/tab4", "rebornTabs/tab1"});
    stage.tap(*stage.all<ComHeroHead>().at(0)).settle().wait(0.2);
    stage.tap("btnSure").settle();
    EXPECT_TRUE(stage.toasted("That takes a Rebirth Pill. The market sells them."));
}

TEST(Smithy, APhoenixPillThatIsMissingCostsDiamonds) {
    // The 280 coins are exactly the price, as the count of 0 at the end shows. The treasure is
    // worn by the hero, to see that the rebirth takes it off him.
    TestStage stage{account().lv(30).coin(280).given("41_card").with([](Account& account) {
        account.state<Army>().heroes["41_card"].stage = 5;
        account.state<Army>().treasures["bell"] = {.kind = "1_treasure", .used_by = "41_card"};
    })};
    const SmithyEqList& smithy = openOn(stage, {"tabs/tab4", "rebornTabs/tab2"});
    stage.tap(*stage.all<ComHeroHead>().at(0)).settle().wait(0.2);
    stage.fail(Req::CardCardInit, Fault::late(1));
    // The close button is tapped after 0.5 while the reply needs 1, so the layer has to stay open
    // to show what comes back.
    stage.tap("btnSure").wait(0.5).tap("btnClose").frame();
    ASSERT_TRUE(stage.isOpen<SmithyEqList>()) << "what comes back would go unseen";
    stage.wait(1).settle();
    EXPECT_TRUE(AwardShowInstance::LISTNOTDO());
    EXPECT_EQ(stage.savedCount("coin"), 0);
    EXPECT_FALSE(the<WeaponBabyData>().getAllUserWeaponBabyByUcid("41_card")) << "his screen would hide it";
    EXPECT_TRUE(smithy.listed().empty());
}

TEST(Smithy, ItsGuideLeadsIntoTheFirstWeaponAndTheArrowsGoRound) {
    TestStage stage{withSpareGear()};
    // The guide's position is set before the layer opens, so that the layer finds it on entering.
    NewbieDialog::setOpenStep("2_5");
    NewbieDialog::setMyOpenStep(2);
    const SmithyEqList& smithy = openOn(stage, {});
    stage.wait(1.5).tap(*stage.all<SmithyCellNode>().at(0)).settle();
    ASSERT_TRUE(stage.isOpen<WeaponInfoLayer>());
    EXPECT_GE(NewbieDialog::getMyOpenStep(), 3);

    // The guide is put away, so the rest of the test taps freely.
    NewbieDialog::forceRemoveOpen();
    NewbieDialog::clearNode();
    stage.wait(1).tap("btnPrevious").settle();
    // The icon carries the weapon's kind while listed() holds ids, so the kind is looked up in the
    // saved account. Going back from the first piece must show the last.
    EXPECT_EQ(stage.all<ComStuffHead>().back()->stuffInfo().id_,
              stage.savedAccount().state<Army>().weapons.at(smithy.listed().back()).kind);
}

TEST(Smithy, TheArrowsSkipAPieceThatHasBeenUsedUp) {
    TestStage stage{withSpareGear()};
    const SmithyEqList& smithy = openOn(stage, {});
    // A copy of the ids from before "b" is used up, which fixes the places that the arrow is
    // measured against.
    const std::vector<std::string> listed = smithy.listed();
    ASSERT_EQ(listed.at(1), "b");
    tapFirstCell(stage);
    struct : RequestTarget {
    } elsewhere;
    // Takes "b" apart without using the open screen, which still stands at place 0. The next arrow
    // has to pass over place 1 and show place 2.
    elsewhere.send(Req::WeaponDisintegrate, {{"uwids", Json::array({"b"})}});
    stage.settle().tap("btnNext").settle();
    ASSERT_TRUE(stage.isOpen<WeaponInfoLayer>());
    EXPECT_EQ(stage.all<ComStuffHead>().back()->stuffInfo().id_,
              stage.savedAccount().state<Army>().weapons.at(listed.at(2)).kind);
}
