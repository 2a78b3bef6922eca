/*
 * Plays the campaign map, its room details, sweeps, star chests and guides on a staged account.
 * Helpers set up the player's progress, open a room's detail, imitate the return from a battle and
 * follow the guide's pointer; the tests then compare what is shown, toasted, sent and saved. The
 * open screens read the shared DungeonData, which comeBackFrom() changes while the map is covered.
 * Tests of late or lost answers set up the fault first and act afterwards, and the guide tests set
 * the guide's step before the scene that shows it is pushed.
 */
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/User.h"
#include "app/Language/Language.h"
#include "app/LostAnswer.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Campaign/MapStage.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/TouchTint.h"
#include "app/scenes/Popups/CampaignStory.h"
#include "app/scenes/UI/Dungeon/DungeonInfoLayer.h"
#include "app/scenes/UI/Dungeon/FloorCell.h"
#include "app/scenes/UI/Dungeon/FullStarAward.h"
#include "app/scenes/UI/Dungeon/SaoDangResult.h"
#include "engine/text/Label.h"
#include "rules/Calendar.h"

using Language::getLanText;

namespace {

// The usual player of these tests: he has come to 6_7, with three stars in the elite room 6_11 and
// two in 6_2. Prices are checked against his 500 coins.
TestAccount veteran() {
    return account().room("6_7").coin(500).stuff("stamina", 200).with(starred("6_11", 3)).with(starred("6_2", 2));
}

// Writes the day's counter for one room straight into the account. With 5 for 6_11, the detail
// shows "Fights left: 0/5".
TestAccount::Change foughtToday(std::string room, int times) {
    return [=](Account& account, const Content&) { account.today["room_fights_" + room] = times; };
}

auto detailOf(std::string room) {
    return [=](TestStage& stage) { open<DungeonInfoLayer>(stage.scene(), room, Callback<>{}); };
}

// As the map finds the store after a battle in that room.
void comeBackFrom(TestStage& stage, const std::string& room, int stars) {
    // The empty scene covers the map while the store changes, and popping it makes the map come
    // back to the new state. The frame in between lets the push take effect first.
    the<DungeonData>().setCurRoomId(room);
    the<Director>().push(make<Scene>());
    stage.frame();
    const Json progress = the<DungeonData>().getUsrDungeonInfo();
    // Only this room's record is replaced by the new stars; the rest of the progress is carried
    // over.
    the<DungeonData>().setUsrDungeonInfo(
        progress.with("dungeon_info", progress["dungeon_info"].with(room, Json{{"star", stars}})));
    the<Director>().pop(stage.scene());
}

// Waits up to 20 times 0.5, so 10 in all, for the pointer to come, and then taps the target it is
// expected to show. A missing pointer ends only this helper; the message names the target that was
// waited for.
void followPointer(TestStage& stage, std::string_view target) {
    for (int waits = 0; waits < 20 && !stage.isOpen<TouchTint>(); ++waits) stage.wait(0.5);
    ASSERT_TRUE(stage.isOpen<TouchTint>()) << "no pointer before " << target;
    stage.wait(0.5).tap(target).settle();
}

}  // namespace

SCREENS(Campaign) {
    const auto map = [](TestStage& stage) { openMap(stage); };
    // Unlike the detail rows, the map rows name btnBack as their way out, since the map is a scene
    // of its own.
    const auto elite = [](TestStage& stage) {
        openMap(stage);
        stage.tap("btnElite");
    };
    // Reaches the result by really sweeping 6_11 from its detail, so it needs a player with stars
    // in that room.
    const auto swept = [](TestStage& stage) {
        detailOf("6_11")(stage);
        stage.settle().tap("btnSaoDangReset").settle();
    };
    return {{.name = "MapFirstFloor", .reach = map, .wayOut = "btnBack", .player = account().room("1_3")},
            {.name = "Map", .reach = map, .wayOut = "btnBack", .player = veteran()},
            {.name = "MapElite", .reach = elite, .wayOut = "btnBack", .player = veteran()},
            {.name = "Room", .reach = detailOf("6_2"), .player = veteran()},
            {.name = "EliteRoom", .reach = detailOf("6_11"), .player = veteran()},
            {.name = "SweepResult", .reach = swept, .player = veteran()},
            {.name = "StarChests",
             .reach = [](TestStage& stage) { open<FullStarAward>(stage.scene(), 6); },
             .player = veteran()}};
}

