#include "server/ServerLogic.h"
#include "server/families/guild/MonsTower.h"

using namespace testing;

namespace {

class ServerTower : public ServerLogic {
protected:
    ServerTower() { world.content.replaceOwn("people", world.content.own("people").with("count", 240)); }

    // Leads a guild whose tower is open, at noon.
    std::string lead(const std::string& name, int vip = 0) {
        enrol(name, account().full().vip(vip));
        now = Calendar::startOf(Calendar::dayOf(now)) + 12 * Calendar::hour;
        ask(Req::KREQLOGIN);
        return saved().property.guild_id;
    }
    Json tower() { return ask(Req::GuildMonsTowerInfo)["mons_tower_info"]; }
    int64_t lifeOf(const Json& room) {
        const Json wave = world.content.table("dungeonstepmonsterconfig")[room["wow"].toText() + "_1"];
        return world.content.table("dungeonmonsterconfig")[wave["pos_5"].toText()]["hp"].toInt();
    }
    Json fight(const Json& room, double share) {
        ask(Req::GuildMonsStart, {{"wow", room["wow"]}, {"card_deck", {{"pos_5", "13_card"}}}});
        return ask(Req::GuildMonsEnd, {{"wow", room["wow"]}, {"dmg", int64_t(share * double(lifeOf(room)))}});
    }
};

}  // namespace

TEST_F(ServerTower, AFightTakesAShareOfTheRoomAndEarnsABoxThatOpensWithTime) {
    lead("Ann");
    const Json before = tower(), room = before["tower_info"]["monster_info"][0];
    const Json after = fight(room, 0.9);
    const double taken =
        after["mons_tower_info"]["tower_info"]["monster_info"][0]["progress"].toReal() - room["progress"].toReal();
    EXPECT_NEAR(taken, 0.2, 0.001) << "no fight counts for more";
    EXPECT_EQ(after["mons_tower_info"]["left_cnt"].toInt(), before["left_cnt"].toInt() - 1);
    EXPECT_GT(after["award_show"][0]["guildToken"].toInt(), 0);
    EXPECT_EQ(ask(Req::GuildMonTowerTop)["mon_tower_top"][0]["total_dmg"].toInt(), int64_t(0.2 * double(lifeOf(room))));
    EXPECT_TRUE(refuses(Req::GuildMonsEnd, {{"wow", room["wow"]}, {"dmg", 5}})) << "that battle is over";

    ask(Req::GuildUnlockMonBox, {{"idx", 1}});
    EXPECT_TRUE(refuses(Req::GuildOpenMonBox, {{"idx", 1}, {"box_type", "normal"}, {"speed_up", 0}}));
    now += 8 * Calendar::hour;
    ask(Req::GuildOpenMonBox, {{"idx", 1}, {"box_type", "normal"}, {"speed_up", 0}});
    EXPECT_TRUE(refuses(Req::GuildOpenMonBox, {{"idx", 1}, {"box_type", "normal"}, {"speed_up", 0}}));
}

TEST_F(ServerTower, MidnightOpensTheChosenFloorAndABattleBegunBeforeIsStillPaid) {
    lead("Ann");
    EXPECT_TRUE(refuses(Req::GuildSetTommorrowFloor, {{"floor", 7}}));
    ask(Req::GuildSetTommorrowFloor, {{"floor", 3}});
    const Json room = tower()["tower_info"]["monster_info"][1];
    ask(Req::GuildMonsStart, {{"wow", room["wow"]}, {"card_deck", {{"pos_5", "13_card"}}}});
    now = Calendar::startOf(Calendar::dayOf(now) + 1) + 30;
    const Json late = ask(Req::GuildMonsEnd, {{"wow", room["wow"]}, {"dmg", lifeOf(room)}});
    EXPECT_EQ(late["mons_tower_info"]["tower_info"]["floor"], 3);
    EXPECT_EQ(late["mons_tower_info"]["tower_info"]["total_progress"].toReal(), 0);
    EXPECT_FALSE(late["msgEx"].toText().empty());
    EXPECT_GT(late["award_show"].size(), 0u);
    EXPECT_TRUE(refuses(Req::GuildMonsStart, {{"wow", "tower3_1"}, {"card_deck", {{"pos_5", "13_card"}}}})) << "night";
}

