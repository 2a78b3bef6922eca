/*
 * Follows guilds through their life: searching, founding, joining, posts, expulsion, growth and
 * the made-up members who act while time passes. Requests go out in the name of `sender`, and the
 * results are read from replies or from the stored accounts and area. What the store hands out
 * here is held as a copy, so a test that alters an area has to give it back with keep(). Several
 * tests let hours or a month pass and then look at what a single request has caught up on.
 */
#include "server/ServerLogic.h"
#include "server/families/guild/Guilds.h"

using namespace testing;

namespace {

class ServerGuilds : public ServerLogic {
protected:
    // Runs before the body of a test, so every enrolment and request there meets a count of 240
    // with the other settings of the people unchanged.
    ServerGuilds() { world.content.replaceOwn("people", world.content.own("people").with("count", 240)); }

    // Takes the guild's id and gives back the newcomer's uid, who remains the sender.
    std::string join(const std::string& name, const std::string& guid) {
        enrol(name, account().room("4_1"));
        ask(Req::GuildApplyGuild, {{"guid", guid}, {"page", 1}});
        return sender;
    }
    // A snapshot: it doesn't follow later requests, so it has to be fetched again after each
    // change.
    Guild guild(const std::string& guid) { return world.accounts.area("1").state<GuildsOfArea>().of[guid]; }
    // Gives back the guild's id, not the founder's uid. Tests that need the uid take it from
    // `sender` before anybody else is enrolled.
    std::string found(const std::string& name) {
        enrol(name, account().room("4_1").coin(500).gold(1'000'000));
        ask(Req::GuildCreateGuild, {{"name", name + "s"}});
        ask(Req::GuildEditApplyCondition, {{"apply_condition", {{"on", true}, {"total_strength", 0}}}});
        return saved().property.guild_id;
    }
    // 0 stands for having no guild. An account that names a guild must also be on that guild's
    // list, because what find() returns is dereferenced.
    int postOf(const std::string& uid) {
        const std::string guid = world.accounts.byUid().at(uid).property.guild_id;
        return guid.empty() ? 0 : guild(guid).find(uid)->post;
    }
};

}  // namespace

TEST_F(ServerGuilds, FifteenStandInEachAreaAndAnyoneFindsThem) {
    enrol("Ann", account().room("4_1"));
    const Json first = ask(Req::GuildSearchGuild, {{"page", 1}, {"search_name", ""}})["api_return"];
    EXPECT_EQ(first["total_page"], 2);
    EXPECT_EQ(first["guilds"][0]["lv"], 10);
    EXPECT_EQ(first["guilds"][0]["apply_state"], 1);
    // A page past the end is answered with the last one. Fifteen guilds on two pages leave 7 here
    // after 8 on the first.
    const Json last = ask(Req::GuildSearchGuild, {{"page", 9}, {"search_name", ""}})["api_return"];
    EXPECT_EQ(last["current_page"], 2);
    EXPECT_EQ(last["guilds"].size(), 7u);
    // The search ignores case and is content with a part of the name.
    const Json found = ask(Req::GuildSearchGuild, {{"page", 1}, {"search_name", "crane"}})["api_return"];
    EXPECT_EQ(found["guilds"][0]["name"], "IronCrane");
    // The number on the card has to agree with the list of members that comes with it.
    const Json card = ask(Req::GuildGuildDetails, {{"guid", found["guilds"][0]["guid"]}})["api_return"]["guilds"];
    EXPECT_EQ(card["member"].size(), card["people"].toInt());
}

