/*
 * Plays a lord through the server's round of timed events. The fixture sets the shared clock `now`
 * to a day of the round, and visit() sends the requests with which a client arrives. After that a
 * test claims, buys or tops up, and reads the outcome from the replies, from the saved account or
 * from the mails. Most tests enrol a player first and visit before they claim, because counts and
 * listings are taken from what the server answers on that day. What was reached but not claimed is
 * looked for in the mailbox once the clock has moved past the event.
 */
#include "server/Activities.h"
#include "server/ServerLogic.h"

using namespace testing;

namespace {

constexpr char cheapPack[] = "com.example.threekingdoms.rd.999";  // 600 diamonds, and a bonus that doesn't count

}  // namespace

// The calendar comes round every 28 days; a test names the day of the round on which it begins.
class ActivityServer : public ServerLogic {
protected:
    // A test that does not call goTo() before its first request, such as the one on the first
    // week's awards, still starts at a known hour of a known day.
    ActivityServer() { goTo(0); }

    // The day is counted from a fixed round and not from `now`, so calls don't add up and may go
    // backwards. Days past 27 run on into later rounds: 30 is day 2 of the next one.
    void goTo(int dayOfRound, int hour = 8) {
        // 28 * 720 = 20160 is a multiple of 28, so dayOfRound is also the remainder of the day's
        // number when divided by 28.
        constexpr int64_t aRoundBegins = 28 * 720;
        now = Calendar::startOf(aRoundBegins + dayOfRound) + hour * Calendar::hour;
    }
    // He comes, as the client does on its way into the city.
    Json visit() {
        ask(Req::GetBaseData);
        return ask(Req::ActiveGetActiveInfo);
    }
    // The list holds one object for each event, with the event's id as its key, so the search is
    // for the element that has such a member. If the event isn't listed the result is an empty
    // Json, whose exists() is false; a test relies on that to show that an event is over.
    static Json entryIn(const Json& reply, std::string_view id) {
        for (const Json& element : reply["active"].items())
            if (element[id].exists()) return element[id];
        return {};
    }
    // Asks the server anew at each call, so counts and claim marks are current and an earlier
    // reply can't spoil them. Rows stand either directly in the event's entry or under its
    // "award", and both shapes are searched.
    Json rowOf(std::string_view id, const Json& awardId) {
        const Json entry = entryIn(ask(Req::ActiveGetActiveInfo), id);
        for (const Json& row : (entry.isArray() ? entry : entry["award"]).items())
            if (row["award_id"] == awardId) return row;
        return {};
    }
    // The event goes into award_type and the row into award_id. Sales need a third field, item_id,
    // which their test adds with with().
    static Json claimOf(std::string_view id, std::string_view row) { return {{"award_type", id}, {"award_id", row}}; }
    void topUp(std::string_view product) {
        // Creating the order is all that is needed here: the tests read the raised count straight
        // afterwards, with no separate step for the payment.
        ask(Req::MainCreate_Order, {{"item_id", product}, {"channel", "paypal"}, {"platform", "standalone"}});
    }
    // Puts the awards of all mails with this title into one flat list. It reads the mails without
    // claiming them, so a second call shows whether anything was sent twice.
    std::vector<Json> awardsInMails() {
        std::vector<Json> awards;
        for (const Json& mail : ask(Req::MailGetMails)["mails"].items())
            if (mail["title"] == "What you had earned")
                for (const Json& award : mail["award"].items()) awards.push_back(award);
        return awards;
    }
};

TEST_F(ActivityServer, GivesFollowersWhatItShowsOnceForEachCode) {
    enrol("Ann", account());
    goTo(26);
    const Json shown = entryIn(visit(), "concern_gift");
    // The first code ends in a no-break space and must be taken all the same. The award paid has
    // to equal the one that the event's own entry showed under the matching key.
    for (const auto& [code, gifts] : {std::pair{"REDHARE\u00a0", "ins_award"}, {"THREEVISITS", "wx_award"}}) {
        EXPECT_EQ(ask(Req::FriendInputGiftCode, {{"gift_code", code}})["award_show"], Json::array({shown[gifts]}));
        EXPECT_TRUE(refuses(Req::FriendInputGiftCode, {{"gift_code", code}}));
    }
}