TEST(CampaignMap, ItsStripsTurnTogetherAndNoFurtherThanThePlayerHasCome) {
    TestStage stage{account().room("3_2")};
    const DungeonScene& map = openMap(stage);
    // He has come to floor 3, so a further page and the room after his own are both refused with a
    // toast.
    stage.tap("btnRight").settle();
    EXPECT_TRUE(stage.toasted(getLanText("ComPageVPlease")));
    stage.tap("room3_3").settle();
    // The expected text comes from checkLock(), so screen and rule are held to the same reason.
    EXPECT_TRUE(stage.toasted(the<DungeonData>().checkLock("3_3").message));

    // A drag to the right turns one page back, from 3 to 2, and must not count as a tap on the
    // room beneath it.
    stage.drag({300, 150}, {700, 150}).wait(0.5);
    EXPECT_FALSE(stage.isOpen<DungeonInfoLayer>());
    EXPECT_EQ(map.floor(), 2);
    // On the elite side, left stops at floor 2.
    stage.tap("btnElite").wait(0.5).tap("btnLeft").wait(0.5);
    EXPECT_EQ(map.floor(), 2) << "the first floor has no elite side";
    // The normal side does go on to floor 1, where the elite button and the left arrow are hidden.
    stage.tap("btnNormal").wait(0.5).tap("btnLeft").wait(0.5);
    EXPECT_FALSE(stage.shows("btnElite") || stage.shows("btnLeft"));
    stage.tap("room1_4").settle();
    EXPECT_EQ(stage.text("bg_01/title"), "1-4 Qingzhou Road");
}

TEST(CampaignMap, TheEliteSideOpensWhereItCanBeFoughtAndTheOtherWhereHeWas) {
    TestStage stage{account().room("4_2").with(starred("3_3", 1)).with(starred("3_6", 1)).with(starred("3_10", 2))};
    const DungeonScene& map = openMap(stage);
    // Returns the floor after the page has had time to turn, so each line below reads as one press
    // and its outcome.
    const auto floorAfter = [&](const char* button) {
        stage.tap(button).wait(0.5);
        return map.floor();
    };
    EXPECT_EQ(map.floor(), 4);
    // The elite side opens on floor 2 although he stands on 4, and switching straight back returns
    // him to 4.
    EXPECT_EQ(floorAfter("btnElite"), 2);
    EXPECT_EQ(floorAfter("btnNormal"), 4);
    // Only brings the elite side back to floor 2; from there one page to the right gives 3, and
    // the normal side then keeps that 3 instead of going back to 4.
    floorAfter("btnElite");
    EXPECT_EQ(floorAfter("btnRight"), 3);
    EXPECT_EQ(floorAfter("btnNormal"), 3) << "he has turned a page";
}

TEST(CampaignMap, MovesOnOnceAfterAFloorsLastRoom) {
    TestStage stage{account().room("2_10")};
    const DungeonScene& map = openMap(stage);
    // The first win in the floor's last room brings something to read, moves the map on to floor 3
    // and announces the elite room.
    comeBackFrom(stage, "2_10", 3);
    EXPECT_TRUE(readOn(stage));
    EXPECT_EQ(map.floor(), 3);
    EXPECT_TRUE(stage.toasted("Elite 2-3 Tyrant's Feast is open!"));

    // The same win again has nothing new to tell, so the map stays with the room's own floor, 2.
    comeBackFrom(stage, "2_10", 3);
    EXPECT_FALSE(readOn(stage));
    EXPECT_EQ(map.floor(), 2);
}

