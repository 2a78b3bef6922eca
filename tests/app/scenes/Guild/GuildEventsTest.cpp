/*
 * Plays the guild's prayers, red packets and dragon pulse on a test stage, tapping nodes by name
 * and then comparing what is shown with what the server has saved. A tap leads to a request, the
 * server changes its world, and the answer updates the client's singletons and the open page;
 * settle and wait give that chain time to finish. Some tests edit the server's world or the
 * client's user directly to reach a state quickly. An edit on the server reaches the client only
 * with a later answer, so such tests ask again or let time pass before they check.
 */
#include "app/Common/Prompts/JumpFunction.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Player/User.h"
#include "app/Language/Language.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Openers/GuildHall.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Guild/GuildStage.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildListLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongArmature.h"
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongPopups.h"
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongScoreLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tripod/MyUnTripodLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tripod/MyUnTripodOrderLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagSendNode.h"
#include "engine/base/Format.h"
#include "rules/Calendar.h"
#include "rules/guild/DragonPulse.h"
#include "server/families/guild/DragonField.h"
#include "server/families/guild/RedPackets.h"

using namespace testing;

namespace {

// What the player has done for his guild today.
Amounts deedsOfToday(TestStage& stage) {
    // The saved account tells which area and guild to look in. The member found there is
    // dereferenced without a test, so the player must belong to that guild. The deeds are returned
    // as a copy and do not follow later changes; call this again after each step.
    const Account player = stage.savedAccount();
    return stage.server().withWorld([&](World& world) {
        return world.accounts.area(player.areaId)
            .state<GuildsOfArea>()
            .of[player.property.guild_id]
            .find(player.uid)
            ->today;
    });
}

// Enters the guild, then sends the one request the layer needs, and only then opens it. It does
// not settle, so callers do that themselves before they read the page.
template <class T>
void openAfter(TestStage& stage, Request request) {
    GuildSender(stage).ask(Req::GuildEnterGuild);
    GuildSender(stage).ask(request);
    open<T>(stage.scene());
}

void enterDragonPulse(TestStage& stage) {
    GuildSender(stage).ask(Req::GuildEnterGuild);
    GuildSender(stage).ask(Req::GuildMyLoongSystem);
    the<Director>().push(FromHall::dragonPulse({}));
    stage.settle();
}

// Each monster of the field hides one.
void findABox(TestStage& stage) {
    // The content is changed before the dragon pulse is entered, so that the field is asked for
    // with the new rows in place.
    stage.server().withWorld([](World& world) {
        Json dragon = world.content.own("dragon"), kinds = dragon["kinds"];
        // The loop walks the untouched rows of dragon while the altered ones gather in kinds, so
        // nothing is changed under the iteration.
        for (const auto& [kind, row] : dragon["kinds"].members()) kinds = kinds.with(kind, row.with("box", 100));
        world.content.replaceOwn("dragon", dragon.with("kinds", kinds));
    });
    enterDragonPulse(stage);
    // The node's name is made from the monster's position: a monster at 12 is tapped at
    // "place12/touch". The field must hold at least one monster.
    stage.tap(formatText("place%d/touch", the<LoongData>().getLoongInfo().current_monster.at(0).pos)).settle();
    stage.tap("btnSure").settle();
    stage.takeSent();
}

}  // namespace