TEST_F(ServerGuilds, OfOlderSavesAskForTheBestTeamOnly) {
    enrol("Ann", account().room("4_1"));
    const auto asked = [&] {
        return ask(Req::GuildSearchGuild, {{"page", 1}, {"search_name", ""}})["api_return"]["guilds"][0];
    };
    const Json now = asked()["apply_condition"];
    Area area = world.accounts.area("1");
    // Puts the area back into the state of an older save, with a demand that isn't meant for the
    // best team alone. Nothing of this counts until keep() stores the copy.
    area.state<GuildsOfArea>().askForBestTeam = false;
    area.state<GuildsOfArea>().of["1"].leastStrength = 20'000;
    world.accounts.keep({}, {&area});
    // Asking twice shows that the converted demand is stored and isn't converted a second time.
    for (int times = 0; times < 2; ++times) EXPECT_EQ(asked()["apply_condition"], now);
}

TEST_F(ServerGuilds, OneMemberRunsItAndAnotherIsToldByHisOwnRecord) {
    const std::string guid = found("Ann"), ann = sender, bob = join("Bob", guid), cid = join("Cid", guid);
    EXPECT_EQ(postOf(bob), GuildPosts::ordinary);
    // Cid joined last and speaks here, and an ordinary member may not write the notice.
    EXPECT_TRUE(refuses(Req::EditGuildNotice, {{"notice", "mine"}}));

    sender = ann;
    // Position 2 is the deputy's, and the title comes with it.
    ask(Req::GuildAppointPosition, {{"appoint_uid", bob}, {"position", 2}});
    EXPECT_TRUE(world.accounts.byUid().at(bob).titles.contains("7_title"));
    sender = bob;
    ask(Req::MainUseTitle, {{"title_id", "7_title"}});
    sender = ann;
    // Naming the same deputy again must not take the title away and hand it back, as that would
    // also undo his choice to wear it.
    ask(Req::GuildAppointPosition, {{"appoint_uid", bob}, {"position", 2}});
    EXPECT_EQ(world.accounts.byUid().at(bob).property.use_title, "7_title") << "he was only confirmed";
    // There is one deputy at a time: Cid's appointment puts Bob back among the ordinary members
    // and takes his title.
    ask(Req::GuildAppointPosition, {{"appoint_uid", cid}, {"position", 2}});
    EXPECT_EQ(postOf(bob), GuildPosts::ordinary);
    EXPECT_FALSE(world.accounts.byUid().at(bob).titles.contains("7_title"));
    // The key is spelled this way in the request and must stay so. The post goes over whole, and
    // the old master becomes an ordinary member.
    ask(Req::GuildAbdication, {{"accpet_uid", cid}});
    EXPECT_EQ(postOf(cid), GuildPosts::master);
    EXPECT_EQ(postOf(ann), GuildPosts::ordinary);

    // Ann's window still shows her as the master: she is told how things stand.
    const Json late = ask(Req::GuildDelMember, {{"del_uid", bob}});
    EXPECT_FALSE(late["msgEx"].toText().empty());
    // All three are still there: the late order was answered with a message and the present list,
    // but Bob was not removed.
    EXPECT_EQ(late["guild"]["member_system"]["member"].size(), 3u);

    sender = cid;
    ask(Req::GuildDelMember, {{"del_uid", bob}});
    sender = bob;
    // Bob sent nothing himself, yet his own account has already lost the guild.
    EXPECT_EQ(ask(Req::CheckGuildInfo)["property"]["guild_id"], "");
    EXPECT_TRUE(refuses(Req::GuildEnterGuild));
    // Being expelled also shuts him out of guild events for now, as leaving of his own accord
    // does.
    EXPECT_FALSE(saved().property.can_join_guild_active);

    sender = cid;
    // A master can't simply leave while the guild stands. He has to hand it over or dissolve it.
    EXPECT_TRUE(refuses(Req::GuildQuit));
    ask(Req::GuildDelGuild);
    // Dissolving clears the accounts of the other members too, though Ann has sent no request
    // since.
    EXPECT_EQ(postOf(ann), 0);
    EXPECT_FALSE(saved().titles.contains("8_title"));
}

