/*
 * Checks the guild's stores: members, walkers in the hall, dragon pulse, tower and red packets.
 * Most tests merge a guild reply for a player with uid 7 and read the state derived from it. The
 * player's post comes from the member entry with that uid, so the uid is set before the merge.
 * Several red dots combine data from different blocks of a reply, which is why the tower tests
 * send guild level, members and tower together.
 */
#include <gtest/gtest.h>

#include "app/Data/Guild/GroupBuyData.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Guild/MonsTowerData.h"
#include "app/Data/Guild/RedBagData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Colors.h"
#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
#include "app/TestStage.h"
#include "rules/guild/DragonPulse.h"

namespace {

// Wraps the block under "guild" as the server does, so callers write only what is inside it. The
// request can matter: the red packet test passes its own.
void mergeGuild(TestStage& stage, const Json& guild, Request request = Req::GuildEnterGuild) {
    stage.merge(Json{{"guild", guild}}.dump(), request);
}

Json memberAt(int post, std::string_view uid) {
    return {{"uid", uid}, {"position", post}, {"leader_id", "1_leader"}};
}

}  // namespace

TEST(GuildStores, SortMembersAndTellTheTwoFirstOfApplications) {
    TestStage stage;
    const LaborUnionData& guild = the<LaborUnionData>();
    const Json applications = Json::array({{{"uid", "9"}}});
    // Only posts 1 and 2 are told of a waiting application. The player's entry sits between posts
    // 5 and 3, so the members arrive unsorted and the order checked below has to be made by the
    // store.
    for (const auto& [post, red] : std::vector<std::pair<int, bool>>{{1, true}, {2, true}, {3, false}, {5, false}}) {
        user().uid_ = "7";
        const Json members = Json::array({memberAt(5, "3"), memberAt(post, "7"), memberAt(3, "4")});
        mergeGuild(stage, {{"member_system", {{"member", members}, {"application", applications}}}});
        EXPECT_EQ(guild.getGuildApplicationRed(), red) << post;
        EXPECT_TRUE(std::ranges::is_sorted(guild.getMyUnMyMberMessage(), {}, &GuildMember::position));
    }
    // This reply carries guild_info without members, and the three members already known must
    // remain.
    mergeGuild(stage, {{"guild_info", {{"lv", 4}}}});
    EXPECT_EQ(guild.getMyUnMyMberMessage().size(), 3u) << "a block that is missing keeps what was known";
    EXPECT_EQ(LaborUnionData::getPerPos(1), "Guild Master");
    // Post 7 has no title of its own and falls back to the ordinary member's.
    EXPECT_EQ(LaborUnionData::getPerPos(7), "Member");
    EXPECT_EQ(LaborUnionData::getPerColorPos(4), QualityColor::blue);
}

TEST(GuildStores, SendEightWalkersIntoTheHall) {
    TestStage stage;
    user().uid_ = "7";
    std::vector<Json> members{memberAt(5, "7")};
    // Eleven others join the player, more than the hall holds. The guild master is added last, so
    // finding "20" right behind the player shows that posts decide who walks.
    for (int i = 10; i < 21; ++i) members.push_back(memberAt(i == 20 ? 1 : 5, std::to_string(i)).with("name", i));
    const auto walkersOf = [&](const std::vector<Json>& all) {
        mergeGuild(stage, {{"member_system", {{"member", Json::array(all)}}}});
        return the<LaborUnionData>().getMyUnMberAnmate();
    };
    const auto walkers = walkersOf(members);
    ASSERT_EQ(walkers.size(), 8u);
    EXPECT_TRUE(walkers[0].isMe);
    EXPECT_EQ(walkers[1].name, "20") << "the master comes first";
    EXPECT_EQ(walkers[0].armatureId, "a01");
    members.erase(members.begin());
    EXPECT_EQ(walkersOf(members).size(), 7u) << "the player's own place stays free";
    // Member 10 now shares post 1 with member 20, so finding it first also relies on equal posts
    // keeping the order they came in.
    members[0] = members[0].with(
        {{"use_fashion_lgw", false}, {"leader_fashion", "-1"}, {"lg_id", "3_lgweapon"}, {"position", 1}});
    EXPECT_EQ(walkersOf(members)[0].lgwid, "3_lgweapon") << "without a fashion its weapon isn't shown";
}

TEST(GuildStores, OpenTheDragonPulseByLevelsAndHours) {
    TestStage stage;
    const struct {
        int guildLevel, playerLevel;
        // The guild needs level 2 and the player level 35. Each of the first two rows fails one
        // condition alone, and the last just meets both.
        std::string message;
    } gates[]{
        {1, 99, Language::getLanText("LabUnTipA2")}, {3, 34, Language::getLanText("LabUnTipE8", 35)}, {2, 35, ""}};
    for (const auto& [guildLevel, playerLevel, message] : gates) {
        mergeGuild(stage, {{"guild_info", {{"lv", guildLevel}}}});
        stage.merge(Json{{"property", {{"lv", playerLevel}}}}.dump());
        EXPECT_EQ(LoongData::isLoongOpen().message, message);
        EXPECT_EQ(LoongData::isLoongOpen().open, message.empty());
    }
    // Higher guild levels have more opening hours. At level 9 hour 0 is still open, so the evening
    // hours run past midnight, and 1 to 7 are closed.
    for (const auto& [level, hour, open] : std::vector<std::tuple<int, int, bool>>{
             {2, 17, false}, {2, 18, true}, {9, 8, true}, {9, 0, true}, {9, 1, false}, {9, 7, false}, {5, 12, true}})
        EXPECT_EQ(DragonPulse::isOpen(level, hour), open) << level << " " << hour;

    mergeGuild(stage, {{"loong_system", {{"my_loong", {{"today_fight_times", 2}}}}}});
    EXPECT_EQ(the<LoongData>().getLoongFightTime(), 2);
    // Unlike the member list, the dragon pulse data is reset when its block is missing.
    mergeGuild(stage, Json::object());
    EXPECT_EQ(the<LoongData>().getLoongFightTime(), 0);
}