TEST(GuildEvents, APrayerIsSaidOnce) {
    // The count has to be exactly 1 on the server, so a prayer sent again along the way must not
    // be counted as a second one.
    walkOnABadLine({.player = account().full(),
                    .steps = {{[](TestStage& stage) { openAfter<MyUnTripodLayer>(stage, Req::GuildMyGuildTripod); }},
                              {[](TestStage& stage) { stage.tap("killFlash"); }},
                              {[](TestStage& stage) { stage.tap("prayNode"); }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_TRUE(stage.isOpen<MyUnTripodResultLayer>());
                        EXPECT_EQ(amountIn(deedsOfToday(stage), "pray"), 1);
                    }});
}

TEST(GuildEvents, APrayerIsSaidOnceItsDiceHaveFallen) {
    TestStage stage{account().full()};
    openAfter<MyUnTripodLayer>(stage, Req::GuildMyGuildTripod);
    // The second tap comes half a second after the first, while the server has still counted no
    // prayer. The count of 1 at the end shows that this tap added nothing.
    stage.settle().tap("prayNode").wait(0.5).tap("prayNode");
    EXPECT_EQ(amountIn(deedsOfToday(stage), "pray"), 0);
    stage.wait(3).settle();
    EXPECT_EQ(amountIn(deedsOfToday(stage), "pray"), 1);
    EXPECT_TRUE(stage.isOpen<MyUnTripodResultLayer>());
}

TEST(GuildEvents, NobodyLeavesBeforeHisPrayerIsAnsweredAndMidnightBringsHimMore) {
    TestStage stage{account().full()};
    openAfter<MyUnTripodLayer>(stage, Req::GuildMyGuildTripod);
    const int64_t prayers = shownNumber(stage, "textNum4");
    // The delay keeps the prayer unanswered while closeNode is tapped. One frame later the layer
    // must still be there, and the wait of 2 then outlasts the delay.
    stage.fail(Req::GuildPray, Fault::late(1));
    stage.settle().tap("killFlash").tap("prayNode").wait(0.1).tap("closeNode").frame();
    ASSERT_TRUE(stage.isOpen<MyUnTripodLayer>());
    stage.wait(2).settle().tap("btnNode2").settle();
    EXPECT_EQ(shownNumber(stage, "textNum4"), prayers - 1);
    passMidnight(stage);
    // The number went from prayers to prayers - 1 with the one prayer said, and the new day has to
    // bring it back to where it began.
    EXPECT_EQ(shownNumber(stage, "textNum4"), prayers);
}

TEST(GuildEvents, ALateAnswerIsDrawnOnNoOtherRanking) {
    TestStage stage{account().full()};
    GuildSender(stage).ask(Req::GuildPray);
    openAfter<MyUnTripodOrderLayer>(stage, Req::GuildAllPrayTop);
    const std::string own = stage.settle().text("myName");
    // Only the day's ranking is slow. The player goes there and straight back, so its answer
    // arrives when the first ranking is showing again, and the name line must keep the text
    // remembered in own.
    stage.fail(Req::GuildDayPrayTop, Fault::late(1));
    stage.tap("todayNode").tap("backNode").wait(2).settle();
    EXPECT_EQ(stage.text("myName"), own);
}

TEST(GuildEvents, PrayersAreSoldUpToTheDaysLimit) {
    // Two purchases are already on the account, so the one made here is the third and goes
    // through; the next tap gets a message and no dialog.
    TestStage stage{account().full().vip(4).with([](Account& player) { player.today["buy_pray_times"] = 2; })};
    openAfter<MyUnTripodLayer>(stage, Req::GuildMyGuildTripod);
    // Takes away the requests sent while the layer was opening, so that the count below covers the
    // purchase alone.
    stage.takeSent();
    stage.settle().tap("addBtnNode").settle().tap("rightBtnNode").settle();
    EXPECT_EQ(stage.takeSent().size(), 1u);
    stage.tap("addBtnNode").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("UnTriTip2")));
    EXPECT_FALSE(stage.shows("rightBtnNode"));
}

TEST(GuildEvents, APacketIsSentOnceAndShared) {
    // The packet costs 100 of the 1000 coins. Paying twice would leave 800, so 900 proves a single
    // payment.
    walkOnABadLine({.player = account().full().vip(6).coin(1000),
                    .steps = {{[](TestStage& stage) { openAfter<UnRedBagLayer>(stage, Req::GuildMyRedEnvelope); }},
                              {[](TestStage& stage) { stage.tap("class1").settle().tap("tier1/btnNode"); }}},
                    .arrived = [](TestStage& stage) { EXPECT_EQ(stage.savedCount("coin"), 900); }});
}

TEST(GuildEvents, WhoMaySendNoPacketLearnsWhichVipLevelMay) {
    TestStage stage{account().full().vip(1)};
    openAfter<UnRedBagLayer>(stage, Req::GuildMyRedEnvelope);
    stage.settle().tap("class1").settle();
    EXPECT_TRUE(stage.toasted("VIP 2 can send more."));
    // Raises the level in the client's user only, which is enough to get past the first message to
    // the choice of tiers. The second tier then names its own level, 4.
    user().viplv_ = 2;
    stage.tap("class1").settle().tap("tier2/btnNode").settle();
    EXPECT_EQ(stage.text("myContent"), "That takes VIP 4.");
}

