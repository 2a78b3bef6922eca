/*
 * Tests what a guild does together: prayers at the tripod, red packets, and the dragon pulse with
 * its boxes and prizes. Members are enrolled into one open guild, and `sender` decides who makes
 * the next request. Days and weeks are settled when somebody asks after the clock has moved, so
 * most tests set a day and an hour and then read the letters. Many checks compare counts of
 * letters with the number of Mondays that went by, since a settlement may pay each member once.
 */
#include <numeric>

#include "rules/guild/DragonPulse.h"
#include "server/ServerLogic.h"
#include "server/families/guild/DragonField.h"
#include "server/families/guild/RedPackets.h"
#include "server/families/guild/Tripod.h"

using namespace testing;

namespace {

class ServerGuildEvents : public ServerLogic {
protected:
    static constexpr char jadecliff[] = "7";  // of level 5, and open to all

    // Done before any player enrols, so that the made-up guilds have enough people to take part.
    ServerGuildEvents() { world.content.replaceOwn("people", world.content.own("people").with("count", 240)); }

    // Enrols a player and applies to the guild, which takes him at once. He stays the `sender`, so
    // with several joins in a row the last one makes the next request.
    std::string join(const std::string& name, int vip = 0) {
        enrol(name, account().room("4_1").lv(40).vip(vip).coin(5000));
        ask(Req::GuildApplyGuild, {{"guid", jadecliff}, {"page", 1}});
        return sender;
    }
    Guild guild() { return world.accounts.area("1").state<GuildsOfArea>().of[jadecliff]; }
    // Sets the clock to an hour of a given day; it doesn't add to the present time.
    void waitUntil(int64_t day, int64_t hour) { now = Calendar::startOf(day) + hour * Calendar::hour; }
    std::vector<std::string> letters() {
        std::vector<std::string> titles;
        for (const Json& mail : ask(Req::MailGetMails)["mails"].items()) titles.push_back(mail["title"].toText());
        return titles;
    }
    Json field() { return ask(Req::GuildMyLoongSystem)["guild"]["loong_system"]; }

    // Counted from 1 January 1970, a Thursday: 20'000 = 7 * 2857 + 1, one weekday later.
    const int64_t friday = 20'000, monday = friday + 3;
};

}  // namespace

TEST(GuildTripod, NamesAThrowByHowManyDiceAreEqual) {
    // The name lists the sizes of the groups of equal dice, largest first. Four threes, a one and
    // a six give "411", and three pairs give "222".
    EXPECT_EQ(throwKind({4, 4, 4, 4, 4, 4}), "6");
    EXPECT_EQ(throwKind({6, 1, 2, 3, 5, 4}), "111111");
    EXPECT_EQ(throwKind({2, 5, 2, 5, 1, 1}), "222");
    EXPECT_EQ(throwKind({3, 3, 1, 3, 3, 6}), "411");
}

TEST_F(ServerGuildEvents, PrayersAreCountedAndTheWeekIsPaidOnMondayOnceAlsoToWhoWasAway) {
    const std::string ann = join("Ann"), bob = join("Bob", 4);
    // Bob asks, as he joined last. Two prayers are free, the third is refused, and one more can be
    // bought, which makes three that day.
    const Json prayer = ask(Req::GuildPray);
    EXPECT_EQ(prayer["api_return"]["pray_list"].size(), 6u);
    EXPECT_GT(prayer["award_show"][0]["guildToken"].toInt(), 0);
    ask(Req::GuildPray);
    EXPECT_TRUE(refuses(Req::GuildPray));
    EXPECT_EQ(ask(Req::GuildBuyPrayTimes)["guild"]["tripod_system"]["pray_times"], 1);
    ask(Req::GuildPray);
    EXPECT_EQ(ask(Req::GuildDayPrayTop)["api_return"]["my"]["name"], "Bob");
    const Json ranking = ask(Req::GuildAllPrayTop)["api_return"];
    EXPECT_GT(ranking["my_guild_score"].toInt(), 0);

    waitUntil(monday + 30, 12);
    // Ann comes back after more than four weeks, and what her guild earned in the first one is
    // waiting for her.
    sender = ann;
    EXPECT_THAT(letters(), Contains("The tripod's blessing"));
    const auto before = letters();
    // Asking again an hour later must not settle the same week a second time.
    now += Calendar::hour;
    EXPECT_EQ(letters(), before);
    sender = bob;
    EXPECT_EQ(ask(Req::GuildMyGuildTripod)["guild"]["tripod_system"]["pray_times"], 2);
}