TEST(CampaignMap, TellsOfTheBossRoomWhenTheLastEliteRoomHasItsStars) {
    TestStage stage{account().room("3_1").with(starred("2_11", 3))};
    openMap(stage);
    // 2_11 already has its three stars. Comparing the toast with the room checks both ways:
    // nothing after 2_12, and the announcement after 2_13.
    for (const std::string room : {"2_12", "2_13"}) {
        comeBackFrom(stage, room, 3);
        readOn(stage);
        EXPECT_EQ(stage.toasted("Boss 2 Li Jue's Fury awaits you!"), room == "2_13");
    }
}

TEST(CampaignMap, AJumpOpensItsRoomCountsTheWantedThingAndLeadsBack) {
    TestStage stage{veteran()
                        .with(starred("3_14", 3))
                        .with(starred("3_11", 3))
                        .with(starred("3_12", 3))
                        .with(starred("3_13", 3))
                        .stuff("41_card_patch", 3)};
    // Kept to check by address that the way back leads to this same scene and not to a new one.
    const Scene* home = &stage.scene();
    the<JumpFunc>().jumpToDungeon("3_14", 10, "Back", "41_card_patch");
    EXPECT_FALSE(readOn(stage));
    // Casting to a reference throws if the jump has led to some other scene. The jump must also be
    // used up, so that it doesn't fire again.
    const auto& map = dynamic_cast<DungeonScene&>(stage.scene());
    EXPECT_TRUE(map.floor() == 3 && !map.showsNormalRooms() && !the<JumpFunc>().willJump());

    stage.tap("btnSaoDang").settle();
    // More than one icon may show this shard, so the amounts are gathered and the last is checked:
    // 3 were owned and one sweep makes 4.
    std::vector<int64_t> shown;
    for (const ComStuffHead* icon : stage.all<ComStuffHead>())
        if (icon->stuffInfo().myId_ == "41_card_patch") shown.push_back(icon->num());
    EXPECT_EQ(shown.back(), 4);
    EXPECT_EQ(stage.text("btnConfirm"), "Back");
    stage.tap("btnConfirm").settle();
    EXPECT_EQ(&stage.scene(), home);
    // The name for the way back is cleared, or a later visit to the map would still offer it.
    EXPECT_FALSE(the<JumpFunc>().fromName);
}

TEST(RoomDetail, SaysWhyItDoesNotSweep) {
    struct Case {
        TestAccount player;
        std::string room, button, toast;
    };
    const Case cases[]{{account().room("2_2"), "1_1", "btnSaoDang", "DungeonInfoTip1"},
                       {veteran().stuff("ticket", 0), "6_2", "btnSaoDang", "DungeonInfoTip9"},
                       {veteran(), "6_7", "btnSaoDangReset", "DungeonInfoTip8"},
                       {veteran(), "6_12", "btnSaoDangReset", "DungeonInfoTip9"}};
    // A fresh stage for each case keeps the toasts and requests of one from counting for the next.
    for (const Case& one : cases) {
        TestStage stage{one.player};
        detailOf(one.room)(stage);
        stage.settle().tap(one.button).settle();
        EXPECT_TRUE(stage.toasted(getLanText(one.toast))) << one.room;
        // The reason alone isn't enough: no sweep may have been sent to the server either.
        EXPECT_FALSE(stage.lastSent(Req::DungeonClear).exists());
    }
}

TEST(RoomDetail, TheTickAsksForFiveAndTheResultSaysHowManyWereDone) {
    // Three tickets against five wished for: the request still says 5, the server does 3, and the
    // result has to report the 3.
    TestStage stage{veteran().stuff("ticket", 3)};
    detailOf("6_2")(stage);
    stage.settle().tap("btnTip").tap("btnSaoDangReset").settle();
    EXPECT_EQ(stage.lastSent(Req::DungeonClear)["times"], Json(5));
    EXPECT_EQ(stage.text("getText"), "3 sweeps brought");
    EXPECT_EQ(stage.text("costNum"), "5");
    stage.tap("btnConfirm").settle();
    EXPECT_FALSE(stage.isOpen<DungeonInfoLayer>());
}