TEST_F(ActivityServer, CountsWhatIsDoneInItsTimeAndMailsWhatIsLeft) {
    enrol("Ann", account().coin(5000));
    goTo(3);
    visit();
    // This spending falls on day 3. The count must still be 0 when the event is first read on day
    // 4, so what was spent before it began is left out.
    ask(Req::ActiveGetAward, claimOf("discount_sale", "2"));  // diamonds, a day too early
    goTo(4);
    visit();
    EXPECT_EQ(rowOf("consume", "100")["now_cnt"], 0);
    // Two purchases bring the count from 0 to 120, past the row at 100 and short of the one at
    // 500.
    for (int times = 0; times < 2; ++times) ask(Req::ActiveGetAward, claimOf("open_discount_sale", "1"));
    EXPECT_EQ(rowOf("consume", "100")["now_cnt"], 120);

    const Json reply = ask(Req::ActiveGetAward, claimOf("consume", "100"));
    EXPECT_EQ(reply["award_show"][0]["gold"], 20000);
    EXPECT_TRUE(rowOf("consume", "100")["has_got"].toBool());
    EXPECT_TRUE(refuses(Req::ActiveGetAward, claimOf("consume", "100"))) << "claimed already";
    EXPECT_TRUE(refuses(Req::ActiveGetAward, claimOf("consume", "500"))) << "not reached";

    // These five purchases carry the spending past 500. That row is then left unclaimed on
    // purpose, for the red point and the mail below.
    for (int times = 0; times < 2; ++times) ask(Req::ActiveGetAward, claimOf("open_discount_sale", "2"));
    for (int times = 0; times < 3; ++times) ask(Req::ActiveGetAward, claimOf("open_discount_sale", "3"));
    // The row at 100 is claimed already, so the mark must come from a row that was reached later.
    EXPECT_TRUE(ask(Req::ActiveGetActiveInfo)["property"]["red_point"]["active"]["consume"].toBool());
    goTo(28 + 2);  // he has been away for more than three weeks
    const std::vector<Json> mailed = awardsInMails();
    EXPECT_THAT(mailed, Contains(Json{{"12_item", 10}, {"2_item", 5}})) << "500 were spent, and not claimed";
    EXPECT_THAT(mailed, Not(Contains(Json{{"gold", 20000}, {"1_item", 5}}))) << "that was claimed";
    // The right side asks for the mails again, so a server that sent the awards at each look would
    // give a longer list.
    EXPECT_THAT(mailed, SizeIs(awardsInMails().size())) << "they come once";
    EXPECT_FALSE(entryIn(visit(), "consume").exists());
}

// February's last chest opens with its last day.
TEST_F(ActivityServer, ChestsThatADayAWeekOrAMonthForgetsComeByMail) {
    const auto isRed = [](const Json& reply) { return reply["property"]["red_point"]["limit_gacha"].toBool(); };
    // Each pair is the last day of a month and the length of the month after it, so `day` in the
    // loop below is also the day of that month.
    for (const auto& [eve, days] : {std::pair{"2026-01-31 08:00:00", 28}, {"2026-11-30 08:00:00", 31}}) {
        now = Calendar::read(eve);
        // The date serves as the player's name, which gives each pass an account of its own with
        // no sign-ins or draws from the pass before.
        enrol(eve, account().coin(2580));
        for (int day = 1; day <= days; ++day) {
            now += Calendar::day;
            ask(Req::GetBaseData);
            ask(Req::ActiveGetUsualAward, claimOf("month_award", std::to_string(day)));
        }
        // Takes the first of the sign-in chests and leaves 20 and 30 for the mail. February gives
        // 28 sign-ins at most, and yet chest 30 is expected.
        ask(Req::ActiveGetUsualAward, claimOf("full_sign_award", "10"));
        EXPECT_TRUE(isRed(ask(Req::gachaLimitGacha, {{"is_ten", true}})));
        // Takes the box at 10, so that the ones at 50 and 100 are what remains from the ten draws.
        ask(Req::gachaGetjifenAward, {{"jifen_id", 10}});
        Account player = saved();
        // The tokens are written into the saved account instead of being earned by tasks. Thirty
        // of them open the daily chest "30", which nobody claims.
        player.amountOf("taskToken") = 30;
        world.accounts.keep(player);
        // Seventy days take the clock past the end of the day, the week and the month, so all
        // three kinds of chest are due by mail at once.
        now += 70 * Calendar::day;
        const Json rewards = world.content.own("rewards"), signIn = rewards["sign_in_chests"];
        const Json boxes = world.content.own("draws")["featured"]["boxes"];
        // The second look must find the same three letters, neither doubled nor lost.
        for (int look = 0; look < 2; ++look) {
            std::vector<Json> letters;
            for (const Json& mail : ask(Req::MailGetMails)["mails"].items())
                for (const char* where : {"the daily tasks", "the month's sign-in", "the Featured Draw"})
                    if (mail["text"].toText().find(where) != std::string::npos) letters.push_back(mail["award"]);
            // One letter comes for each source, and chests from the same source share it. The
            // order of the letters is left open.
            EXPECT_THAT(letters, UnorderedElementsAre(Json::array({rewards["activity_chests"]["30"]}),
                                                      Json::array({signIn["20"], signIn["30"]}),
                                                      Json::array({boxes["50"], boxes["100"]})));
        }
        EXPECT_FALSE(isRed(ask(Req::GetBaseData)));
    }
}