TEST(GuildEvents, APacketIsOfferedOnlyFromTheDayAfterAChangeOfGuilds) {
    TestStage stage{account().full().vip(6)};
    openAfter<UnRedBagLayer>(stage, Req::GuildMyRedEnvelope);
    stage.settle();
    // Changed by hand after the page has settled, so the tap meets a page that was opened while
    // packets were still allowed.
    user().can_join_guild_active_ = false;
    stage.tap("class1");
    EXPECT_TRUE(stage.toasted(Language::getLanText("UnRedBagTip5")));
    EXPECT_FALSE(stage.isOpen<UnRedBagSelectNode>());
}

TEST(GuildEvents, APacketThatComesMeanwhileLiesOnTheOpenPage) {
    TestStage stage{account().full()};
    openAfter<UnRedBagLayer>(stage, Req::GuildMyRedEnvelope);
    stage.settle().tap("tab2").settle();
    the<TeamHttpComm>().doRequestBroadcast(true);
    const Account player = stage.savedAccount();
    const auto time = int64_t(stage.clock().now());
    // The area is held in a local variable and handed back with keep at the end, so the packet has
    // to be added before that call.
    stage.server().withWorld([&](World& world) {
        Area area = world.accounts.area(player.areaId);
        // The packet is dated one second after the present. Its three shares are the 3 in the
        // "3/10" looked for below.
        area.state<GuildsOfArea>().of[player.property.guild_id].state<RedPackets>().packets["999"] = {
            .type = "coin_1", .sender = player.uid, .time = time + 1, .shares = {7, 7, 7}};
        world.accounts.keep(area);
    });
    // Nothing is tapped from here on, so the open page has to pick up the new packet by itself
    // within this wait.
    stage.wait(6).settle();
    EXPECT_TRUE(std::ranges::count(stage.all<Label>(), "3/10", [](const Label* label) { return label->text(); }));
}

TEST(GuildEvents, MidnightBringsPacketsToWhoeverSendsThem) {
    TestStage stage{account().full().vip(6).coin(1000)};
    openAfter<UnRedBagLayer>(stage, Req::GuildMyRedEnvelope);
    // Remembers the number before anything is sent. It must differ after one packet and be the
    // same again after midnight.
    const std::string all = stage.settle().text("sendNum");
    stage.tap("class1").settle().tap("tier1/btnNode").settle();
    EXPECT_NE(stage.text("sendNum"), all);
    passMidnight(stage);
    EXPECT_EQ(stage.text("sendNum"), all);
}

TEST(GuildEvents, AJumpThatEndsAtTheListOfGuildsWantsNothingMore) {
    CityStage stage{guildSeeker()};
    ComFunc::jumpFunction("guild", {}, "guild_gg");
    stage.settle();
    EXPECT_TRUE(stage.isOpen<UNListLayer>());
    // The target of the jump is kept while the list is open and has to be cleared when the list
    // closes, or it would outlast the jump it belonged to.
    EXPECT_EQ(the<JumpFunc>().KindDoGo, "guild_gg");
    stage.tap("closeBtnNode").settle();
    EXPECT_EQ(the<JumpFunc>().KindDoGo, "");
}

TEST(GuildEvents, AMonsterFallsToATapAndGoesOnlyOnce) {
    TestStage stage{account().full()};
    enterDragonPulse(stage);
    const LoongData& pulse = the<LoongData>();
    // The first monster is read just below, which needs a field that is not empty.
    ASSERT_FALSE(pulse.getLoongInfo().current_monster.empty());
    const size_t enemies = pulse.getLoongInfo().current_monster.size();
    // The name is built before the tap, because the monster is gone from the list afterwards and
    // index 0 would mean another one or none.
    const std::string place = formatText("place%d", pulse.getLoongInfo().current_monster[0].pos);
    stage.tap(place + "/touch").settle();
    EXPECT_EQ(pulse.getLoongInfo().current_monster.size(), enemies - 1);
    EXPECT_EQ(pulse.getLoongFightTime(), 1);
    EXPECT_TRUE(stage.shows("btnSure"));
    EXPECT_FALSE(stage.shows("dataBtn/"));
}