TEST(GuildRedPackets, SharesAddUp) {
    Random dice(3);
    // Twenty among twenty is the tightest case: with at least 1 each, every share has to be
    // exactly 1.
    for (const auto& [total, count] : std::vector<std::pair<int64_t, int64_t>>{{80, 10}, {50'000, 10}, {20, 20}}) {
        const std::vector<int64_t> shares = sharesOf(total, count, dice);
        EXPECT_EQ(std::ssize(shares), count);
        EXPECT_EQ(std::reduce(shares.begin(), shares.end()), total);
        EXPECT_THAT(shares, Each(Ge(1)));
    }
}

TEST_F(ServerGuildEvents, EachMemberGrabsOneShareAndTheLastGoesToOneAlone) {
    const std::string ann = join("Ann", 4), bob = join("Bob");
    // This is still Bob, whose vip level of 0 doesn't let him send one. Ann has level 4.
    EXPECT_TRUE(refuses(Req::GuildSendRedEnvelope, {{"red_type", "coin_1"}}));
    sender = ann;
    const int64_t coin = saved().countOf("coin");
    const Json sent = ask(Req::GuildSendRedEnvelope, {{"red_type", "coin_1"}});
    EXPECT_EQ(saved().countOf("coin"), coin - 100);
    EXPECT_EQ(sent["property"]["red_point"]["red_envelope"], true);
    const Json packets = sent["guild"]["envelope_system"]["red_envelope"];
    // The packet just sent is the last member, and its key is the id that the other requests need.
    const std::string id = packets.members().back().key;
    int64_t left = int64_t(packets[id]["red_get_num"].size());

    sender = bob;
    EXPECT_EQ(ask(Req::GuildGetRedEnvelope, {{"red_id", id}})["award_show"].size(), 1u);
    const Json again = ask(Req::GuildGetRedEnvelope, {{"red_id", id}});
    EXPECT_FALSE(again["award_show"].exists());
    EXPECT_FALSE(again["msgEx"].toText().empty());
    // Bob holds one share already, hence the decrement first. A new member joins for each of the
    // others, because nobody gets two.
    for (--left; left > 0; --left) {
        join("Member" + std::to_string(left));
        ask(Req::GuildGetRedEnvelope, {{"red_id", id}});
    }
    const Json grabbers = ask(Req::GuildRedEnvelopeDetail, {{"red_id", id}})["api_return"]["total"];
    int64_t grabbed = 0;
    for (const Json& row : grabbers.items()) grabbed += row["red_envelope"]["coin"].toInt();
    // Sending took 100 coin and the shares add up to 80, with nothing lost or created by
    // splitting.
    EXPECT_EQ(grabbed, 80);
    join("Latecomer");
    EXPECT_FALSE(ask(Req::GuildGetRedEnvelope, {{"red_id", id}})["award_show"].exists());
}

TEST_F(ServerGuildEvents, AMonsterFallsOnceAndOnlyWhileThePulseIsOpen) {
    const std::string ann = join("Ann"), bob = join("Bob");
    EXPECT_EQ(field()["loong"]["current_monster"].size(), 0u) << "at eight in the morning";
    waitUntil(friday, 13);
    const Json monsters = field()["loong"]["current_monster"];
    ASSERT_GT(monsters.size(), 0u);
    // Finds the first monster in state 1, one that can still be fought. The list must hold such a
    // one, as the search has no other end.
    size_t free = 0;
    while (monsters[free]["state"] != 1) ++free;
    // Requests count monsters from 1, while the list starts at 0.
    const Json target{{"index", free + 1}, {"mon_type", monsters[free]["loong_monster_type"]}};

    const Json won = ask(Req::GuildLoongClear, target);
    EXPECT_GT(won["api_return"]["jifen"].toInt(), 0);
    EXPECT_EQ(won["guild"]["loong_system"]["my_loong"]["today_fight_times"], 1);
    // A box is found by chance, so the test can't demand one. It demands that opening is refused
    // exactly when the win reported none.
    EXPECT_EQ(refuses(Req::GuildGetLoongBox), !won["api_return"]["has_loong_box"].toBool());

    sender = ann;
    Json late = ask(Req::GuildLoongClear, {{"index", 27}, {"mon_type", 1}});
    EXPECT_FALSE(late["award_show"].exists());
    // A fight that came to nothing is not taken from her count for the day.
    EXPECT_EQ(late["guild"]["loong_system"]["my_loong"]["today_fight_times"], 0);
    // Two in the morning: the pulse is closed, and the player gets a message in place of a fight.
    waitUntil(friday + 1, 2);
    late = ask(Req::GuildLoongClear, target);
    EXPECT_FALSE(late["msgEx"].toText().empty());
}

TEST_F(ServerGuildEvents, AFoundBoxIsOfferedUntilItIsEmpty) {
    const Json dragon = world.content.own("dragon");
    Json kinds = dragon["kinds"];
    // Sets `box` to 100 for each kind, so that the one win below is sure to find a box. with()
    // gives a new value, so the loop can read the old kinds while `kinds` is replaced.
    for (const auto& [kind, row] : dragon["kinds"].members()) kinds = kinds.with(kind, row.with("box", 100));
    world.content.replaceOwn("dragon", dragon.with("kinds", kinds));
    join("Ann");
    waitUntil(friday, 13);
    const Json monsters = field()["loong"]["current_monster"];
    size_t free = 0;
    while (monsters[free]["state"] != 1) ++free;
    ask(Req::GuildLoongClear, {{"index", free + 1}, {"mon_type", monsters[free]["loong_monster_type"]}});
    // The prices are offered in the order of the content, each before the opening it belongs to.
    // After the last one the offer is gone.
    for (const Json& price : dragon["box_coin"].items()) {
        EXPECT_EQ(field()["my_loong"]["50_box_coin"], price);
        ask(Req::GuildGetLoongBox);
    }
    EXPECT_FALSE(field()["my_loong"]["50_box_coin"].exists());
}

TEST_F(ServerGuildEvents, ThePeriodOfThePulseSettlesOnceForAllWhoAreMembersThen) {
    const std::string ann = join("Ann");
    waitUntil(friday, 20);
    const Json now20 = ask(Req::GuildsLoongTop)["api_return"];
    EXPECT_EQ(now20["next_cal_time"], Calendar::startOf(monday) + Calendar::hour);
    EXPECT_GT(now20["now"]["top20"].size(), 3u) << "the made-up guilds fight too";
    // Five weeks after the first Monday. Counting both ends, that is six settlements, and so six
    // letters.
    waitUntil(monday + 35, 12);
    const Json boards = ask(Req::GuildsLoongTop)["api_return"];
    EXPECT_GT(boards["last"]["top20"].size(), 3u);
    // The best score of all periods can't be below that of the last one.
    EXPECT_GE(boards["history"]["top20"][0]["score"].toInt(), boards["last"]["top20"][0]["score"].toInt());
    EXPECT_EQ(std::ranges::count(letters(), "The dragon pulse is at peace"), 6);
    const Json fighters = ask(Req::SingleGuildLoongTop, {{"guid", boards["last"]["top20"][0]["guid"]},
                                                         {"top_type", "last"}})["api_return"]["total"];
    EXPECT_GT(fighters.size(), 0u);
}

TEST_F(ServerGuildEvents, OnlyWhoHasFoughtSharesInThePrizesOfAGuildsBestFighters) {
    const std::string ann = join("Ann"), bob = join("Bob");
    Area area = world.accounts.area("1");
    Guild& own = area.state<GuildsOfArea>().of[jadecliff];
    // Leaves just two members, so the guild's own fighters are known. Ann then becomes master, as
    // the former one may be among those erased.
    std::erase_if(own.members, [&](const auto& member) { return member.first != ann && member.first != bob; });
    own.members[ann].post = GuildPosts::master;
    // Ann has points and Bob has no entry at all, which is the difference under test.
    own.state<DragonField>().points = {{ann, 5000}};
    // An unreachable strength and no open admission keep others from joining before the
    // settlement.
    own.leastStrength = 1'000'000'000;
    own.admitsAll = false;
    world.accounts.keep(area);
    // An hour after the period ends on Monday at one.
    waitUntil(monday, 2);
    // Takes the coin from the first letter about the pulse, or -1 if there is none. Leaves
    // `sender` at `uid`.
    const auto coins = [&](const std::string& uid) {
        sender = uid;
        for (const Json& mail : ask(Req::MailGetMails)["mails"].items())
            if (mail["title"] == "The dragon pulse is at peace") return mail["award"][0]["coin"].toInt();
        return int64_t(-1);
    };
    // What both get as members cancels out, and 50 remains as the fighter's prize.
    EXPECT_EQ(coins(ann) - coins(bob), 50);
}

TEST_F(ServerGuildEvents, FiveWeeksPayEachMemberOnceWhetherHeCameDailyOrNever) {
    const std::string ann = join("Ann"), bob = join("Bob", 4);
    // Keyed by player and letter id, so a letter that is seen on many days counts once. Reading
    // daily matters because old letters disappear before the five weeks are over.
    std::map<std::string, std::string> letters;  // each month-old one goes
    const auto read = [&](const std::string& uid) {
        sender = uid;
        for (const Json& mail : ask(Req::MailGetMails)["mails"].items())
            letters[uid + mail["mail_id"].toText()] = uid + mail["title"].toText();
    };
    // Days friday + 1 to friday + 35 hold five Mondays, from friday + 3 to friday + 31. Bob is the
    // sender on all of them.
    for (int64_t day = friday + 1; day <= friday + 35; ++day) {
        waitUntil(day, 12);
        EXPECT_EQ(ask(Req::GuildMyGuildTripod)["guild"]["tripod_system"]["pray_times"], 2) << day;
        EXPECT_EQ(ask(Req::GuildMonsTowerInfo)["mons_tower_info"]["left_cnt"], 4) << day;
        ask(Req::GuildPray);
        // True on Tuesdays, from monday + 1 to monday + 29, so Bob buys once in each of five
        // weeks. Before the first Monday the remainder is negative and doesn't match.
        if ((day - monday) % 7 == 1)
            ask(Req::MainCreate_Order, {{"item_id", "com.example.threekingdoms.rd.199"},
                                        {"channel", "googleplay"},
                                        {"platform", "standalone"}});
        read(bob);
    }
    // Ann's first request since she joined. She must find all five weeks of both events, though
    // nobody asked on her behalf.
    read(ann);
    std::map<std::string, int> count;
    for (const auto& [id, title] : letters) ++count[title];
    for (const std::string& uid : {ann, bob}) {
        EXPECT_EQ(count[uid + "The tripod's blessing"], 5);
        EXPECT_EQ(count[uid + "The dragon pulse is at peace"], 5);
    }
    EXPECT_EQ(count[bob + "What we bought together"], 5);
    // The letters about purchases went to Bob, who was there each week; Ann, who stayed away, gets
    // none.
    EXPECT_EQ(count[ann + "What we bought together"], 0);
}
