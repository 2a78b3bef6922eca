/*
 * Runs a real game server on a folder of its own and talks to it over HTTP with signed queries,
 * then checks the replies and the saved accounts. A test usually logs in through playAs, which
 * sets the identity that later queries carry, and then asks as that player. Accounts, tables and
 * handlers may be changed directly in the running server between two queries. Time stands still
 * unless a test moves the clock. Calling start again builds a new server over the same folder, so
 * what a test expects after it must have been saved.
 */
#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>

#include "app/Graduate.h"
#include "app/TestStage.h"
#include "engine/base/Digest.h"
#include "engine/net/Http.h"
#include "rules/Calendar.h"
#include "rules/protocol/SignedQuery.h"
#include "server/Call.h"

using testing::HasSubstr;

namespace {

// State that belongs to an area rather than to a player. It begins at zero, so the first tribute
// that counts is answered with 1.
struct Treasury {
    SAVED_AS("treasuryOfTests")
    int64_t gold = 0;
    RECORD(gold)
};

// Ten gold for another player and one for the area.
void sendTribute(Call& call) {
    // The gift and the area's count come before the payment on purpose: when the payment is
    // refused, both changes have already been made within the call and must be dropped with it.
    call.player(call.text("to")).give({{"gold", 10}, {"1_item", 1}}, call.content());
    call.result(++call.area().state<Treasury>().gold);
    call.pay("gold", call.fields["price"].toInt(11));
}

// No file can grow while it lives.
class FullDisk {
public:
    // Lowers the limit of the whole process, so the server's own writes meet it too.
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &usual_);
        // Just the soft limit goes down. The hard limit keeps its value, since a process without
        // privileges couldn't raise it again afterwards.
        const rlimit none{.rlim_cur = 1, .rlim_max = usual_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() {
        // The limit goes back before the signal handler does, so that no write can raise SIGXFSZ
        // while its usual action, which ends the process, is in force.
        setrlimit(RLIMIT_FSIZE, &usual_);
        std::signal(SIGXFSZ, handler_);
    }

private:
    rlimit usual_{};
    // This initializer runs before the constructor's body, so the signal is already ignored when
    // the limit falls. A write past the limit then fails with an error instead of killing the
    // test.
    void (*const handler_)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

// Talks to the server without the game's request client.
class GameServerTest : public testing::Test {
protected:
    GameServerTest() { start(); }

    // Also serves as the restart: emplace destroys the running server before it builds the next
    // one. The clock is handed over as a function that reads now at each call, so a test moves the
    // server's time by assigning to now.
    void start() {
        server.emplace(GameServer::Options{.saves = saves / "accounts", .now = [this] { return double(now); }});
        withContent([](Content& content) {
            // Fixed numbers that the tests count with: stamina stops at 100 and gains a point in
            // 300 seconds, and level 80 is the highest.
            content.replaceTable("mainconfig", R"({"max_stamina": 100, "stamina_gap": 300, "max_leader_lv": 80})");
        });
    }

    // Changes the content of the running server, so it has to be repeated after start.
    void withContent(const std::function<void(Content&)>& change) {
        server->withWorld([&](World& world) { change(world.content); });
    }

    // Works on a copy of the account and hands it back through keep. It needs a login before it,
    // because the uid is taken from identity.
    void changeAccount(const TestAccount& change) {
        server->withWorld([&](World& world) {
            Account changed = world.accounts.byUid().at(identity["uid"].toText());
            change.applyTo(changed, world.content);
            world.accounts.keep(changed);
        });
    }

    // Sending returns before the answer is there. The callback writes into the local reply, so the
    // method has to wait here until it is filled.
    Http::Reply get(const std::string& target) {
        std::optional<Http::Reply> reply;
        the<Http>().send(stage.scene(),
                         {.url = server->address() + target, .onDone = [&](const auto& got) { reply = got; }});
        stage.waitUntil([&] { return reply.has_value(); });
        return *reply;
    }

    // The signature covers the method and the content but not the retry number. Each call takes a
    // new number, so asking twice makes two requests, while getting a kept target twice makes a
    // resend.
    std::string targetFor(Request request, const Json& fields) {
        // The given fields win over those of identity, which lets a test send another player's uid
        // under its own login.
        const std::string method(Requests::methodOf(request)), content = SignedQuery::contentOf(identity.with(fields));
        return (Requests::has(request, Requests::plainPath) ? method + "?" : "api/?method=" + method + "&") +
               "content=" + content + "&timestamp=1&retrytime=" + std::to_string(++retrytime) +
               "&signature=" + SignedQuery::signatureOf(method, content, DEFAULT_SIGN_KEY);
    }

    Json ask(Request request, const Json& fields = {}) { return Json::parse(get(targetFor(request, fields)).body); }
    // As it stands once the day has begun for the player, which his first request of it does.
    Json property() {
        ask(Req::GetBaseData);
        return ask(Req::GetBaseData)["data"]["property"];
    }

    // Starts from a fresh identity, so nothing of the former player travels along. To speak as him
    // again later, a test has to keep a copy of identity.
    Json logIn(std::string_view openId, std::string_view area) {
        identity = {{"open_id", openId}, {"area_id", area}};
        const Json reply = ask(Req::KREQLOGIN);
        identity = identity.with("uid", reply["data"]["uid"]);
        return reply;
    }

    // The name must still be free in the area, because naming the leader is refused otherwise.
    void playAs(std::string_view name, std::string_view area = "1") {
        logIn(name, area);
        // A failed ASSERT leaves this helper but not the test that called it, which would go on
        // with a player who has no leader.
        ASSERT_EQ(ask(Req::MainGetName, {{"leader_id", "2_leader"}, {"name", name}})["rc"], Json(0));
        changeAccount(account().with(graduate));
    }

    // As the background poll asks: without a retry number.
    Json poll() {
        std::string target = targetFor(Req::MainNoticeWorld, {});
        // Cuts from the retry number up to the signature. The signature stays valid, as it was
        // made without that number.
        target.erase(target.find("&retrytime"), target.find("&signature") - target.find("&retrytime"));
        return Json::parse(get(target).body)["data"];
    }

    // Returns a copy, so it shows the account as it was at the call and doesn't follow later
    // requests.
    Account saved(const Json& who) {
        return server->withWorld([&](World& world) { return world.accounts.byUid().at(who["uid"].toText()); });
    }

    Stage stage;
    TempFolder saves;
    // This is 04:00 UTC and noon eight hours ahead of it, so 12 * 3600 seconds more reach
    // midnight. It is atomic because the server may read it from another thread while a test
    // writes it.
    std::atomic<int64_t> now = 1'767'240'000;  // noon
    // Declared after the folder and the clock, so it is destroyed before them and can still use
    // both while it shuts down.
    std::optional<GameServer> server;
    Json identity = Json::object();
    // Lives in the fixture and not in the server, so the numbers go on rising over a restart and
    // no new request is taken for a resend.
    int64_t retrytime = 0;
};

}  // namespace

TEST_F(GameServerTest, ANewcomerCreatesALeaderAndFindsItAgainAfterARestart) {
    const Json first = ask(Req::KREQOpenId, {{"udid", "phone"}})["data"];
    EXPECT_TRUE(first["uids"].empty());
    EXPECT_EQ(first["partition"]["7"]["url"].toText(), server->address());

    EXPECT_EQ(logIn(first["open_id"].toText(), "7")["data"]["property"]["newbie_step"], Json(0));
    // Without a name the request proposes some, and with one it creates the leader.
    const Json proposal = ask(Req::MainGetName)["data"]["api_return"]["female"][0];
    const Json created = ask(Req::MainGetName, {{"leader_id", "2_leader"}, {"name", proposal}})["data"]["property"];
    EXPECT_EQ(created["newbie_step"], Json(1));
    EXPECT_EQ(created["newbie"], Json(true));

    start();
    // The device's udid alone has to lead back to the player, so the earlier login is forgotten
    // first.
    identity = Json::object();
    const Json again = ask(Req::KREQOpenId, {{"udid", "phone"}})["data"];
    EXPECT_EQ(again["recent_login"].toText(), "7");
    EXPECT_EQ(again["uids"][0]["username"], proposal);
    EXPECT_EQ(logIn(again["open_id"].toText(), "7")["data"]["property"], created);
    identity = Json::object();
    EXPECT_TRUE(ask(Req::KREQOpenId, {{"udid", "another"}})["data"]["uids"].empty());
}

// Its days, meals and nights are those of the wall clock where its folder was made, also after summer time or a
// journey.
TEST_F(GameServerTest, KeepsTheHoursOfTheWallClockThatItBeganBy) {
    struct Zone {
        const char* name;
        int64_t ahead;
    };
    for (const auto& [name, ahead] : {Zone{"Berlin", Calendar::hour},
                                      {"New York", -5 * Calendar::hour},
                                      {"Mumbai", 5 * Calendar::hour + 30 * Calendar::minute}}) {
        SCOPED_TRACE(name);
        const TempFolder folder;
        // The first opening settles the folder's hours. The second stands for summer time and the
        // third for a journey, and neither may move them.
        for (const int64_t openedWith : {ahead, ahead + Calendar::hour, int64_t(0)}) {
            server.reset();
            server.emplace(
                GameServer::Options{.saves = folder.path(), .now = [this] { return double(now); }, .zone = openedWith});
            const int64_t told = ask(Req::KREQOpenId, {{"udid", "phone"}})["server_now"].toInt();
            // In New York 04:00 UTC is 23:00 of the evening before, so the date differs too. The
            // right side is read with 0 because the zone has already been added to it.
            EXPECT_EQ(Calendar::dateOf(told), Calendar::dateOf(now + ahead, 0));
        }
    }
}

TEST_F(GameServerTest, LeavesTheHoursOfOlderFoldersAlone) {
    struct Folder {
        const char* name;
        std::vector<Database::Row> rows;
    };
    // A clock that was saved without any shift, to which the last two folders add one that can't
    // be used: a word instead of a number, and 90,000,000 seconds, which is more than a thousand
    // days.
    const Database::Row clock{"area/clock", "", R"({"id":"clock"})"};
    for (const auto& [name, rows] :
         {Folder{"an account", {{"account/1000001", "", R"({"uid":"1000001","openId":"me","areaId":"1"})"}}},
          {"an account that can't be read", {{"account/1000001", "", "?"}}},
          {"a damaged clock", {clock, {"area/clock", "clockShift", R"({"seconds":"noon"})"}}},
          {"a clock beside itself", {clock, {"area/clock", "clockShift", R"({"seconds":90000000})"}}}}) {
        SCOPED_TRACE(name);
        const TempFolder folder;
        // The rows must be in the database before the server opens the folder, since they decide
        // whether it counts as an old one.
        Database(folder / "accounts.db").write(rows);
        server.reset();
        server.emplace(GameServer::Options{.saves = folder.path(), .now = [this] { return double(now); }, .zone = 0});
        // Equal to now means that no shift was applied, although a zone was given.
        EXPECT_EQ(ask(Req::KREQOpenId, {{"udid", "phone"}})["server_now"], Json(now.load()));
    }
}

TEST_F(GameServerTest, ProposesNoNameThatItWouldRefuse) {
    withContent([](Content& content) {
        // One family name and two male names leave just XiA and XiB. Once XiA is taken, XiB is the
        // single proposal left.
        content.replaceOwn("names", Json::parse(R"({"family": ["Xi"], "male": ["A", "B"], "female": ["C"]})"));
    });
    playAs("XiA");
    logIn("second", "1");
    EXPECT_EQ(ask(Req::MainGetName)["data"]["api_return"]["male"], Json::array({"XiB"}));
}

TEST_F(GameServerTest, AnAreasStateDecidesWhoGetsIn) {
    // The veteran needs his account before the area's state becomes 4, which lets known players in
    // with 0 and turns new ones away with 12.
    logIn("veteran", "1");
    withContent([](Content& content) {
        content.replaceOwn("areas", Json::parse(R"({"1": {"state": 4}, "2": {"state": 0}, "3": {"state": 2}})"));
    });
    // State 0, an unknown area and an empty open_id all give 11, while state 2 admits a newcomer.
    const std::tuple<const char*, const char*, int> cases[] = {{"veteran", "1", 0}, {"new", "1", 12},  {"new", "2", 11},
                                                               {"new", "3", 0},     {"new", "99", 11}, {"", "3", 11}};
    for (const auto& [who, area, code] : cases) EXPECT_EQ(logIn(who, area)["rc"], Json(code)) << who << " at " << area;
}

TEST_F(GameServerTest, RefusesAChangedQueryAndAnotherPlayersUid) {
    playAs("Victim");
    const Json victim = identity["uid"];
    playAs("Thief");
    // The query is signed correctly, so it is the uid of a foreign account that gets refused.
    EXPECT_EQ(ask(Req::GetBaseData, {{"uid", victim}})["rc"], Json(20));

    std::string target = targetFor(Req::FriendInputGiftCode, {{"gift_code", "XEDCLIFFS"}});
    // Turns the code into a valid one after signing, so the signature is the one thing wrong with
    // the query. The same code sent properly is accepted below, which also shows that the refused
    // query didn't use it up.
    target.replace(target.find("XED"), 1, "R");
    EXPECT_EQ(Json::parse(get(target).body)["rc"], Json(7));
    EXPECT_EQ(ask(Req::FriendInputGiftCode, {{"gift_code", "REDCLIFFS"}})["rc"], Json(0));
}

TEST_F(GameServerTest, AResendGetsTheFirstAnswerWithThePresentStateAlsoAfterARestart) {
    playAs("Lord");
    const int64_t coin = property()["coin"].toInt();
    const std::string redeem = targetFor(Req::FriendInputGiftCode, {{"gift_code", "PeachGarden"}});
    const Json first = Json::parse(get(redeem).body)["data"];
    EXPECT_EQ(first["property"]["coin"].toInt(), coin + 300);
    // Renaming costs 300, just what the code gave, so the coins are back at their first count. The
    // resend must show this count and not the 300 more of the first answer.
    ask(Req::MainGetName, {{"name", "Duke"}});

    start();
    const Json second = Json::parse(get(redeem).body);
    EXPECT_EQ(second["rc"], Json(0));
    EXPECT_EQ(second["data"]["award_show"], first["award_show"]);
    EXPECT_EQ(second["data"]["property"]["coin"].toInt(), coin);
    // A new request, not a resend, and in other capitals: the code is still known as used.
    EXPECT_THAT(ask(Req::FriendInputGiftCode, {{"gift_code", "PEACHGARDEN"}})["data"]["msg"].toText(),
                HasSubstr("already"));
}

TEST_F(GameServerTest, ARefusedRequestChangesNothing) {
    playAs("Taken");
    playAs("Lord");
    // One coin less than a new name costs. The other bad names must still be refused for their own
    // reasons, so those are checked before the price.
    changeAccount(account().coin(299));
    const Json before = property();
    // Names travel percent-encoded: %0A is a line break and %C2%A0 a space that doesn't break.
    // SixteenLettersXY is one letter over the limit. TEST is refused because no handler was put in
    // for it here.
    const std::tuple<Request, Json, const char*> cases[] = {
        {Req::MainGetName, {{"name", "Duke"}}, "diamonds"},
        {Req::MainGetName, {{"name", "Taken"}}, "taken"},
        {Req::MainGetName, {{"name", ""}}, "1 to 15"},
        {Req::MainGetName, {{"name", "SixteenLettersXY"}}, "1 to 15"},
        {Req::MainGetName, {{"name", "a%0Ab"}}, "can't be used"},
        {Req::MainGetName, {{"name", "Taken%E2%80%8B"}}, "can't be used"},  // a letter that nobody sees
        {Req::MainGetName, {{"name", "Tak%C2%A0en"}}, "no spaces"},
        {Req::MainGetName, {{"name", "Duke"}, {"leader_id", "1_leader"}}, "already"},
        {Req::LeaderSetAvatar, {{"frame", "vip_1"}}, "locked"},
        {Req::LeaderSetAvatar, {{"avatar", "1_leader"}}, "not yours"},
        {Req::LeaderSetAvatar, {{"avatar", "1_card"}}, "not yours"},
        {Req::MainUseTitle, {{"title_id", "none"}}, "earned"},
        {Req::FriendInputGiftCode, {{"gift_code", "GUESS"}}, "no such"},
        {Req::TEST, {}, "doesn't offer"},
    };
    for (const auto& [request, fields, reason] : cases) {
        const Json reply = ask(request, fields);
        EXPECT_EQ(reply["rc"], Json(5)) << fields;
        EXPECT_THAT(reply["data"]["msg"].toText(), HasSubstr(reason));
        EXPECT_EQ(reply["data"]["property"], before) << fields;
    }
    // The replies could show the old state while the account had changed, so it is asked for once
    // more.
    EXPECT_EQ(property(), before);
}

TEST_F(GameServerTest, TypedTextCannotAddFields) {
    playAs("Lord");
    changeAccount(account().coin(300));
    // Decoded, the name holds quotes and a comma that would end its string and add a uid if it
    // were pasted into JSON as it is. It has to come back whole as the name, and the 300 coins are
    // spent on it.
    const Json renamed = ask(Req::MainGetName, {{"name", "%E5%85%B3%22,%22uid%22:%221"}})["data"]["property"];
    EXPECT_EQ(renamed["username"].toText(), R"(关","uid":"1)");
    EXPECT_EQ(renamed["coin"], Json(0));
}

TEST_F(GameServerTest, HeadsFramesAndTitlesAreWornOnceEarned) {
    playAs("Lord");
    changeAccount(account().vip(1));
    withContent([](Content& content) {
        // At VIP level 1 the first title alone is earned: the second needs heroism, and the third
        // names no need but still isn't given.
        content.replaceTable("titleconfig", R"({"1": {"title_type": "vip", "need": {"vip_lv": 1}},
            "2": {"title_type": "gift", "need": {"heroism": 10}}, "3": {"title_type": "pvp"}})");
    });
    const Json frames = ask(Req::LeaderGetAvatarInfo)["data"]["api_return"]["avatar_info"];
    EXPECT_EQ(frames[1]["status"], Json(1));
    EXPECT_EQ(frames[2]["status"], Json(0));
    ask(Req::LeaderSetAvatar, {{"frame", frames[1]["frame_id"]}});
    EXPECT_EQ(property()["avatar_info"], (Json{{"avatar", "2_leader"}, {"frame", "vip_1"}}));