TEST(GuildStores, KnowTheStateOfEachTowerChest) {
    TestStage stage;
    const int64_t now = the<ServerClock>().getTimeStamp();
    const auto chests = [&](int64_t free, const std::vector<Json>& normal) {
        const Json boxes{{"free", {{"open_time", free}}}, {"normal", Json::array(normal)}};
        stage.merge(Json{{"guild", {{"guild_info", {{"lv", 4}}}}},
                         {"mons_tower_info", {{"left_cnt", 1}, {"end_time", now + 9}, {"box_info", boxes}}}}
                        .dump(),
                    Req::GuildEnterGuild);
        std::string states;
        // Slot 0 is the free chest and the normal ones follow from 1, so the loop has to include
        // slots itself.
        for (int slot = 0; slot <= MonsTowerData::slots; ++slot)
            states += std::to_string(int(the<MonsTowerData>().getTowerBoxState(slot)));
        return states;
    };
    const Json waiting{{"box_id", 1}, {"open_time", 0}}, none = Json::object();
    // The free chest is still counting down (3), two chests can be started (2), and both the empty
    // object and the place beyond the list are empty (0).
    EXPECT_EQ(chests(now + 5, {waiting, none, waiting}), "32020");
    EXPECT_FALSE(the<MonsTowerData>().checkTowerRedTip());
    // Once another chest is counting down (4), a waiting one can't be started and turns from 2 to
    // 1. An opening time equal to now already counts as ready (5).
    EXPECT_EQ(chests(now, {waiting, {{"open_time", now + 60}}, {{"open_time", now}}, waiting}), "51451");
    EXPECT_TRUE(the<MonsTowerData>().checkTowerRedTip() && the<MonsTowerData>().checkTowerBoxFull());
    // Each started block of 600 seconds costs 10, so 601 seconds already cost 20.
    for (const auto& [seconds, price] : std::map<int64_t, int64_t>{{0, 0}, {1, 10}, {600, 10}, {601, 20}})
        EXPECT_EQ(MonsTowerData::getCostByTime(seconds), price);
}

TEST(GuildStores, ReddenTheTowerForARoomThatStandsAndLetsThePlayerIn) {
    TestStage stage;
    user().uid_ = "7";
    const int64_t now = the<ServerClock>().getTimeStamp();
    const struct {
        int post, challenges;
        std::vector<double> progress;
        bool red;
    } cases[]{{5, 2, {0.5, 1, 1, 0.9}, true},
              {5, 1, {0.5, 1, 1, 0.9}, false},
              {5, 2, {0.5, 1, 1, 1}, false},
              {4, 2, {0.5, 1, 1, 1}, true},
              {4, 2, {1, 1, 1, 1}, false}};
    for (const auto& one : cases) {
        std::vector<Json> rooms;
        for (const double progress : one.progress) rooms.push_back({{"progress", progress}});
        stage.merge(Json{{"guild",
                          {{"guild_info", {{"lv", 4}}},
                           {"member_system", {{"member", Json::array({memberAt(one.post, "7")})}}}}},
                         {"mons_tower_info",
                          {{"left_cnt", one.challenges},
                           {"end_time", now + 9},
                           {"box_info", {{"free", {{"open_time", now + 9}}}}},
                           {"tower_info", {{"monster_info", Json::array(rooms)}}}}}}
                        .dump(),
                    Req::GuildEnterGuild);
        EXPECT_EQ(the<MonsTowerData>().checkTowerRedTip(), one.red) << &one - cases;
    }
}

TEST(GuildStores, ListRedPacketsLatestFirstAndMarkWhatCanBeGrabbed) {
    TestStage stage;
    user().uid_ = "7";
    const auto packet = [](int64_t time, int shares, const std::string& grabber) {
        // The parentheses make a list of that many shares of 5 each; zero shares stand for a
        // packet with nothing left.
        return Json{{"time", time},
                    {"red_get_num", Json::array(std::vector<Json>(shares, 5))},
                    {"records", {{grabber, {{"num", 5}}}}}};
    };
    mergeGuild(stage,
               {{"red_envelope", {{"a", packet(5, 1, "7")}, {"b", packet(9, 0, "3")}, {"c", packet(7, 2, "7")}}}},
               Req::GuildMyRedEnvelope);
    const RedBagData& packets = the<RedBagData>();
    ASSERT_EQ(packets.getRedEnvelope().size(), 3u);
    EXPECT_EQ(packets.getRedEnvelope()[0].redId + packets.getRedEnvelope()[1].redId, "bc");
    // Packet b is used up, and the player already took a share of a and c, so nothing is left to
    // grab.
    EXPECT_FALSE(packets.getMyRedEnvelopeRed());
    mergeGuild(stage, {{"envelope_system", {{"my_red_envelope", {{"today_send_times", 2}}}}}}, Req::GuildMyRedEnvelope);
    // Packet d has a share left and was opened by someone else only, which lights the dot. This
    // reply lacks the number sent today, so the 2 from the one before must stay.
    mergeGuild(stage, {{"red_envelope", {{"d", packet(5, 1, "3")}}}}, Req::GuildMyRedEnvelope);
    EXPECT_TRUE(packets.getMyRedEnvelopeRed());
    EXPECT_EQ(packets.sentToday(), 2);
}
