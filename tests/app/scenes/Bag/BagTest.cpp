/*
 * Drives the bag's screens as a player would and checks what the account holds afterwards. The
 * SCREENS table lists each dialog with a way to reach it, and the tests below it build an account,
 * open a dialog, tap buttons by name and compare saved counts, toasts and sent requests. Small
 * step builders are shared, so the same opening can be taken directly on a stage or handed to
 * walkOnABadLine. Where a test makes a reply late or refused, the fault has to be set before the
 * tap that sends the request. The last test goes past the dialogs and sends requests directly, to
 * check the server's own refusals.
 */
#include <gmock/gmock.h>

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Awards/SelectAwardLayer.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Language/Language.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/Pack/MessageCompositionNode.h"
#include "app/scenes/UI/MainCity/Pack/PackBatchUse.h"
#include "app/scenes/UI/MainCity/Pack/PackComLayer.h"
#include "app/scenes/UI/MainCity/Pack/PackContentNode.h"
#include "app/scenes/UI/MainCity/Pack/PackLayer.h"
#include "app/scenes/UI/MainCity/Pack/PackPatchNode.h"
#include "app/scenes/UI/MainCity/Pack/PackReborn.h"
#include "app/scenes/UI/MainCity/PrayGod/PrayOrderShow.h"
#include "server/Account.h"
#include "server/GameServer.h"
#include "server/families/heroes/Army.h"

using Language::getLanText;

namespace {

// The front-most icon of that stuff.
ComStuffHead* iconOf(TestStage& stage, std::string_view id) {
    // Later matches overwrite earlier ones, so the last shown icon in the stage's order wins. Null
    // means that no such icon is shown, and some tests rely on that to see that a stuff has left
    // the grid.
    ComStuffHead* found = nullptr;
    for (ComStuffHead* icon : stage.all<ComStuffHead>())
        if (icon->shown() && icon->stuffInfo().id_ == id) found = icon;
    return found;
}

// A missing icon ends this helper before the null pointer is used, but ASSERT_TRUE returns from
// the helper alone, so the calling test goes on after the recorded failure.
void tapIcon(TestStage& stage, std::string_view id) {
    ASSERT_TRUE(iconOf(stage, id)) << id;
    stage.tap(*iconOf(stage, id)).settle();
}

// Without a tab, the icon is looked for on the page that the bag opens with. With one, the tab is
// tapped first, because iconOf() counts shown icons alone.
Road::Step opening(std::string id, std::string tab = "") {
    // The id and the tab are captured by copy, since the step runs after this function has
    // returned.
    return {[=](TestStage& stage) {
        stage.open<PackLayer>();
        if (!tab.empty()) stage.tap(tab).settle();
        tapIcon(stage, id);
    }};
}

Road::Step tapping(std::string name) {
    return {[=](TestStage& stage) { stage.tap(name); }};
}

// The card is given before the hero is looked up, so these values land on top of what the giving
// left. The star is counted up rather than set. ARebirthGivesBackWhatItsPreviewShowed later
// expects level, stage and star back at 1 and exp at 0.
TestAccount::Change raised(std::string cid) {
    return [cid](Account& account, const Content& content) {
        account.give({{cid, 1}}, content);
        Army::Hero& hero = account.state<Army>().heroes[cid];
        hero.lv = 10;
        hero.exp = 1000;
        hero.stage = 2;
        hero.star += 1;
    };
}

// Compares with the saved account and not with what the screen says. EXPECT_EQ lets the loop run
// on, so one call reports each id whose count is wrong.
void expectOwned(TestStage& stage, const Amounts& counts) {
    for (const auto& [id, count] : counts) EXPECT_EQ(stage.savedCount(id), count) << id;
}

}  // namespace

