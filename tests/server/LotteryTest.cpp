/*
 * Tests the raffle, in which players and made-up others buy shares until a cycle is full, a winner
 * is drawn and the next cycle opens. Each test puts its own goods and buying habits in place with
 * raffle() before the first lottery request, moves the clock into the window and then buys or
 * waits. Prizes and refunds arrive by mail, so the tests collect the mail before they count coins,
 * tokens and gold.
 */
#include "server/Events.h"
#include "server/ServerLogic.h"
#include "server/families/events/Lottery.h"
#include "server/families/player/Mailbox.h"

using testing::Each;

namespace {

class LotteryTest : public ServerLogic {
protected:
    // The area is kept in a member so that the reference stays valid after the return. The next
    // call overwrites it, so don't hold a reference or pointer across two calls.
    const Lottery& lottery() { return std::as_const(area_ = world.accounts.area("1")).state<Lottery>(); }

    // The server's own table with other goods and habits.
    void raffle(const Json& goods, double buysADay) {
        // With no buys a day the made-up players stay away, and a cycle holds just what the test's
        // own players take.
        world.content.replaceOwn("lottery", world.content.own("lottery").with(
                                                {{"goods", goods}, {"buys_a_day", buysADay}, {"largest_buy", 0}}));
    }
    Events::Window window() { return *Events::windowOf(world.content, "lottery", saved(), now); }
    // A share costs one token and 10 coins, from which the sums below follow. The goal is the
    // number of shares that fill a cycle.
    static Json good(int64_t goal) {
        return {{"name", "Gold"}, {"desc", ""}, {"award_id", "gold"}, {"award_value", 5000},
                {"goal", goal},   {"token", 1}, {"coin", 10}};
    }

private:
    Area area_;
};

}  // namespace