    const Json titles = ask(Req::MainEnterTitle)["data"]["api_return"];
    for (const std::string_view group : {"vip", "gift", "pvp"}) {
        EXPECT_EQ(titles[group][0]["got"], Json(group == "vip"));
        // All three are tried and the earned one comes first, so the two refusals after it must
        // leave it in place.
        ask(Req::MainUseTitle, {{"title_id", titles[group][0]["title_id"]}});
    }
    EXPECT_EQ(property()["use_title"], Json("1"));

    // Card heads are locked until the card is owned, so a handler gives the card before the head
    // is chosen.
    server->serve(Req::AddCard, [](Call& call) { call.award({{"1_card", 1}}); });
    ask(Req::AddCard);
    ask(Req::LeaderSetAvatar, {{"avatar", "1_card"}});
    EXPECT_EQ(property()["avatar_info"]["avatar"], Json("1_card"));
}

TEST_F(GameServerTest, StaminaGrowsBackToItsCapAndSavesNoTimeUpThere) {
    playAs("Lord");
    changeAccount(account().stuff("stamina", 97));
    const int64_t begin = now;
    // From 97, 299 seconds are one short of a point. After 650 two points have come and the last
    // step was at 600, so 50 seconds count on. After 5000 the cap is reached and the step follows
    // the clock.
    const std::tuple<int64_t, int, int64_t> cases[] = {{299, 97, 0}, {650, 99, 600}, {5000, 100, 5000}};
    for (const auto& [later, stamina, lastStep] : cases) {
        now = begin + later;
        EXPECT_EQ(property()["stamina"], Json(stamina));
        EXPECT_EQ(property()["refresh_time"], Json(begin + lastStep));
    }
}