TEST_F(ServerGuilds, WhoHasChangedGuildsMayJoinItsEventsOnTheNextDay) {
    const std::string guid = found("Ann"), bob = join("Bob", guid);
    ask(Req::GuildQuit);
    ask(Req::GuildApplyGuild, {{"guid", guid}, {"page", 1}});
    // Returning to the very same guild counts as a change as well.
    EXPECT_FALSE(saved().property.can_join_guild_active);
    now += Calendar::day;
    // The permission comes back with a request on the next day, not with the joining itself.
    EXPECT_EQ(ask(Req::GuildMyGuildTripod)["property"]["can_join_guild_active"], true);
}

TEST_F(ServerGuilds, ADeputyReplacesAMasterOnlyAfterAWeek) {
    const std::string guid = found("Ann"), ann = sender, bob = join("Bob", guid);
    sender = ann;
    ask(Req::GuildAppointPosition, {{"appoint_uid", bob}, {"position", 2}});
    sender = bob;
    // The days add up: after 6 the request changes nothing, and after 6 + 2 = 8 the master has
    // been silent for more than a week and loses her post to the deputy who asks.
    for (const auto& [days, post] : {std::pair{6, GuildPosts::deputy}, {2, GuildPosts::master}}) {
        now += days * Calendar::day;
        ask(Req::GuildDelLasyLeader);
        EXPECT_EQ(postOf(bob), post);
    }
    EXPECT_EQ(postOf(ann), GuildPosts::ordinary);
}

TEST_F(ServerGuilds, AFounderWhoAdvertisesHasTenMembersOnTheFirstDay) {
    const std::string guid = found("Ann");
    // The advertisement comes ten hours after the founding, so there is a stretch without one
    // before the hours that are counted.
    now += 10 * Calendar::hour;
    ask(Req::GuildDditIntroduce, {{"introduce", "Join!"}});
    for (int hour = 0; hour < 24; ++hour) {
        now += Calendar::hour;
        ask(Req::GuildEnterGuild);
    }
    // Ann is one of the ten, so at least nine have come by themselves.
    EXPECT_GE(guild(guid).members.size(), 10u);
}

TEST_F(ServerGuilds, AFounderWhoDonatesDailyOpensTheTowerWithinTenDays) {
    const std::string guid = found("Ann");
    ask(Req::GuildDditIntroduce, {{"introduce", "Join!"}});
    for (int day = 0; day < 10; ++day) {
        // Within a day she gives stone until the server refuses. This relies on refuses() sending
        // the request for real, so that each round which isn't refused is a donation made.
        now += Calendar::day;
        while (!refuses(Req::GuildMyDonate, {{"donate_type", "stone"}})) continue;
    }
    EXPECT_GE(guild(guid).lv, 4);
    // The upper bound matters as much as the lower: one diligent founder shall reach level 4 or 5
    // in ten days, but no more.
    EXPECT_LT(guild(guid).lv, 6);
}

TEST_F(ServerGuilds, ItsTasksLeadToNoBuildingThatIsStillClosed) {
    enrol("Ann", account().room("7_1").coin(500).gold(1'000'000));
    ask(Req::GuildCreateGuild, {{"name", "Anns"}});
    // Gathers the ids from every page into one set, so it doesn't matter on which page a task
    // stands.
    const auto tasks = [&] {
        std::set<std::string> ids;
        for (const Json& page : ask(Req::ActiveGetUsualActiveInfo)["usual_award"].items())
            for (const Json& row : page["daily_task"]["award"].items()) ids.insert(row["award_id"].toText());
        return ids;
    };
    // A new guild has the prayer from the start, while the dragon and the tower are still closed
    // to it.
    EXPECT_THAT(tasks(), AllOf(Contains("pray"), Not(Contains("dragon")), Not(Contains("tower"))));
    Area area = world.accounts.area("1");
    // Raises the level in the stored area instead of donating for it. At 4 both buildings are
    // open, and their tasks must appear with them.
    area.state<GuildsOfArea>().of[saved().property.guild_id].lv = 4;
    world.accounts.keep(area);
    EXPECT_THAT(tasks(), IsSupersetOf({"pray", "dragon", "tower"}));
}

