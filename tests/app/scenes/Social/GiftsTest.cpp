/*
 * Sends gifts and eggs to another player and shows the records of those given and received. The
 * two senders are opened straight on the scene with a fixed receiver. The promised actions read
 * price and effect from the card before the tap and leave the saved account to be compared with
 * them. The tests at the end cover the free flower, the change of day and a client that knows less
 * than the server.
 */
#include <gmock/gmock.h>

#include "app/Language/Language.h"
#include "app/Openers/Players.h"
#include "app/PromisedAction.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "rules/Calendar.h"
#include "rules/social/Gifts.h"
#include "server/Call.h"
#include "server/families/social/Gifts.h"

using namespace testing;
using Language::getLanText;

namespace {

constexpr char receiver[] = "900030";
// The uid has to be the receiver's, because the tests look up popularity and today's turns under
// that same number.
const Json player{{"uid", receiver}, {"name", "Song Jiang"}, {"leader_id", "1_leader"}};

void reachGifts(TestStage& stage) {
    openGiftSender(stage.scene(), player);
    stage.settle();
}

void reachEggs(TestStage& stage) {
    openEggSender(stage.scene(), player);
    stage.settle();
}

int64_t popularityOf(TestStage& stage, std::string_view uid) {
    // Popularity is kept with the area and not in the sender's account, so it is read from the
    // server's world instead of from savedAccount.
    return stage.server().withWorld(
        [&](World& world) { return amountIn(world.accounts.area("1").state<Popularity>().of, uid); });
}

TestAccount generous() {
    return account().lv(60).gold(50'000).coin(1000).vip(5);
}

}  // namespace

SCREENS(Gifts) {
    const TestAccount noted = account().full().with([](Account& me) {
        GiftRecords& records = me.state<GiftRecords>();
        // One gift of each kind goes both ways, at times that differ: kind 3 was received 12000
        // and sent 27000 before caughtUpTo. The lists therefore run from the newest to the oldest,
        // the order in which sent.front() is the latest gift.
        for (int id = 1; id <= SocialGift::kinds; ++id) {
            records.received.push_back({receiver, me.uid, id, me.caughtUpTo - id * 4000});
            records.sent.push_back({me.uid, "900070", id, me.caughtUpTo - id * 9000});
        }
    });
    const auto records = [](std::string tab) {
        return [tab](TestStage& stage) {
            FromCity::giftRecords(stage.scene(), {});
            stage.settle();
            // An empty name leaves the records on the tab they open with.
            if (!tab.empty()) stage.tap(tab);
        };
    };
    return {{.name = "GiftSender", .reach = reachGifts, .player = generous()},
            {.name = "GiftSenderSpent", .reach = reachGifts, .player = generous().with([](Account& me) {
                 me.property.gift.left_gift_times = 0;
             })},
            {.name = "EggSender", .reach = reachEggs, .player = generous()},
            {.name = "GiftRecords", .reach = records(""), .player = noted},
            {.name = "GiftRecordsEggs", .reach = records("make_trouble"), .player = noted},
            {.name = "GiftRecordsSent", .reach = records("has_send"), .player = noted},
            {.name = "GiftRecordsNone", .reach = records("flower")}};
}

ACTIONS(Gift) {
    const auto sending = [](int id, const char* price) {
        // Both senders number their cards from 1, so the ids wrap after three: id 2 is offer2 on
        // its screen, and id 5 is offer2 among the eggs.
        const std::string card = "offer" + std::to_string((id - 1) % 3 + 1);
        const bool isEgg = id >= SocialGift::firstEgg;
        PromisedAction action{.name = "Number" + std::to_string(id),
                              .player = generous(),
                              .reach = isEgg ? reachEggs : reachGifts,
                              .promise =
                                  [=](TestStage& stage) {
                                      // The price is taken from the card and not written down
                                      // here, so what the player is shown must be what he pays.
                                      // The stamina is added for gifts alone, and an egg that
                                      // yielded some would break the promise.
                                      Amounts change{{price, -shownNumber(stage, card + "/price")}};
                                      if (!isEgg) change["stamina"] = shownNumber(stage, card + "/effect");
                                      return change;
                                  },
                              .act = [=](TestStage& stage) { stage.tap(card + "/btnNode"); },
                              .request = Req::GiftGiveGift,
                              .outcome =
                                  [=](TestStage& stage) {
                                      const Account me = stage.savedAccount();
                                      EXPECT_EQ(me.state<GiftRecords>().sent.front().id, id);
                                      // An egg leaves the ten gifts of the day untouched, while a
                                      // gift or a flower takes one of them.
                                      EXPECT_EQ(me.property.gift.left_gift_times, isEgg ? 10 : 9);
                                      // This checks both ways: a gift must raise the receiver's
                                      // popularity and an egg must not.
                                      EXPECT_EQ(popularityOf(stage, receiver) > 0, !isEgg);
                                  },
                              .hindrances = {{"the feature is closed",
                                              [](Account& me, const Content&) { me.property.next_guide_step = 20; }}}};
        // Ids 3 and 6, the third card of either sender, also ask for a VIP level. The generous
        // player has 5, and 1 is too low.
        if (id % 3 == 0)
            action.hindrances.push_back(
                {"the VIP level is too low", [](Account& me, const Content&) { me.vipLv = 1; }});
        // The limits of the day are tried for the ids below the flower. The flower can still be
        // given to a player who has had his gift, as the tests below show.
        if (id < SocialGift::flower) {
            action.hindrances.push_back(
                {"none is left today", [](Account& me, const Content&) { me.property.gift.left_gift_times = 0; }});
            action.hindrances.push_back({"that player has had his today", [](Account& me, const Content&) {
                                             me.state<GiftRecords>().turns = {receiver};
                                         }});
        }
        return action;
    };
    return {sending(1, "gold"), sending(2, "coin"), sending(3, "coin"),
            sending(4, "coin"), sending(5, "coin"), sending(6, "coin")};
}

TEST(GiftSender, GivesOneFlowerADayForNothingAndMoreForNoYield) {
    TestStage stage{generous().coin(100).vip(7)};
    reachGifts(stage);
    EXPECT_EQ(stage.text("offer3/free"), getLanText("RGiftTip8", 7));
    // The first flower is free, so all 100 coins are still there. It also uses up the receiver's
    // turn, which takes the button off offer1.
    stage.tap("offer3/btnNode").settle();
    EXPECT_EQ(stage.savedCount("coin"), 100);
    EXPECT_FALSE(stage.shows("offer1/btnNode"));
    EXPECT_EQ(shownNumber(stage, "offer3/price"), 100);

    // Both are read after the free flower, so the comparison below measures the paid one alone:
    // 100 coins gone, 60 popularity more and no stamina.
    const int64_t stamina = stage.savedCount("stamina"), popular = popularityOf(stage, receiver);
    stage.tap("offer3/btnNode").settle();
    EXPECT_EQ(stage.savedCount("coin"), 0);
    EXPECT_EQ(stage.savedCount("stamina"), stamina);
    EXPECT_EQ(popularityOf(stage, receiver), popular + 60);
}

TEST(GiftSender, OffersTheNewDaysGiftsWhenMidnightFindsItOpen) {
    TestStage stage{generous().with([](Account& me) { me.state<GiftRecords>().turns = {receiver}; })};
    reachGifts(stage);
    // The receiver's turn is already taken when the sender opens, so the button can come back
    // through the new day alone.
    EXPECT_FALSE(stage.shows("offer1/btnNode"));
    stage.clock().played += double(Calendar::day);
    RequestTarget touch;  // the first one of the new day asks
    touch.send(Req::NewDayInfo);
    stage.settle().wait(0.1).settle();
    EXPECT_TRUE(stage.shows("offer1/btnNode"));
}

TEST(GiftSender, OffersNoSecondGiftWhateverTheLineDoes) {
    for (const bool isAnswered : {true, false}) {
        TestStage stage{generous()};
        reachGifts(stage);
        if (isAnswered) {
            // Set after the sender has opened, so it is a later asking for the receiver's state
            // that is refused, and the sender has to do without that answer.
            stage.fail(Req::GiftOtherGiftInfo, Fault::refuse(5));
        } else {
            stage.server().withWorld([](World& world) {
                Account me = world.accounts.byUid().begin()->second;
                // Here the turn is taken on the server while the open sender still offers the
                // gift. The account is a copy, and without keep the change would be lost.
                me.state<GiftRecords>().turns = {receiver};
                world.accounts.keep(me);
            });
        }
        stage.tap("offer1/btnNode").settle().wait(3);
        EXPECT_FALSE(stage.shows("offer1/btnNode"));
        // The flower has to stay on offer, so hiding all the cards would not do.
        EXPECT_TRUE(stage.shows("offer3/btnNode"));
    }
}