TEST(GuildEvents, ADragonPulseThatIsBeatenOrClosedSellsNoChallenge) {
    TestStage stage{account().full().vip(7).coin(1000)};
    enterDragonPulse(stage);
    const Account player = stage.savedAccount();
    stage.server().withWorld([&](World& world) {
        Area area = world.accounts.area(player.areaId);
        auto& field = area.state<GuildsOfArea>().of[player.property.guild_id].state<DragonField>();
        // A very high wave with no monsters left stands for a beaten dragon. The client still
        // holds the old field until it asks again below.
        field.wave = 99;
        field.monsters.clear();
        world.accounts.keep(area);
    });
    GuildSender(stage).ask(Req::GuildMyLoongSystem);
    stage.tap("btnBuy").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("LoongAllBeaten")));
    EXPECT_FALSE(stage.shows("rightBtnNode"));

    const auto now = int64_t(stage.clock().now());
    // Moves the clock by the difference between now and one hour past closing on the next day.
    // Were the closing hour 20 and the time noon, that would be 33 hours, ending at 21:00
    // tomorrow.
    stage.clock().played += double(Calendar::startOf(Calendar::dayOf(now) + 1, DragonPulse::closingHour + 1) - now);
    // Moving the clock tells the client nothing by itself, so the new day is asked for before the
    // button is tried again.
    GuildSender(stage).ask(Req::NewDayInfo);
    stage.tap("btnBuy");
    EXPECT_TRUE(stage.toasted(Language::getLanText("UnLoongTip8")));
}

TEST(GuildEvents, AnOfficerCallsTheHiddenWaveOntoTheField) {
    TestStage stage{account().full().vip(7).coin(1000)};
    enterDragonPulse(stage);
    // The field is held by reference and shows each new answer, while before is a copied number
    // that stays fixed for the comparison.
    const auto& field = the<LoongData>().getLoongInfo().current_monster;
    const size_t before = field.size();
    stage.tap("btnSee").settle();
    // The price is read ahead of the second tap, since the check needs what was asked at that
    // moment. After both taps exactly one such price is missing from the 1000 coins.
    const int64_t price = the<LoongData>().getLoongInfo().break_coin;
    stage.tap("btnSee").settle();
    EXPECT_GT(field.size(), before);
    EXPECT_EQ(stage.savedCount("coin"), 1000 - price);
    EXPECT_FALSE(stage.isOpen<SeeThroughLayer>());
    // The last part only makes sense on a full field, so the test stops here if a place is still
    // free.
    ASSERT_EQ(std::ssize(field), DragonPulse::places);
    stage.tap("btnSee").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("LoongRanksFull")));
    EXPECT_FALSE(stage.isOpen<SeeThroughLayer>());
}

TEST(GuildEvents, WhoHasSeenThroughThemOftenEnoughTodayIsNotAskedForDiamonds) {
    // The day's count is far beyond use and the player has no coins. Both would stop him, and the
    // message about the day must be the one he gets.
    const auto isSpent = [](Account& player) { player.today["loong_break_times"] = 99; };
    TestStage stage{account().full().vip(16).coin(0).with(isSpent)};
    enterDragonPulse(stage);
    stage.tap("btnSee").settle().tap("btnSee");
    EXPECT_TRUE(stage.toasted(Language::getLanText("ComFuncDayTimeOver")));
}

TEST(GuildEvents, AMonsterIsHitOnItsLegsWhenNobodyStandsInFront) {
    TestStage stage{account().full()};
    enterDragonPulse(stage);
    const auto& field = the<LoongData>().getLoongInfo().current_monster;
    // Places run in rows of nine, and the one in front has a number lower by nine. A monster at 14
    // qualifies when 5 is empty; those at 1 to 9 have nobody in front and are left out.
    const auto behind = std::ranges::find_if(field, [&](const LoongData::Monster& monster) {
        constexpr int columns = 9;
        return monster.pos > columns && !std::ranges::count(field, monster.pos - columns, &LoongData::Monster::pos);
    });
    ASSERT_NE(behind, field.end());
    // The tap goes to a point, (0, 20) in the place's own space turned into world coordinates, and
    // not to the touch node by name. One fight counted means that the point reached the monster.
    stage.tap(stage.get(formatText("place%d", behind->pos)).toWorld({0, 20})).settle();
    EXPECT_EQ(the<LoongData>().getLoongFightTime(), 1);
}