TEST_F(LotteryTest, EveryShareWinsEquallyOften) {
    constexpr int goal = 4;
    enrol("Watcher", account());
    raffle({{"1", good(goal)}}, 300);
    // The last second of the window: one request has to play the purchases and draws of the whole
    // period.
    now = window().end - 1;
    ask(Req::Active_LotteryInfo);

    std::vector<int64_t> wins(goal);
    int64_t cycles = 0;
    for (const auto& [id, cycle] : lottery().cycles) {
        // A cycle that is still open has no number drawn.
        if (cycle.hit == 0) continue;
        ASSERT_NE(cycle.winner(), nullptr);
        // Numbers begin at firstNumber, so the difference gives the places 0 to 3. One outside the
        // cycle makes at() throw.
        ++wins.at(size_t(cycle.hit - Lottery::firstNumber));
        ++cycles;
    }
    ASSERT_GE(cycles, 10'000);
    const double fair = double(cycles) / goal;
    // With 10,000 cycles each of the four shares should win about 2,500 times, and 2,125 to 2,875
    // would pass.
    EXPECT_THAT(wins, Each(testing::AllOf(testing::Gt(fair * 0.85), testing::Lt(fair * 1.15))));
}

TEST_F(LotteryTest, WhoComesTooLatePaysNothingAndSeesWhatIsLeft) {
    raffle({{"1", good(10)}}, 0);
    const std::string first = enrol("First", account().coin(100).stuff("lotteryToken", 10));
    const std::string second = enrol("Second", account().coin(100).stuff("lotteryToken", 10));
    now = std::max(now, window().start);
    ask(Req::Active_BuyLottery, {{"good_id", 1}, {"cnt", 7}, {"cycle", 1}});
    sender = first;
    // Only 3 of the 10 shares are left, so the order for 4 is turned down as a whole and not cut
    // to 3.
    const Json late = ask(Req::Active_BuyLottery, {{"good_id", 1}, {"cnt", 4}, {"cycle", 1}});
    EXPECT_NE(late["msgEx"].toText(), "");
    EXPECT_EQ(late["lottery_info"]["award"][0]["now_pledged"], 7);
    EXPECT_EQ(saved().countOf("coin"), 100);

    ask(Req::Active_BuyLottery, {{"good_id", 1}, {"cnt", 3}, {"cycle", 1}});
    EXPECT_EQ(saved().countOf("coin"), 70);
    EXPECT_EQ(saved().countOf("lotteryToken"), 7);
    // The purchase before filled cycle 1. An order that still names it must not slip into cycle 2,
    // which the player hasn't seen.
    const Json stale = ask(Req::Active_BuyLottery, {{"good_id", 1}, {"cnt", 3}, {"cycle", 1}});
    EXPECT_EQ(stale["lottery_info"]["award"][0]["cycle"], 2);
    EXPECT_EQ(saved().countOf("coin"), 70);

    // One of the two has won, and finds the prize in his mailbox.
    const Json details = ask(Req::Active_LotteryDetail, {{"good_id", 1}, {"cycle", 1}})["lottery_details"];
    EXPECT_EQ(details["tips"].size(), 2u);
    sender = details["hit_username"] == "First" ? first : second;
    EXPECT_EQ(ask(Req::Active_MyHitLog)["lottery_hit_log"][0]["award"]["gold"], 5000);
    EXPECT_TRUE(ask(Req::Active_MyLotteryInfo)["my_lottery_info"][0]["my_hit"].toBool());
    const int64_t before = saved().countOf("gold");
    // The second round must find nothing left to collect.
    for (int i = 0; i < 2; ++i) ask(Req::MailGetAllAward);
    EXPECT_EQ(saved().countOf("gold"), before + 5000);
}

TEST_F(LotteryTest, IsDrawnWhenItIsDueAlthoughNobodyLooksAndPaysBackWhatIsNotFull) {
    enrol("Away", account().gold(0).coin(100).stuff("lotteryToken", 10));
    // At 20 buys a day the first good fills within days, while the second can't come near its
    // goal.
    raffle({{"1", good(60)}, {"2", good(100'000)}}, 20);
    now = std::max(now, window().start);
    for (const int id : {1, 2}) {
        // Others may have filled a cycle already, so the number of the open one is asked for
        // first.
        const Json open = ask(Req::Active_LotteryInfo)["lottery_info"]["award"][size_t(id - 1)];
        ask(Req::Active_BuyLottery, {{"good_id", id}, {"cnt", 1}, {"cycle", open["cycle"]}});
    }
    EXPECT_GT(lottery().nextDraw, now);
    now += 40 * Calendar::day;
    for (int i = 0; i < 2; ++i) ask(Req::MailGetAllAward);
    // Two shares took 20 of the 100 coins, and 10 are back. The tokens went from 10 to 8 and then
    // to 9.
    EXPECT_EQ(saved().countOf("coin"), 90);  // the second good's share came back
    EXPECT_EQ(saved().countOf("lotteryToken"), 9);
    // The draw is left to chance, so the gold expected depends on whether he is among the winners.
    const Lottery::Wins* wins = lottery().wins.find(sender);
    EXPECT_EQ(saved().countOf("gold"), wins ? 5000 : 0);
}

TEST_F(LotteryTest, PaysBackWhatAnUpdateOfItsDaysCutsShort) {
    enrol("Ann", account().coin(100).stuff("lotteryToken", 10));
    raffle({{"1", good(60)}}, 20);  // the others would fill it within hours
    now = std::max(now, window().start);
    ask(Req::Active_BuyLottery, {{"good_id", 1}, {"cnt", 1}, {"cycle", 1}});
    EXPECT_EQ(saved().countOf("coin"), 90);
    // The shortened event is already over, so the cycle he has paid into will not be filled.
    world.content.replaceOwn("events", world.content.own("events").with("lottery", {{"days", 1}}));  // long ago
    now += 3 * Calendar::day;
    for (int i = 0; i < 2; ++i) ask(Req::MailGetAllAward);
    EXPECT_EQ(saved().countOf("coin"), 100);
    EXPECT_EQ(saved().countOf("lotteryToken"), 10);
}