SCREENS(Bag) {
    const TestAccount veteran = account().full();
    // A factory for rows that differ only in the stuff they show; the id is copied into the
    // returned step.
    const auto item = [](std::string id) {
        return [id](TestStage& stage) { open<PackContentNode>(stage.scene(), ComFunc::getStuffInfoById(id)); };
    };
    // Shared by two rows: BagShardDetail stops at this dialog, and BagShardSources goes on from it
    // by tapping its action button.
    const auto shards = [](TestStage& stage) {
        stage.open<PackPatchNode>(ComFunc::getAwardInfo({"13_card_patch", 25}), WeakCallback<>{});
    };
    return {
        {.name = "Bag", .reach = [](TestStage& stage) { open<PackLayer>(stage.scene()); }, .player = veteran},
        {.name = "BagShards",
         .reach = [](TestStage& stage) { stage.open<PackLayer>().updateUI(PackLayer::shards); },
         .player = veteran},
        {.name = "BagBox", .reach = item("2_box"), .player = veteran},
        {.name = "BagBatch",
         .reach = [](TestStage& stage) { open<PackBatchUse>(stage.scene(), "21_item", [](int) {}); },
         .player = veteran},
        {.name = "BagCompose",
         .reach = [](TestStage& stage) { open<PackComLayer>(stage.scene(), "30_item"); },
         .player = veteran},
        {.name = "BagShardDetail", .reach = shards, .player = veteran},
        {.name = "BagShardSources",
         .reach = [=](TestStage& stage) { shards(stage), stage.tap("btnAction"); },
         .player = veteran},
        {.name = "BagRebornList",
         .reach =
             [](TestStage& stage) {
                 // The callbacks of these rows do nothing, because a row only has to bring its
                 // screen up.
                 open<PackRebornLayer>(stage.scene(), ComFunc::getStuffInfoById("100_item"),
                                       [](const std::string&, Shown) {});
             },
         .player = veteran},
        {.name = "BagRebornConfirm",
         .reach =
             [](TestStage& stage) {
                 open<PackRebornConfirmLayer>(
                     stage.scene(), "13_card", "101_item", [](const std::string&, Shown) {}, true);
             },
         .player = veteran},
        {.name = "BagTokens",
         .reach = [](TestStage& stage) { open<MessageCompositionNode>(stage.scene()); },
         .player = veteran},
        {.name = "BagChoice",
         .reach =
             [](TestStage& stage) {
                 open<SelectAwardLayer>(stage.scene(),
                                        ComFunc::TidyAwardData({{"13_card_patch", 10}, {"gold", 500}, {"6_card", 1}}),
                                        [](const std::optional<std::string>&) {});
             }},
    };
}