TEST(GuildEvents, AFoundBoxTakesWhatItSaysEachTime) {
    const auto openIt = [](TestStage& stage) { stage.wait(2).tap("btnOpen"); };
    // Two openings take 10 coins in all. A charge made again for the same opening would leave less
    // than 990.
    walkOnABadLine({.player = account().full().coin(1000),
                    .steps = {{findABox}, {openIt}, {openIt}},
                    .arrived = [](TestStage& stage) { EXPECT_EQ(stage.savedCount("coin"), 1000 - 10); }});
}

TEST(GuildEvents, OnlyTheWeeksScoresOfTheDragonPulseEarnAnAward) {
    TestStage stage;
    const Json guild{{"guid", "1"}, {"guild_name", "Dragonfire"}, {"score", 42}, {"member_award", {{"coin", 150}}}};
    // The same board serves all three tabs, so a difference in the award can come only from the
    // tab. An award that draws nothing has a width of 0.
    const Json board{{"top20", Json::array({guild})}, {"me", guild.with("rank", 1)}};
    stage.merge(Json{{"api_return", {{"now", board}, {"last", board}, {"history", board}}}}.dump(),
                Req::GuildsLoongTop);
    stage.open<LoongScoreLayer>();
    for (const auto& [tab, earns] : {std::pair{"tab1", true}, {"tab2", true}, {"tab3", false}}) {
        stage.tap(tab).settle();
        EXPECT_EQ(stage.get("myAward").wholeBox().size.width > 0, earns) << tab;
    }
}

TEST(GuildEvents, WhoeverLeavesAFoundBoxHasOpenedItForNothing) {
    // Both ways out must behave alike. Each gets a fresh stage, so coins and requests of the first
    // round do not count in the second.
    for (const bool byKey : {true, false}) {
        TestStage stage{account().full().coin(1000)};
        findABox(stage);
        stage.wait(1.2);
        ASSERT_TRUE(stage.isOpen<LoongBoxLayer>());
        if (byKey)
            the<Input>().backKey();
        else
            stage.tap("btnLeave");
        stage.wait(3);
        // The first attempt to leave opens the box and does not close the layer: the request has
        // gone out and the 1000 coins are untouched. Only the second attempt, after that, closes
        // it.
        EXPECT_TRUE(stage.isOpen<LoongBoxLayer>());
        EXPECT_TRUE(stage.lastSent(Req::GuildGetLoongBox).exists());
        EXPECT_EQ(stage.savedCount("coin"), 1000);
        the<Input>().backKey();
        stage.settle();
        EXPECT_FALSE(stage.isOpen<LoongBoxLayer>());
    }
}

TEST(GuildEvents, AnEmptyBoxIsOfferedNoMore) {
    TestStage stage{account()};
    for (const char* price : {"80", "null"}) {
        // The price is put in as bare text, so the first round yields the number 80 and the second
        // a JSON null, which has to hide the button.
        const std::string own = formatText(R"({"my_loong": {"50_box_coin": %s}})", price);
        stage.merge(R"({"guild": {"loong_system": )" + own + "}}", Req::GuildMyLoongSystem);
        LoongBoxLayer& box = stage.open<LoongBoxLayer>();
        // One side is made a std::string so that the characters are compared; two plain pointers
        // would compare addresses.
        EXPECT_EQ(stage.shows("btnOpen"), price == std::string("80"));
        // The box is removed and the stage settled before the next round, or the old box's button
        // could still be found.
        box.deleteMe();
        stage.settle();
    }
}

TEST(GuildEvents, NobodyLeavesTheDragonPulseBeforeHeHasSeenWhatHeWon) {
    TestStage stage{account().full()};
    enterDragonPulse(stage);
    const std::string place = formatText("place%d", the<LoongData>().getLoongInfo().current_monster.at(0).pos);
    stage.fail(Req::GuildLoongClear, Fault::late(2));
    // The way back is tapped while the fight is still unanswered. The wait of 2.5 outlasts the
    // delay of 2, and the winnings must then be on show with their button.
    stage.tap(place + "/touch").tap("btnBack").wait(2.5).settle();
    EXPECT_TRUE(stage.shows("btnSure"));
}