TEST_F(GameServerTest, ABlockIsSentWhenItChangesAndTheDaysCountsEndAtMidnight) {
    playAs("Lord");
    server->serve(Req::BuyBuyTicket, [](Call& call) { ++call.account.today["buy_ticket_times"]; });
    // Nothing in the block has changed since the last reply, so it is left out.
    EXPECT_FALSE(ask(Req::KREQMERGETAG)["data"]["vip"].exists());
    EXPECT_EQ(ask(Req::BuyBuyTicket)["data"]["vip"]["vip_info"]["buy_ticket_times"], Json(1));
    // The last second of the day: the count of tickets still stands, and one second later it is
    // gone.
    now += 12 * 3600 - 1;
    EXPECT_EQ(ask(Req::NewDayInfo)["data"]["vip"]["vip_info"].size(), 2u);  // and the meals
    now += 1;
    EXPECT_EQ(ask(Req::KREQMERGETAG)["data"]["vip"]["vip_info"], Json::parse(R"({"free_stamina_record": []})"));
}

TEST_F(GameServerTest, ServesExactlyTheTablesOfItsCheckList) {
    playAs("Lord");
    // The address is cut off because get puts it in front again.
    const std::string tables = ask(Req::KREQOpenId)["data"]["config_cdn_url"].toText().substr(server->address().size());
    const Json list = ask(Req::KREQCONFIGLIST)["data"]["check_list"];
    ASSERT_FALSE(list.empty());
    for (const auto& [name, digest] : list.members())
        EXPECT_EQ(md5Hex(get(tables + "1_" + name).body), digest.toText());
    // %2F is an encoded slash, so this name tries to climb out of the tables' folder to the gift
    // codes.
    EXPECT_EQ(get(tables + "1_..%2Fgift_codes.json").status, 404);
}