TEST_F(ServerGuilds, MadeUpOfficersAnswerAnApplication) {
    enrol("Ann", account().full());
    ask(Req::GuildApplyGuild, {{"guid", "1"}, {"page", 1}});
    // This guild doesn't admit him at once, so the application waits in his account.
    EXPECT_EQ(saved().property.apply_guid.size(), 1u);
    // Hourly requests give the made-up officers time to decide. He must be a member within 14
    // hours.
    for (int hour = 0; hour < 14; ++hour) {
        now += Calendar::hour;
        ask(Req::CheckGuildInfo);
    }
    EXPECT_EQ(saved().property.guild_id, "1");
    EXPECT_EQ(ask(Req::MailGetMails)["mails"][0]["title"], "Your guild")
        << "though it was his own request that found it";
}

TEST_F(ServerGuilds, NewcomersWhoBeginAsMastersTakeNobodyFromAPlayersGuild) {
    // A full account is put into a guild at its login. The snapshot is taken right after that,
    // before the next newcomer appears.
    const auto begin = [&](const std::string& name) {
        enrol(name, account().full());
        ask(Req::KREQLOGIN);
        return guild(saved().property.guild_id);
    };
    const Guild anns = begin("Ann");
    // Without a guild of some size the comparison at the end would prove little, so the test stops
    // here if Ann's is small.
    ASSERT_GT(anns.members.size(), 10u);
    for (const char* name : {"Bob", "Cid", "Dan", "Eve"}) begin(name);
    // Four more guilds had to be manned meanwhile, and none of their members may come out of
    // Ann's.
    EXPECT_EQ(guild(anns.guid).members.size(), anns.members.size());
}

TEST_F(ServerGuilds, ASilentMonthLeavesEachGuildStandingAndNoDeedOfOldDaysCounted) {
    enrol("Ann", account().room("4_1"));
    // The first request sets the starting point. The second has to make up for thirty days at one
    // go.
    ask(Req::CheckGuildInfo);
    now += 30 * Calendar::day;
    ask(Req::CheckGuildInfo);
    const Area area = world.accounts.area("1");
    EXPECT_EQ(area.state<GuildsOfArea>().of.size(), 15u);
    int64_t deeds = 0;
    for (const auto& [guid, one] : area.state<GuildsOfArea>().of) {
        // Members may leave in a month, but no guild may shrink below three.
        EXPECT_GE(one.members.size(), 3u) << one.name;
        // `today` may hold the deeds of the current day alone. If the month's were piled up in it,
        // this sum would grow with each day that was caught up on.
        for (const auto& [uid, member] : one.members) deeds += amountIn(member.today, "donate");
        ASSERT_FALSE(one.log.empty());
        EXPECT_GT(one.log.back().time, now - 8 * Calendar::day) << "no player is told that any more";
    }
    EXPECT_LT(deeds, 300);
}

// He founds it within the very request that creates him.
TEST_F(ServerGuilds, AVeteranHearsOfHisGuildAtHisFirstLogin) {
    // Built by hand because there is no sender yet in whose name ask() could speak. The pair of
    // open_id and area_id is what the new account is found by afterwards.
    const Incoming login{Req::KREQLOGIN,
                         std::string(Requests::methodOf(Req::KREQLOGIN)),
                         "",
                         {{"open_id", "veteran"}, {"area_id", "11"}},
                         ++retry,
                         true};
    EXPECT_EQ(answerRequest(world, allRoutes(), login, now)["rc"], 0);
    const Account* veteran = world.accounts.find("veteran", "11");
    ASSERT_TRUE(veteran);
    EXPECT_NE(veteran->property.guild_id, "");
}