TEST_F(ActivityServer, TheJackpotIsRedUntilHeHasLooked) {
    enrol("Ann", account());
    const auto isRed = [](const Json& reply) { return reply["property"]["red_point"]["jackpot"].toBool(); };
    // Both days lie in the same round, so a look on day 7 must not silence the mark on day 21.
    for (const int day : {7, 21}) {
        goTo(day);
        EXPECT_TRUE(isRed(visit()));
        EXPECT_FALSE(isRed(ask(Req::ActiveGetJackpotInfo)));
    }
}

TEST_F(ActivityServer, ADailyOneBeginsAnewEachDay) {
    enrol("Ann", account());
    goTo(25);
    visit();
    topUp(cheapPack);
    EXPECT_EQ(rowOf("server_rebate_charge", "120")["now_cnt"], 600);
    // The next day the count is 0 again, and the row that yesterday's 600 had reached has gone out
    // by mail instead of being carried over.
    goTo(26);
    visit();
    EXPECT_EQ(rowOf("server_rebate_charge", "120")["now_cnt"], 0);
    EXPECT_THAT(awardsInMails(), Contains(Json{{"coin", 12}, {"gold", 20000}})) << "yesterday's, unclaimed";
    topUp(cheapPack);
    ask(Req::ActiveGetAward, claimOf("server_rebate_charge", "120"));
}

TEST_F(ActivityServer, ASingleTopUpCountsByItsSize) {
    enrol("Ann", account());
    goTo(8);
    visit();
    // Two orders of 600 would make 1200 and reach the row at 960 if they were added up. The count
    // stays at 600, so that row is refused.
    for (int times = 0; times < 2; ++times) topUp(cheapPack);
    EXPECT_EQ(rowOf("single_charge", "960")["now_cnt"], 600);
    EXPECT_TRUE(refuses(Req::ActiveGetAward, claimOf("single_charge", "960")));
    ask(Req::ActiveGetAward, claimOf("single_charge", "300"));
}

TEST_F(ActivityServer, SellsWhatItSaysAndNoMore) {
    // An empty choice means that no item is named. `bought` is how many purchases must go through
    // before the next is refused; 0 means that the first one is.
    const struct {
        const char *why, *id, *row, *choice;
        int day;
        TestAccount player;
        int bought;  // before it refuses
    } cases[] = {
        {"sold out for him", "half_sale", "1", "", 8, account().coin(5000), 3},
        {"too dear", "half_sale", "1", "", 8, account().coin(300), 2},
        {"a VIP level too low", "vip_week", "2", "", 21, account().coin(5000), 0},
        {"once for each lord", "vip_week", "2", "", 21, account().coin(5000).vip(1), 1},
        {"no choice", "variant_sale", "2", "", 17, account().coin(5000), 0},
        {"not among the choices", "variant_sale", "2", "coin", 17, account().coin(5000), 0},
        {"three chosen", "variant_sale", "2", "9_item", 17, account().coin(5000), 3},
        {"not today", "vip_week", "1", "", 0, account().coin(5000), 0},
        {"no such row", "half_sale", "9", "", 8, account().coin(5000), 0},
        {"no such event", "nonsense", "1", "", 8, account().coin(5000), 0},
    };
    int players = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.why);
        goTo(c.day);
        // A new player for each case, enrolled after the clock is set, keeps purchases and coins
        // of one case out of the next.
        enrol("Player" + std::to_string(++players), c.player);
        visit();
        const Json claim = claimOf(c.id, c.row).with("item_id", *c.choice ? Json(c.choice) : Json());
        const Json row = rowOf(c.id, c.row);
        // Where the row doesn't exist `bought` is 0, so the price read from it has no effect on
        // the sum below.
        const int64_t price = row["cost"]["coin"].toInt(), had = saved().countOf("coin");
        for (int times = 0; times < c.bought; ++times) ask(Req::ActiveGetAward, claim);
        EXPECT_TRUE(refuses(Req::ActiveGetAward, claim));
        // Checks the refusal as well: it must leave the coins as the successful purchases left
        // them.
        EXPECT_EQ(saved().countOf("coin"), had - price * c.bought);
    }
}