TEST_F(GameServerTest, ReportsAFailedSave) {
    playAs("Lord");
    const Json before = property();
    const std::string redeem = targetFor(Req::FriendInputGiftCode, {{"gift_code", "PEACHGARDEN"}});
    {
        // Lives in a block of its own, so that the disk is usable again for the checks that
        // follow.
        const FullDisk full;
        EXPECT_EQ(get(redeem).status, 500);
    }
    EXPECT_EQ(property(), before);
    // The very same query succeeds now: the failed one was neither remembered as answered nor
    // counted as a use of the code.
    EXPECT_EQ(Json::parse(get(redeem).body)["rc"], Json(0));
}

TEST_F(GameServerTest, HelpersBoundCountsAndDaysAndTellOfEveryAwardAndLevel) {
    withContent([](Content& content) {
        // Level 1 takes 30 experience, level 2 takes 60 and level 3 takes 90.
        content.replaceOwn("player", content.own("player").with({{"exp_of_level_1", 30}, {"exp_step", 30}}));
    });
    playAs("Lord");
    server->serve(Req::TEST, [](Call& call) {
        const int64_t count = call.count("num", 1, 3);
        call.useDaily("drills", 4, count);
        call.payAll({{"gold", 100}}, count);
        call.deed("drill", count);
        call.award({{"food", count}});
        call.award({{"leader_exp", 20 * count}});
        call.gainExp(20 * count);
    });
    // Missing, out of range, not whole, not a number or too large for an integer: all are refused
    // before anything is counted.
    for (const Json& unfit : {Json(), Json(0), Json(4), Json(-1), Json(1.5), Json("x"), Json(true), Json(1e300)})
        EXPECT_EQ(ask(Req::TEST, {{"num", unfit}})["rc"], Json(5)) << unfit;

    // A number sent as text is accepted. Three drills give 60 experience as an award and 60 more
    // through gainExp, so 120 less 30 and 60 leaves 30 at level 3.
    const Json data = ask(Req::TEST, {{"num", "3"}})["data"];
    EXPECT_EQ(data["award_show"], Json::parse(R"([{"food": 3}, {"leader_exp": 60}])"));
    EXPECT_EQ(data["client_message"]["lv_up"], (Json{{"old_lv", 1}, {"new_lv", 3}, {"stamina", 8}}));
    EXPECT_EQ(data["property"]["now_lv_exp"], Json(120 - 30 - 60));
    EXPECT_EQ(data["property"]["gold"], Json(9700));
    // Three of the day's four drills are used, so two more don't fit but one does. That one brings
    // 40 experience, and 70 of 90 is no new level.
    EXPECT_THAT(ask(Req::TEST, {{"num", 2}})["data"]["msg"].toText(), HasSubstr("today"));
    EXPECT_FALSE(ask(Req::TEST, {{"num", 1}})["data"]["client_message"].exists());

    now += 12 * 3600;
    changeAccount(account().lv(80));
    EXPECT_EQ(ask(Req::TEST, {{"num", 2}})["data"]["property"]["lv"], Json(80));
    // The total is 3, 1 and 2 drills. The refused calls have left no trace in it.
    EXPECT_EQ(toJson(saved(identity).deeds), Json::parse(R"({"today": {"drill": 2}, "total": {"drill": 6}})"));
}