TEST(RoomDetail, AnEliteRoomWithoutFightsOffersOnlyItsReset) {
    TestStage stage{veteran().vip(5).with(foughtToday("6_11", 5))};
    detailOf("6_11")(stage);
    stage.settle();
    EXPECT_FALSE(stage.shows("btnFight") || stage.shows("btnSaoDang"));
    // The price is read from the button, so the test follows the rules if they change.
    const int64_t price = std::stoll(stage.text("costNum2"));
    // Empties the stamina on the player's side only and keeps the old value. With none left, the
    // reset button has to offer stamina before it takes any coins.
    const int64_t stamina = std::exchange(user().stamina_, 0);
    stage.tap("btnSaoDangReset").settle();
    EXPECT_EQ(stage.text("title"), getLanText("BuyStaminaTitle")) << "for fights that he couldn't begin";
    stage.tap("closeBtnNode").settle();
    // Put back before the second tap, which now gets as far as the question about the price.
    user().stamina_ = stamina;
    stage.tap("btnSaoDangReset").settle().tap("rightBtnNode").settle();
    EXPECT_EQ(stage.savedCount("coin"), 500 - price);
    EXPECT_EQ(stage.text("timesLabel"), "Fights left: 5/5");
    EXPECT_TRUE(stage.shows("btnFight"));
}

// Also where its last sweep is shown.
TEST(RoomDetail, ShowsAResetWhoseAnswerWasLostOnceTheNextIsRefused) {
    // Without a sweep all five fights are used up beforehand. With one, four are, and the sweep
    // uses the fifth, so both ways arrive at 0/5.
    for (const bool swept : {false, true}) {
        SCOPED_TRACE(swept);
        TestStage stage{veteran().vip(5).with(foughtToday("6_11", swept ? 4 : 5))};
        detailOf("6_11")(stage);
        stage.settle();
        if (swept) stage.tap("btnSaoDang").settle().tap("btnSaoDang").wait(1);  // a double tap sweeps once
        EXPECT_EQ(stage.text("timesLabel"), "Fights left: 0/5");
        // The sweep's result covers the detail and has its own button for the reset, hence the two
        // names.
        const auto reset = [&] { stage.tap(swept ? "btnSaoDang" : "btnSaoDangReset").settle().tap("rightBtnNode"); };
        loseAnswer(stage, Req::BuyResetRoom, reset);
        // Read after the reset whose answer was lost, so the payment is already in it. An
        // unchanged amount after the second try means that he paid once.
        const int64_t coin = stage.savedCount("coin");
        reset();
        stage.settle().wait(0.1);
        EXPECT_EQ(stage.text("timesLabel"), "Fights left: 5/5");
        EXPECT_EQ(stage.savedCount("coin"), coin);
        // The refusal makes the screen ask for the true state, and once is enough. Counting takes
        // the sent requests out of the stage.
        EXPECT_EQ(std::ranges::count(stage.takeSent(), Req::DungeonInfo, &TestStage::Sent::request), 1);
        // The result of the sweep stays open where there was one, and the detail offers the fight
        // again where there was none.
        EXPECT_EQ(stage.isOpen<SaoDangResult>(), swept);
        EXPECT_TRUE(swept || stage.shows("btnFight"));
    }
}

TEST(RoomDetail, HasItsFightsBackAtMidnight) {
    TestStage stage{veteran().with(foughtToday("6_11", 5))};
    detailOf("6_11")(stage);
    stage.settle();
    EXPECT_FALSE(stage.shows("btnFight"));
    // A whole day is added, so midnight is passed whatever the hour at which the test starts.
    stage.clock().played += double(Calendar::day);
    RequestTarget touch;  // the first one of the new day asks
    touch.send(Req::NewDayInfo);
    stage.settle().wait(0.1);
    EXPECT_EQ(stage.text("timesLabel"), "Fights left: 5/5");
    EXPECT_TRUE(stage.shows("btnFight"));
}