TEST_F(ActivityServer, ALookEndsTheNewMark) {
    enrol("Ann", account());
    goTo(8);
    const auto badgeOf = [](const Json& reply, std::string_view id) {
        // The marks stand in a second list, "active_type", and belong to the events by position,
        // so the index found in one is used in the other.
        for (size_t place = 0; place < reply["active"].size(); ++place)
            if (reply["active"][place][id].exists()) return reply["active_type"][place].toText();
        return std::string();
    };
    EXPECT_EQ(badgeOf(visit(), "half_sale"), "new");
    EXPECT_EQ(badgeOf(ask(Req::ActiveHaveALook, {{"award_type", "half_sale"}}), "half_sale"), "hot");
    EXPECT_EQ(badgeOf(ask(Req::ActiveHaveALook, {{"award_type", "not_there"}}), "half_sale"), "hot") << "no refusal";
}

// An event's gift as well as shards that are put together.
TEST_F(ActivityServer, AHeroWhoIsThereAlreadyIsToldAsTheTokenThatHeBecomes) {
    enrol("Ann", account().gold(1'000'000).given("46_card").stuff("45_card_patch", 500));
    visit();
    // The award for the second day needs a visit on a second day.
    now += Calendar::day;
    visit();
    EXPECT_EQ(ask(Req::ActiveGetAward, claimOf("first_7_award", "2"))["award_show"],
              Json::array({{{"46_card_message", 1}}}));
    // The first time he gets the hero himself. Then he owns him, so the same request must tell of
    // the token.
    for (const char* told : {"45_card", "45_card_message"})
        EXPECT_EQ(ask(Req::CardMakeCardsByPatch, {{"card_patch", "45_card_patch"}})["award_show"],
                  Json::array({{{told, 1}}}));
}

// What is reached in one hub and claimed in the other is claimed.
TEST_F(ActivityServer, SharesTheFirstWeeksAwardsWithTheAwardHub) {
    enrol("Ann", account());
    visit();
    ask(Req::ActiveGetAward, claimOf("continue_7_login", "1"));
    EXPECT_TRUE(refuses(Req::ActiveGetUsualAward, claimOf("continue_7_login", "1")));
}

TEST_F(ActivityServer, EverythingRunsAtAnyTimeAmongVeterans) {
    const Json areas = world.content.own("areas");
    world.content.replaceOwn("areas", areas.with("1", areas["1"].with("full_account", true)));
    enrol("Ann", account());
    // The days are 0, 11, 22, 33, 44 and 55, which are days 0, 11, 22, 5, 16 and 27 of a round,
    // its first and last among them.
    for (int day = 0; day < 60; day += 11) {
        goTo(day);
        const Json reply = visit();
        std::set<std::string> listed;
        for (const Json& element : reply["active"].items()) listed.insert(element.members().front().key);
        // An activity with neither rows nor a notice isn't required to be in the list.
        for (const auto& [id, rules] : world.content.own("activities").members())
            if (rules["rows"].exists() || rules["notice"].exists())
                EXPECT_THAT(listed, Contains(id)) << "on day " << day;
        const Json windows = ask(Req::MainActivesTime)["active_time"];
        for (const auto& [event, window] : windows.members())
            if (window["end_time"].exists()) {
                // A window includes its start and excludes its end, hence the two different
                // comparisons.
                EXPECT_LE(window["start_time"].toInt(), now) << event;
                EXPECT_GT(window["end_time"].toInt(), now) << event;
            }
    }
}
