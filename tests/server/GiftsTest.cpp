/*
 * Sends gifts between players and lets hours and days pass to see what comes of them: news for the
 * receiver, answers from made-up players, and a favourite at the week's end. Time has no effect by
 * itself here, so after moving the clock a test sends a request and then reads the reply or the
 * saved account.
 */
#include "server/ServerLogic.h"
#include "server/families/player/Mailbox.h"
#include "server/families/social/Friends.h"
#include "server/families/social/Gifts.h"

using namespace testing;

class ServerGifts : public ServerLogic {
protected:
    ServerGifts() { now = Calendar::read("2026-03-03 12:00:00"); }  // a Tuesday

    Json give(int id, const std::string& uid) { return ask(Req::GiftGiveGift, {{"gift_id", id}, {"other_uid", uid}}); }
    // A request like any other, so it also uses up news that is told once.
    Json property() { return ask(Req::MainEnterTitle)["property"]; }
    std::vector<std::string> titlesOfMails() {
        std::vector<std::string> titles;
        // Lets letters that are due arrive before the saved mailbox is read.
        ask(Req::MailGetMails);
        for (const Letter& letter : saved().state<Mailbox>().letters) titles.push_back(letter.title);
        return titles;
    }
    TestAccount rich() { return account().room("4_1").vip(5).coin(10'000).gold(100'000); }
};

TEST_F(ServerGifts, ReachAnotherPlayerAndAreToldOnce) {
    // Bo is enrolled last and is therefore the one who gives.
    const std::string ann = enrol("Ann", rich()), bo = enrol("Bo", rich());
    give(3, ann);
    give(4, ann);
    const Json sent = ask(Req::GiftGiftInfo)["gift"]["has_send"];
    EXPECT_EQ(sent.size(), 2);
    // The gift sent last stands first.
    EXPECT_EQ(sent[0]["gift_id"], 4);
    EXPECT_EQ(sent[0]["can_send"], false);

    sender = ann;
    const Json arrivals = ask(Req::KREQCONFIGLIST)["property"];  // a login's first request
    EXPECT_EQ(arrivals["flower_num"], 1);
    EXPECT_EQ(arrivals["egg_num"], 1);
    const Json news = ask(Req::GiftGiftInfo);
    EXPECT_EQ(news["property"]["gift"]["popular"], 59);
    EXPECT_EQ(news["gift"]["flower"][0]["name"], "Bo");
    EXPECT_EQ(news["gift"]["make_trouble"][0]["uid"], bo);
    EXPECT_FALSE(property()["flower_num"].exists());
}

TEST_F(ServerGifts, AreReturnedAndThankedForByMadeUpPlayers) {
    enrol("Ann", rich());
    const std::vector<Resident> residents = world.inhabitants.of("1", world.content);
    // Ten gifts use up the day. The eleventh goes to someone who has had none, so the receiver
    // can't be the reason for its refusal.
    for (size_t i = 0; i < 10; ++i) give(2, residents[i].uid);
    EXPECT_TRUE(refuses(Req::GiftGiveGift, {{"gift_id", 2}, {"other_uid", residents[11].uid}}));
    now += 6 * Calendar::hour;
    property();
    const size_t soon = saved().state<GiftRecords>().received.size();
    // The answers are spread over time: after six hours some have come, but not all.
    EXPECT_THAT(soon, AllOf(Gt(0), Lt(10)));
    now += 9 * Calendar::day;
    EXPECT_THAT(titlesOfMails(), Contains("The peonies").Times(10));
    const std::vector<GiftGiven>& received = saved().state<GiftRecords>().received;
    EXPECT_THAT(received, SizeIs(AllOf(Gt(5), Gt(soon))));
    EXPECT_TRUE(std::ranges::is_sorted(received, std::greater{}, &GiftGiven::time));
    // Even after a jump of nine days no answer may be dated ahead of the clock.
    for (const GiftGiven& gift : received) EXPECT_LE(gift.time, now);
}

TEST_F(ServerGifts, LeaveAWeekWithoutAnyWithoutAFavourite) {
    const Json gifts = world.content.own("gifts");
    // Takes away the popularity of the made-up players too, so that nobody can win the week.
    world.content.replaceOwn(
        "gifts", gifts.with("a_day", gifts["a_day"].with("gift", 0)).with("week", gifts["week"].with("usual_most", 0)));
    enrol("Ann", rich());
    property();
    // A minute into Monday, when the week has just ended.
    now = Calendar::read("2026-03-09 00:01:00");
    std::string heard;
    // Several polls, since one may not tell all the news.
    for (int i = 0; i < 3; ++i) heard += ask(Req::MainNoticeWorld).dump();
    EXPECT_EQ(property()["popular_king"], "");
    EXPECT_THAT(heard, Not(HasSubstr("favourite")));
}

// Some days away, some of them there.
TEST_F(ServerGifts, EndAWeekOfPopularityWithOneMail) {
    const std::string ann = enrol("Ann", rich().vip(10));
    enrol("Bo", rich().vip(10).coin(100'000));
    for (int i = 0; i < 40; ++i) give(3, ann);
    EXPECT_EQ(ask(Req::MainSingleTop, {{"top_type", "popular"}})["api_return"]["top50"][0]["uid"], ann);
    EXPECT_NE(property()["popular_king"], ann);
    const Json before = ask(Req::MainSingleTop, {{"top_type", "popular"}})["api_return"];
    EXPECT_TRUE(before["top50"][0]["box"].exists());

    // 140 hours from Tuesday noon lead to Monday at eight, so the last step crosses the week's
    // end.
    for (const int hours : {30, 80, 30}) {
        now += hours * Calendar::hour;
        property();
    }
    EXPECT_EQ(property()["popular_king"], ann);
    // Another week ends within these twelve days. Ann has had no new gifts and loses her place,
    // and the mail for the first week must not come twice.
    now += 12 * Calendar::day;
    sender = ann;
    EXPECT_NE(property()["popular_king"], ann);
    EXPECT_THAT(titlesOfMails(), Contains("Popular with the people").Times(1));
    EXPECT_EQ(saved().state<Mailbox>().letters.back().award.size(), 2);
    EXPECT_LT(property()["gift"]["popular"].toInt(), 1000);
}
