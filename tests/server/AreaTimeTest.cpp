/*
 * Checks the work that an area does by the clock, and the mails that such work sends. Handlers are
 * hung on a Routes object, either daily at an hour or at a moment read from the area's saved
 * state, and catching up runs what fell due since the last time, earliest first. AreaTime has its
 * handlers write into a Chronicle kept in the area, so the order can be read back as text.
 * MailboxOfServer sends mails from outside a request and then reads them as the player. Changes to
 * an area or account that a test holds count only after it hands them to accounts.keep().
 */
#include "server/AreaClock.h"
#include "server/ServerLogic.h"
#include "server/families/player/Mailbox.h"

using namespace testing;

namespace {

// What has happened in the tests' area, and when marches arrive there.
struct Chronicle {
    SAVED_AS("chronicleOfTests")
    std::vector<std::string> lines;
    // In no particular order; the earliest is searched for whenever it is needed.
    std::vector<int64_t> arrivals;
    RECORD(lines, arrivals)
};

class AreaTime : public ServerLogic {
protected:
    AreaTime() {
        routes.areaDailyAt(21, [](Call& call) { write(call, "payday"); });
        // The first function names the next moment of work, or nothing if there is none. The
        // second does that work and must change the state so that the same moment isn't named
        // again.
        routes.areaWhenDue(
            [](const Area& area, int64_t) -> std::optional<int64_t> {
                const std::vector<int64_t>& arrivals = area.state<Chronicle>().arrivals;
                // The check for emptiness has to come first, because the smallest of an empty
                // range is undefined.
                return arrivals.empty() ? std::nullopt : std::optional(std::ranges::min(arrivals));
            },
            [](Call& call) {
                std::vector<int64_t>& arrivals = call.area().state<Chronicle>().arrivals;
                // Removes all arrivals at that moment, so two with the same time would leave a
                // single line.
                std::erase(arrivals, std::ranges::min(arrivals));
                write(call, "arrival");
            });
    }

    static void write(Call& call, const std::string& what) {
        // The time written is that of the call, not of the request that set off the catching up. A
        // payday at 21:00 is noted as such even when it is made up days later.
        call.area().state<Chronicle>().lines.push_back(Calendar::write("%d. %H:%M ", call.now) + what);
    }

    std::vector<std::string> linesAt(int64_t moment) {
        // Moves the fixture's own clock as well, so requests that follow are made at the same
        // moment.
        catchUpArea(world, routes, "1", now = moment);
        return world.accounts.area("1").state<Chronicle>().lines;
    }

    Routes routes;
    const int64_t morning = Calendar::momentOf({.year = 2026, .month = 3, .day = 1, .hour = 8});
};

}  // namespace

TEST_F(AreaTime, WhatFallsDueHappensOnceAndInOrderOfTime) {
    // Without this first call the area's clock would not have begun, and there would be no
    // starting point for what falls due later.
    EXPECT_THAT(linesAt(morning), IsEmpty()) << "an area begins with its first request";
    Area area = world.accounts.area("1");
    // The arrivals are at 22:00, 10:00 and 07:00, out of order on purpose. The last is an hour
    // past, and is noted at 08:00.
    area.state<Chronicle>().arrivals = {morning + 14 * Calendar::hour, morning + 2 * Calendar::hour,
                                        morning - Calendar::hour};
    world.accounts.keep(area);
    EXPECT_THAT(linesAt(morning), ElementsAre("01. 08:00 arrival")) << "what is late happens at once";
    const auto evening = {"01. 08:00 arrival", "01. 10:00 arrival", "01. 21:00 payday", "01. 22:00 arrival",
                          "02. 21:00 payday"};
    EXPECT_THAT(linesAt(morning + 2 * Calendar::day), ElementsAreArray(evening));
    EXPECT_THAT(linesAt(morning + 2 * Calendar::day), SizeIs(5));
    // By 2 April at 08:00 there have been 32 paydays, 31 in March and one in April, and with the 3
    // arrivals that makes 35.
    EXPECT_THAT(linesAt(morning + 32 * Calendar::day), SizeIs(35));
}