TEST_F(ServerTower, TwoMembersInOneRoomTakeNoMoreThanItsGuardHasAndAnExpelledOneIsNotStuck) {
    const std::string guid = lead("Ann"), ann = sender;
    ask(Req::GuildEditApplyCondition, {{"apply_condition", {{"on", true}, {"total_strength", 0}}}});
    const std::string bob = enrol("Bob", account().full().room("12_1"));
    ask(Req::GuildApplyGuild, {{"guid", guid}, {"page", 1}});
    ASSERT_EQ(saved().property.guild_id, guid);

    const Json room = tower()["tower_info"]["monster_info"][1], team{{"pos_5", "13_card"}};
    const Json start{{"wow", room["wow"]}, {"card_deck", team}}, end{{"wow", room["wow"]}, {"dmg", lifeOf(room)}};
    double progress = 0;
    for (int fights = 0; fights < 3; ++fights)
        for (const std::string& member : {ann, bob}) {
            sender = member;
            if (ask(Req::GuildMonsStart, start)["msgEx"].exists()) continue;
            progress =
                ask(Req::GuildMonsEnd, end)["mons_tower_info"]["tower_info"]["monster_info"][1]["progress"].toReal();
        }
    EXPECT_NEAR(progress, 1, 1e-3);

    const Json next = tower()["tower_info"]["monster_info"][2]["wow"];
    ask(Req::GuildMonsStart, {{"wow", next}, {"card_deck", team}});
    sender = ann;
    ask(Req::GuildDelMember, {{"del_uid", bob}});
    sender = bob;
    const Json late = ask(Req::GuildMonsEnd, {{"wow", next}, {"dmg", 9}});
    EXPECT_FALSE(late["msgEx"].toText().empty());
    EXPECT_GT(late["award_show"].size(), 0u) << "what he fought for is his";
}

TEST_F(ServerTower, SpoilsGoToWhomTheMasterGivesThemOneEachAndOnce) {
    lead("Ann");
    const Json spoils = ask(Req::GuildSpoilInfo)["spoil_info"]["mon_spoil"];
    const std::vector<Json::Member> all = spoils.members();
    const auto& [item, count] = all.front();
    ask(Req::GuildSpoilApply, {{"item", item}});
    const Json asked = ask(Req::GuildSpoilInfo)["spoil_info"];
    EXPECT_EQ(asked["my_application"], item);
    const std::string first = asked["application"][item][0]["uid"].toText();
    const Json given = ask(Req::GuildSpoilAccept, {{"target", first}})["spoil_info"];
    EXPECT_EQ(given["mon_spoil"][item].toInt(), count.toInt() - 1);
    const Json late = ask(Req::GuildSpoilAccept, {{"target", first}});
    EXPECT_EQ(late["spoil_info"]["mon_spoil"][item].toInt(), count.toInt() - 1);
    EXPECT_FALSE(late["msgEx"].toText().empty());
    EXPECT_FALSE(ask(Req::GuildSpoilApply, {{"item", "1_item"}})["msgEx"].toText().empty()) << "the last has gone";
}

TEST_F(ServerTower, TheGuildsMembersClearTheirFloorInADayOrTwoButLeaveAMateHisPartUntilTheEvening) {
    lead("Ann");
    int days = 0;
    for (double progress = 0; progress < 1 && days < 10; ++days)
        for (int hour = 0; hour < 24 && progress < 1; ++hour) {
            now += Calendar::hour;
            const Json floor = tower()["tower_info"];
            progress = floor["total_progress"].toReal();
            double least = 1;
            for (size_t room = 1; room < TowerRules::rooms; ++room)
                least = std::min(least, floor["monster_info"][room]["progress"].toReal());
            if (Calendar::dateOf(now).hour < 22) EXPECT_LT(least, 0.5) << Calendar::dateOf(now).hour << " o'clock";
        }
    EXPECT_LE(days, 2);
}

TEST_F(ServerTower, AFloorOnWhichOnlyTheOfficersRoomStandsFallsByMorning) {
    lead("Ann");
    now = Calendar::startOf(Calendar::dayOf(now), 23);
    const Json floor = tower()["tower_info"], rooms = floor["monster_info"];
    {
        Call call{world, now, {}, saved()};
        MonsTower& own = towerOf(call, *guildOf(call, call.account.uid));
        own.wounds = {0, lifeOf(rooms[1]), lifeOf(rooms[2]), lifeOf(rooms[3])};
        own.tomorrow = own.floor;
        world.accounts.keep(call.area());
    }
    now += 8 * Calendar::hour;
    EXPECT_EQ(tower()["tower_info"]["floor"].toInt(), floor["floor"].toInt() + 1);
}

TEST_F(ServerTower, ABoughtChallengeOutlivesTheDaysUntilTheFreeOnesAreSpent) {
    lead("Ann", 4);
    const auto left = [&] {
        tower();  // the day's first request turns it, and the next one finds what has grown back since
        return tower()["left_cnt"].toInt();
    };
    const auto fightOnce = [&] {
        for (const Json& room : tower()["tower_info"]["monster_info"].items())
            if (room["progress"].toReal() < 0.9) return void(fight(room, 0.001));
        FAIL() << "no room stands";
    };
    const int64_t free = left();
    ask(Req::GuildBuyMonTowerCnt);
    fightOnce();
    for (int day = 0; day < 2; ++day) {
        now += Calendar::day;
        EXPECT_EQ(left(), free + 1);
    }
    while (left() > 0) fightOnce();
    now += Calendar::day;
    EXPECT_EQ(left(), free);
}