TEST(StarChests, OpenOnTheFirstThatIsLeftAndLoop) {
    TestStage stage{account().room("2_8")};
    stage.open<FullStarAward>(2);
    // Having come to 2_8, he has the seven rooms before it with three stars each, which makes 21.
    // The first chest asks for 15 and is still unclaimed.
    EXPECT_EQ(stage.text("starNum"), "21/15");
    stage.tap("btnRecieve").settle();
    // After the claim the popup moves on to the chest for 30, which 21 stars don't reach, so the
    // next tap only brings a toast.
    EXPECT_EQ(stage.text("starNum"), "21/30");
    stage.wait(0.3).tap("btnRecieve").settle();
    EXPECT_TRUE(stage.toasted(getLanText("DungeonFCellTip2")));
    // Two steps on from the second chest lead round to the first, so the ring holds three. That
    // one is marked as taken and has no button.
    stage.tap("btnRight").wait(0.4).tap("btnRight").wait(0.4);
    EXPECT_TRUE(stage.shows("isHave") && !stage.shows("btnRecieve"));
}

TEST(StarChests, TheirButtonFollowsAClaimThatIsAnsweredAfterThePopupHasGone) {
    TestStage stage{account().room("2_8")};
    openMap(stage);
    // Finds the cell by the number on its label. The assertion guards against null, and against a
    // chest that had nothing to claim to begin with.
    const FloorCell* floor = nullptr;
    for (const FloorCell* cell : stage.all<FloorCell>())
        if (cell->ui().get<Label>("floorNumber").text() == "2") floor = cell;
    ASSERT_TRUE(floor && floor->ui().get("isOkSp").visible);
    stage.tap(floor->ui().get("awardBtn")).settle().wait(0.2);
    // The answer takes 2, and the popup is closed at once, so the cell on the map has to learn of
    // the claim by itself.
    stage.fail(Req::DungeonGetWorldAward, Fault::late(2));
    stage.tap("btnRecieve").tap("closeBtnNode").wait(2.5).settle();
    EXPECT_FALSE(floor->ui().get("isOkSp").visible);
}

TEST(CampaignGuides, TheTicketGuideEndsWithTheFirstSweep) {
    TestStage stage{account().room("3_8").stuff("ticket", 5)};
    // The interlude is shown and read first, so that it doesn't stand in the guide's way on the
    // map.
    ComFunc::showDungeonInterlude();
    readOn(stage);
    NewbieDialog::setOpenStep("3_7");
    NewbieDialog::setMyOpenStep(1);
    the<Director>().push(makeDungeonScene());
    // The pointer leads from the room to the sweep and on to its confirmation. One ticket of the
    // five is spent, and the guide is over.
    for (const char* target : {"room3_7", "btnSaoDangReset", "btnConfirm"}) followPointer(stage, target);
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
    EXPECT_EQ(stage.savedCount("ticket"), 4);
}

TEST(CampaignGuides, TheEliteGuideEndsWithItsPictureAndLeavesTheMapFree) {
    TestStage stage{account().room("3_2")};
    ComFunc::showDungeonInterlude();
    readOn(stage);
    NewbieDialog::setOpenStep("3_1");
    NewbieDialog::setMyOpenStep(1);
    const DungeonScene& map = openMap(stage);
    // Several tries, because a tap may come before the guide lets it through. The loop ends as
    // soon as the elite side shows, and at the latest after four taps.
    for (int taps = 0; taps < 4 && map.showsNormalRooms(); ++taps) stage.wait(1).tap("btnElite");
    EXPECT_FALSE(map.showsNormalRooms());
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
}

TEST(CampaignGuides, TheTutorialTurnsBackToTheFirstChest) {
    TestStage stage{account().room("2_1").coin(0).inTutorial(11)};
    ComFunc::showDungeonInterlude();
    readOn(stage);
    NewbieDialog::setMyStep(1);
    the<Director>().push(makeDungeonScene());
    // He has come to floor 2 while the chest is on floor 1, so the pointer's first target is the
    // left arrow.
    followPointer(stage, "btnLeft");
    // The chest's button is fetched from where the guide has parked it, since it has no name to
    // tap by here. He began with 0 coins, so the 30 at the end come from the chest.
    stage.wait(1).tap(*NewbieDialog::newBieBtn(NewbieDialog::Parked::FloorCellBtn)).settle();
    followPointer(stage, "btnRecieve");
    EXPECT_EQ(stage.savedCount("coin"), 30);
}