TEST_F(GameServerTest, ADayTurnsOverOnceAtItsHour) {
    playAs("Lord");
    changeAccount(account().with([](Account& player) { player.property.gift.left_gift_times = 0; }));
    now += 12 * 3600 - 1;
    EXPECT_EQ(property()["gift"]["left_gift_times"], Json(0));
    now += 1;
    // Each call takes one from the day's count, so a second refill would be visible in the end.
    server->serve(Req::TEST, [](Call& call) { --call.account.property.gift.left_gift_times; });
    ask(Req::TEST);
    now -= 5;
    ask(Req::TEST);
    // Midnight is crossed for the second time. Refilled once to 10 and lowered twice, the count is
    // 8.
    now += 3600;
    EXPECT_EQ(property()["gift"]["left_gift_times"], Json(8)) << "not again after the clock was set back";
}

TEST_F(GameServerTest, OtherAccountsAndTheAreaChangeWithTheSenderOrNotAtAll) {
    playAs("Stranger", "3");
    const Json stranger = identity;
    playAs("King");
    const Json king = identity;
    playAs("Lord");
    server->serve(Req::TEST, sendTribute);
    // The stranger plays in area 3, out of the sender's reach.
    EXPECT_EQ(ask(Req::TEST, {{"to", stranger["uid"]}})["rc"], Json(5));
    // One gold more than the sender owns, so the payment fails after the gift and the area's count
    // were made. The answer 1 and the king's 10,010 gold below show that both were dropped.
    EXPECT_EQ(ask(Req::TEST, {{"to", king["uid"]}, {"price", 10'001}})["rc"], Json(5));

    const std::string tribute = targetFor(Req::TEST, {{"to", king["uid"]}, {"price", 0}});
    get(tribute);
    start();
    // Handlers belong to the server object, so the new one needs it again.
    server->serve(Req::TEST, sendTribute);
    EXPECT_EQ(Json::parse(get(tribute).body)["data"]["api_return"], Json(1)) << "a resend acts no second time";
    EXPECT_EQ(saved(king).countOf("gold"), 10'010);

    identity = king;
    EXPECT_EQ(ask(Req::KREQMERGETAG)["data"]["item"]["1_item"], Json(1)) << "the other hears of it, once";
    EXPECT_FALSE(ask(Req::KREQMERGETAG)["data"]["item"].exists());
}

TEST_F(GameServerTest, EachPlayerOfTheAreaHearsABroadcastOnce) {
    playAs("Lord");
    server->serve(Req::TEST, [](Call& call) {
        // The part after the bar is a colour. The rolling text is sent without it, while the lower
        // banners keep it.
        call.announce({"Lord|yellow", " rides out"});
        for (const auto word : {"first|red", "second"}) call.announce({word}, Broadcast::lowerBanner);
    });
    ask(Req::TEST);
    const Json silence = Json::parse(R"({"roll_label": [], "notice": {}})");
    for (const auto name : {"King", "Duke"}) {
        // These players join after the announcement and still hear it. The two banners come one to
        // a poll, in the order they were made.
        playAs(name);
        EXPECT_EQ(poll(), Json::parse(R"({"roll_label": ["Lord rides out"], "notice": {"2": ["first|red"]}})"));
        EXPECT_EQ(poll(), Json::parse(R"({"roll_label": [], "notice": {"2": ["second"]}})"));
        EXPECT_EQ(poll(), silence);
    }
    playAs("Stranger", "3");
    EXPECT_EQ(poll(), silence);
    // An hour later the broadcasts are too old for a player who is new to the area.
    now += 3600;
    playAs("Latecomer");
    EXPECT_EQ(poll(), silence);
}

TEST_F(GameServerTest, TheVeteransAreaStartsAFullAccountAndOldSavesStandPastTheTutorial) {
    const Json veteran = logIn("Lord", "11")["data"];
    EXPECT_EQ(veteran["is_new"], Json(false));
    EXPECT_EQ(veteran["property"]["lv"], Json(80));
    // Sets the account back to an early step and little gold. The next login must raise the step
    // to 17 but keep the gold, so it doesn't build the full account again.
    changeAccount(account().gold(5).with([](Account& player) { player.property.newbie_step = 1; }));
    const Json again = logIn("Lord", "11")["data"]["property"];
    EXPECT_EQ(again["gold"], Json(5));
    EXPECT_EQ(again["newbie_step"], Json(17));
}