TEST_F(AreaTime, ARefusalUndoesNothingThatFellDue) {
    enrol("Ann", account());
    // Writes its line before it refuses. The line must not be found later, while the work of the
    // other two handlers at the same hour stays.
    routes.areaDailyAt(21, [](Call& call) {
        write(call, "never");
        require(false, "That is not allowed.");
    });
    routes.areaDailyAt(21, [this](Call& call) {
        call.player(sender).give({{"gold", 7}}, call.content());
        call.mail(sender, {.cause = "test", .title = "Pay", .from = "Test"});
    });
    const int64_t gold = saved().countOf("gold");
    linesAt(now);
    now += Calendar::day;
    const Json identity{{"open_id", saved().openId}, {"area_id", "1"}, {"uid", sender}};
    // The request itself is refused too, but the day's pay was due before it and is kept.
    EXPECT_NE(answerRequest(world, routes, {Req::TEST, "", "", identity, 1, true}, now)["rc"], 0);
    EXPECT_THAT(linesAt(now), SizeIs(1));
    EXPECT_EQ(saved().countOf("gold"), gold + 7);
    EXPECT_EQ(ask(Req::MailGetMails)["mails"][0]["title"], "Pay");
}

class MailboxOfServer : public ServerLogic {
protected:
    void send(const Mail& mail, bool fromClockwork = true) {
        // Clockwork acts for no player, so its call carries an empty account, and the area has to
        // be named by hand before call.area() can be used.
        Call call{world, now, {}, fromClockwork ? Account{} : saved()};
        call.account.areaId = "1";
        call.mail(sender, mail);
        if (fromClockwork)
            world.accounts.keep(call.area());
        else
            world.accounts.keep(call.account);
    }
    Json mails() { return ask(Req::MailGetMails)["mails"]; }
    // Asks for the red point without opening the mailbox, since opening it puts the mark out.
    bool hasNews() { return ask(Req::KREQMERGETAG)["property"]["red_point"]["mails"].toBool(); }
};

TEST_F(MailboxOfServer, AMailComesOnceAndItsAwardIsPaidOnce) {
    enrol("Ann", account().gold(0));
    const Mail pay{.cause = "pay", .title = "Pay", .award = {{"gold", 5}}, .due = now};
    EXPECT_FALSE(hasNews());
    // Two before he has heard of it, and a third after: the shared cause makes them one mail.
    for (int i = 0; i < 2; ++i) send(pay);
    EXPECT_TRUE(hasNews());
    send(pay);
    ASSERT_EQ(mails().size(), 1u);
    EXPECT_FALSE(hasNews());
    const Json named{{"mail_id", mails()[0]["mail_id"]}};
    EXPECT_TRUE(refuses(Req::MailDelete, named)) << "nobody throws an award away";
    // Clearing the mailbox must pass over a mail whose award is unclaimed, or the claim on the
    // next line would find nothing.
    ask(Req::MailDeleteAll);
    const Json claimed = ask(Req::MailGetAward, named);
    EXPECT_EQ(claimed["award_show"], Json::array({Json{{"gold", 5}}}));
    EXPECT_FALSE(claimed["mails"][0]["is_award"].toBool());
    EXPECT_FALSE(claimed["mails"][0]["award"].exists());
    EXPECT_TRUE(refuses(Req::MailGetAward, named));
    ask(Req::MailGetAllAward);
    EXPECT_EQ(saved().countOf("gold"), 5);
    EXPECT_TRUE(ask(Req::MailDelete, named)["mails"].empty());
    // The cause is remembered longer than the mail, so a repeat is not paid again.
    send(pay);
    EXPECT_TRUE(mails().empty()) << "not even after it was deleted";
}