// The account begins with no gold and one box, so exactly 10,000 gold and a count of 0 mean that
// the box was paid out once. The screen has to agree: the detail dialog is closed and the grid has
// no icon for the box.
TEST(Bag, ABoxIsOpenedOnceAndLeavesTheGrid) {
    walkOnABadLine({.player = account().gold(0).stuff("5_box", 1),
                    .steps = {opening("5_box"), tapping("btnRight")},
                    .arrived = [](TestStage& stage) {
                        expectOwned(stage, {{"gold", 10'000}, {"5_box", 0}});
                        EXPECT_FALSE(stage.isOpen<PackContentNode>());
                        EXPECT_FALSE(iconOf(stage, "5_box"));
                    }});
}

TEST(Bag, ABatchOfChoiceBoxesGivesWhatWasTickedAndNothingWithoutATick) {
    TestStage stage{account().stuff("6_box", 3)};
    opening("6_box").take(stage);
    // Throws away what opening the dialog sent, so that the empty check below speaks of the
    // following taps alone.
    stage.takeSent();
    // One minus brings the quantity from 3 to 2. Confirming the choice with nothing ticked must
    // not send a request.
    stage.tap("btnLeft").settle().tap("minus").tap("btnUse").settle().tap("btnSure").settle();
    EXPECT_TRUE(stage.takeSent().empty());

    // The same quantity of 2 is used again, now with an icon ticked: 3 boxes less 2 leaves 1, and
    // the chosen stuff comes to 20, which is 10 for each box.
    stage.tap("btnUse").settle().tap("icon").tap("btnSure").settle();
    // The choice is read from the request itself, so the test doesn't depend on which reward the
    // tapped icon stands for.
    const std::string chosen = stage.lastSent(Req::PackOpenBox)["player_choice"].toText();
    expectOwned(stage, {{chosen, 20}, {"6_box", 1}});
}

TEST(Bag, TheQuantityStopsAtABoundSilentlyAndThenSaysWhy) {
    TestStage stage{account().stuff("96_item", 25)};
    // The callback fails the test if it is called, as none of the taps below may end in a
    // confirmed use.
    auto& dialog = stage.open<PackBatchUse>("96_item", [](int) { ADD_FAILURE(); });
    // From 24, ten more would be 34; the number is capped at the 25 owned and no toast appears.
    // Only the next plus, pressed at the bound itself, gives the reason.
    stage.tap("minus").tap("plusTen");
    EXPECT_EQ(stage.text("num"), "25");
    EXPECT_FALSE(stage.toasted(getLanText("PackisFull")));
    stage.tap("plus").frame();
    EXPECT_TRUE(stage.toasted(getLanText("PackisFull")));

    // A maximum below the owned 25 takes over as the bound, and the toast then names that limit
    // instead of saying that the bag's stock is used up.
    dialog.setMax(10);
    stage.tap("plus").frame();
    EXPECT_EQ(stage.text("num"), "10");
    EXPECT_TRUE(stage.toasted(getLanText("PackTip3") + "10"));
    // Ten less and one less bring the number to its bottom, where btnUse answers with a toast and
    // leaves the callback alone.
    stage.tap("minusTen").tap("minus").tap("btnUse").frame();
    EXPECT_TRUE(stage.toasted(getLanText("PackBatchUseTip2")));
}

TEST(Bag, StageItemsComposeFiveToOneUpToTheTopGrade) {
    // 33_item is set to 0, so the 2 found later can only have been composed here.
    TestStage stage{account().stuff("30_item", 12).stuff("33_item", 0).stuff("42_item", 5)};
    opening("30_item").take(stage);
    stage.tap("btnMiddle").settle();
    // Each success takes five: 12 goes to 7 and then to 2, making two of 33_item. The third tap
    // finds only 2 left, changes nothing and brings the toast.
    for (int i = 0; i < 3; ++i) stage.tap("btnCompose").settle();
    expectOwned(stage, {{"30_item", 2}, {"33_item", 2}});
    EXPECT_TRUE(stage.toasted(getLanText("notEnoughItem")));
    // A tap at this point, away from the buttons, closes what is open, and the grid behind must
    // already show the new stuff.
    stage.tap(Point{20, 375}).settle();
    EXPECT_FALSE(stage.isOpen<PackContentNode>());
    EXPECT_TRUE(iconOf(stage, "33_item"));
    // The top grade has no next one, however many the account owns.
    EXPECT_FALSE(PackComLayer::nextGradeOf("42_item"));
}

TEST(Bag, ADialogThatComposesStaysForItsReply) {
    TestStage stage{account().stuff("30_item", 5).stuff("33_item", 0)};
    opening("30_item").take(stage);
    // Set before the compose tap, so that its reply is still out when the dialog is asked to
    // close.
    stage.fail(Req::CardMakeStageItem, Fault::late(1));
    // There is no settle() between the last two taps, because the closing tap has to land while
    // the request is pending. The dialog must ignore it.
    stage.tap("btnMiddle").settle().tap("btnCompose").tap(Point{20, 375});
    EXPECT_TRUE(stage.isOpen<PackContentNode>());
    // Once the delay of 1 has passed, the same tap works. All five of 30_item went into one
    // 33_item, so one icon has gone and the other has come.
    stage.wait(2).tap(Point{20, 375}).settle();
    EXPECT_FALSE(stage.isOpen<PackContentNode>());
    EXPECT_FALSE(iconOf(stage, "30_item"));
    EXPECT_TRUE(iconOf(stage, "33_item"));
}

TEST(Bag, TheLastShardsMakeAWeaponAndCloseTheirDialog) {
    // The shards' icon is looked up by the weapon's id, 13_weapon, although the account was given
    // 13_weapon_patch. Gold and shards are just enough for one weapon, so both have to end at 0.
    walkOnABadLine({.player = account().lv(30).gold(5000).stuff("13_weapon_patch", 20),
                    .steps = {opening("13_weapon", "tab3"), tapping("btnAction")},
                    .arrived = [](TestStage& stage) {
                        expectOwned(stage, {{"gold", 0}, {"13_weapon_patch", 0}});
                        Account saved = stage.savedAccount();
                        // Weapons are kept under ids of their own, so they are counted by kind;
                        // exactly one shows that the shards made a single weapon.
                        EXPECT_EQ(
                            std::ranges::count_if(saved.state<Army>().weapons,
                                                  [](const auto& gear) { return gear.second.kind == "13_weapon"; }),
                            1);
                        EXPECT_FALSE(stage.isOpen<PackPatchNode>());
                    }});
}

TEST(Bag, ARebirthGivesBackWhatItsPreviewShowed) {
    TestStage stage{account().lv(30).gold(0).coin(0).stuff("100_item", 1).with(raised("41_card"))};
    // A snapshot from before the rebirth, because the setup doesn't fix how many of 5_item the
    // account starts with.
    const Account before = stage.savedAccount();
    opening("100_item").take(stage);
    stage.tap("btnMiddle").settle();
    for (ComHeroHead* head : stage.all<ComHeroHead>())
        if (head->cardInfo().cid_ == "41_card") head->triggerTouch();
    stage.settle();
    // Choosing the hero only fills the preview: the item isn't spent until btnSure is tapped,
    // though the 8 of 5_item are already shown.
    EXPECT_EQ(stage.savedCount("100_item"), 1);
    ASSERT_TRUE(iconOf(stage, "5_item"));
    EXPECT_EQ(iconOf(stage, "5_item")->num(), 8);

    stage.tap("btnSure").settle();
    // The previewed 8 must be exactly what is added to the snapshot. Gold started at 0, so the
    // whole 9600 comes from the rebirth.
    expectOwned(stage,
                {{"100_item", 0}, {"5_item", before.countOf("5_item") + 8}, {"gold", 9600}, {"41_card_message", 1}});
    // Held as a copy, so that it doesn't depend on the account that savedAccount() hands out for
    // this one statement.
    const Army::Hero hero = stage.savedAccount().state<Army>().heroes.at("41_card");
    EXPECT_EQ(std::tuple(hero.lv, hero.stage, hero.star, hero.exp), std::tuple(1, 1, 1, 0));
}

TEST(Bag, AHeroThatWasNeverRaisedIsNotReborn) {
    TestStage stage{account().given("41_card")};
    // The hero is as he was given, without raised(), so the confirmation has to end in a toast and
    // never reach this callback.
    stage.open<PackRebornConfirmLayer>("41_card", "100_item", [](const std::string&, Shown) { ADD_FAILURE(); });
    stage.tap("btnSure").frame();
    EXPECT_TRUE(stage.toasted(getLanText("PackTip6")));
}

TEST(Bag, ADrawOrderIsSpentOnceAndItsResultShowsEvenWithoutTheFollowUp) {
    TestStage stage{account().coin(0).stuff("96_item", 2)};
    opening("96_item").take(stage);
    // Refuses the request that follows the draw, to show that the result screen doesn't depend on
    // it.
    stage.fail(Req::GachaGetGachaInfo, Fault::refuse(5));
    // The second tap follows at once, without settle(). One of the two orders must be left, so the
    // double tap spends only one.
    stage.tap("btnRight").tap("btnRight").wait(0.5);
    EXPECT_TRUE(stage.isOpen<PrayOrderShow>());
    expectOwned(stage, {{"96_item", 1}});
}

TEST(Bag, ThreeTokensOfOneQualificationBecomeAPrize) {
    // Both events go through the same steps on a fresh account; they differ in the request that
    // carries the tokens.
    for (const TokenEvent event : {TokenEvent::normal, TokenEvent::openServer}) {
        TestStage stage{account().gold(10'000).given("41_card", 3).given("47_card", 2).given("17_card", 2)};
        stage.open<MessageCompositionNode>(event);
        const auto putOn = [&](std::string_view cid) {
            // Returns right after the first match, since the tap may change the icons that this
            // loop is walking over. If no icon matches, nothing is tapped and nothing is reported.
            for (ComStuffHead* icon : stage.all<ComStuffHead>())
                if (icon->shown() && icon->stuffInfo().id_ == cid) return void(stage.tap(*icon).settle());
        };
        // Three taps, yet still too few tokens: one of them doesn't count towards the set. Adding
        // 47_card below completes it.
        for (const auto cid : {"41_card", "17_card", "41_card"}) putOn(cid);
        stage.tap("btnCompose").settle();
        EXPECT_TRUE(stage.toasted(getLanText("notEnough")));

        putOn("47_card");
        stage.fail(event == TokenEvent::normal ? Req::CardCardCraft : Req::CardCardCraft2, Fault::refuse(5));
        // The first confirmed try meets the refusal set above and the second goes through. Gold
        // ends at 0, so the 10,000 was taken once and the refused try cost nothing.
        for (int tries = 0; tries < 2; ++tries) {
            stage.wait(4).tap("btnCompose").settle().shot("TokensQuestion");
            stage.tap("rightBtnNode");
        }
        // Looked at straight after the confirming tap, before any waiting: the close button must
        // stay hidden until the prize has had its time, and appear a second later.
        EXPECT_FALSE(stage.shows("closeBtnNode")) << "the prize would go unseen";
        stage.wait(1);
        EXPECT_TRUE(stage.shows("closeBtnNode") && AwardShowInstance::LISTNOTDO());
        EXPECT_EQ(stage.savedCount("gold"), 0);
        EXPECT_EQ(ComFunc::getAwardData(the<ItemData>().getComMessageData()).size(), 1u);
    }
}

TEST(Bag, TheServerRefusesWhatTheScreensNeverSend) {
    // Declared before the stage, so it is destroyed after it and outlives the replies that the
    // stage delivers.
    struct Sender : RequestTarget {
        int refused = 0;
        void cbRefused(Request) override { ++refused; }
    } sender;
    TestStage stage{account().full().lv(20)};
    // Requests that the screens hold back: among them a negative number, an item sent as a box,
    // and 42_item, which nextGradeOf() says has no next grade.
    const std::pair<Request, Json> cases[] = {
        {Req::BuyUseItems, {{"item_id", "23_item"}, {"num", 1}}},
        {Req::BuyUseItems, {{"item_id", "21_item"}, {"num", -1}}},
        {Req::PackOpenBox, {{"box_id", "3_box"}}},
        {Req::PackOpenBox, {{"box_id", "21_item"}}},
        {Req::PackOpenBox, {{"box_id", "6_box"}, {"player_choice", "1_card_patch"}}},
        {Req::CardMakeStageItem, {{"use_item", "42_item"}}},
        {Req::WeaponMakeWeaponByPatch, {{"weapon_patch", "1_card_patch"}}},
        {Req::CardCardInit, {{"cid", "13_card"}, {"use_item", "21_item"}}},
        {Req::CardCardCraft, {{"message", Json::array({"41_card", "47_card", "17_card"})}}},
        {Req::GachaCoinGacha, {{"is_ten", 4}}},
        {Req::GachaCoinGacha, {{"is_ten", 0}, {"use_item", 11}}},
    };
    for (const auto& [request, fields] : cases) {
        // Reset for each case, so that 1 means this very request was refused, and refused once.
        // The fields are printed on failure to tell the cases apart.
        sender.refused = 0;
        sender.send(request, fields, anyPrice);
        stage.settle();
        EXPECT_EQ(sender.refused, 1) << fields.dump();
    }
}