TEST_F(MailboxOfServer, WaitsForAPlayerWhoIsAwayAndThenRunsOut) {
    enrol("Ann", account());
    send({.cause = "old", .title = "Old"});
    now += 60 * Calendar::day;
    send({.cause = "new", .title = "New"});
    const Json both = mails();
    ASSERT_EQ(both.size(), 2u);
    EXPECT_EQ(both[1]["title"], "Old");
    // The time shown is when it was sent, sixty days ago, although it reaches him now.
    EXPECT_EQ(both[1]["sendtime"], now - 60 * Calendar::day);
    // Goes to the last moment at which both are still there. One step more and both are gone, for
    // they arrived together.
    now += both[1]["left_time"].toInt() - 1;
    EXPECT_EQ(mails().size(), 2u);
    ++now;
    // Who still has it before him hears that it is gone, and sees what is left.
    const Json late = ask(Req::MailDelete, {{"mail_id", both[1]["mail_id"]}});
    EXPECT_TRUE(late["msgEx"].exists());
    EXPECT_TRUE(late["mails"].isArray() && late["mails"].empty());
}

TEST_F(MailboxOfServer, KeepsWhatCameUnseenThoughOthersWakeTheAccount) {
    enrol("Ann", account());
    send({.cause = "pay", .title = "Pay", .award = {{"gold", 5}}});
    ask(Req::KREQMERGETAG);
    for (int day = 0; day < 61; ++day) {
        // Wakes the account day by day without any request from Ann, for longer than the 30 days
        // that a mail is kept.
        Account woken = saved();
        woken.catchUp(now += Calendar::day, world.content);
        world.accounts.keep(woken);
    }
    ASSERT_EQ(mails().size(), 1u);
    // The full thirty days are left, so they didn't begin to run before she came back.
    EXPECT_EQ(mails()[0]["left_time"], 30 * Calendar::day);
}

TEST_F(MailboxOfServer, LettersToOneWhoNeverComesBackDontPileUp) {
    const std::string gone = enrol("Ann", account());
    ask(Req::KREQMERGETAG);
    for (int i = 0; i < 150; ++i) send({.cause = "news" + std::to_string(i), .title = "News"});
    send({.cause = "pay", .title = "Pay", .award = {{"gold", 5}}});
    enrol("Bob", account());
    // Of 151 letters 101 are left after a day and still after 171 days; by day 181 there are none.
    // The days in the pairs add up, as `now` moves on in each pass.
    for (const auto& [days, left] : {std::pair{1, 101}, {170, 101}, {10, 0}}) {
        now += days * Calendar::day;
        // Bob's request is what moves the area on, as Ann makes none.
        ask(Req::KREQMERGETAG);
        const Area area = world.accounts.area("1");
        const auto& waiting = area.state<Post>().waiting;
        EXPECT_EQ(waiting.contains(gone) ? waiting.at(gone).size() : 0, left) << days;
    }
}

TEST_F(MailboxOfServer, AFullOneLosesNoAward) {
    enrol("Ann", account().gold(0));
    send({.cause = "letter", .title = "A letter"});
    for (int i = 0; i < 120; ++i) send({.cause = "pay" + std::to_string(i), .title = "Pay", .award = {{"gold", 1}}});
    EXPECT_EQ(mails().size(), 100u);
    // There are 121 mails for 100 places, so one claim can't reach them all; the second takes
    // those that moved up.
    for (int i = 0; i < 2; ++i) ask(Req::MailGetAllAward);
    EXPECT_EQ(saved().countOf("gold"), 120);
}

TEST_F(AreaTime, AnOverdueWorkThatIsAlwaysRefusedHoldsUpNothing) {
    linesAt(morning);
    int tries = 0;
    // The moment named is the same each time, so this work stays due whatever happens.
    routes.areaWhenDue([this](const Area&, int64_t) { return std::optional(morning + Calendar::hour); },
                       [&](Call&) {
                           ++tries;
                           require(false, "Never.");
                       });
    EXPECT_THAT(linesAt(morning + Calendar::day), ElementsAre("01. 21:00 payday"));
    // The tries are bounded, and so the payday twelve hours later still gets its turn.
    EXPECT_LE(tries, 3);
    linesAt(morning + Calendar::day + 1);
    EXPECT_LE(tries, 5) << "tried again at the next request";
}
