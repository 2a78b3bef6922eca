#include "server/Events.h"
#include "server/ServerLogic.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/SpecialDungeons.h"

class ServerTimedTrial : public ServerLogic {
protected:
    int64_t cycle() { return Events::running(Call{world, now, {}, saved()}, "time")["now_cycle"].toInt(); }
    void sleepUntilCycle(int64_t wanted) {
        while (cycle() != wanted) now += Calendar::day;
    }
    static Json battleIn(const std::string& room, const Json& deck = {{"pos_6", "21_card"}}) {
        return {{"room_id", room}, {"card_deck", deck}};
    }
    Json win(int stars) {
        return ask(Req::TimeDungeonEnd, {{"dungeon_id", saved().state<RunningBattle>().id}, {"star", stars}});
    }
};

TEST_F(ServerTimedTrial, ThreeCyclesFollowEachOtherWithAHeroOfTheirOwn) {
    enrol("Trier", account().lv(40).stuff("stamina", 200));
    for (const auto& [number, hero] : {std::pair{1, "1_card"}, {2, "27_card"}, {3, "6_card"}, {1, "1_card"}}) {
        sleepUntilCycle(number);
        EXPECT_EQ(world.content.table("timedungeonconfig")[std::to_string(number)]["come_card"], hero);
        const int64_t shards = saved().countOf(std::string(hero) + "_patch");
        const std::string room = "time_" + std::to_string(number) + "_3";
        ask(Req::TimeDungeonStart, battleIn(room));
        const Json won = win(2);
        EXPECT_EQ(won["special_dungeon"]["time"]["has_play"][room], 2);
        EXPECT_EQ(saved().countOf(std::string(hero) + "_patch"), shards + 4);
        EXPECT_TRUE(refuses(Req::TimeDungeonStart, battleIn("time_" + std::to_string(number % 3 + 1) + "_1")));
        sleepUntilCycle(0);
        EXPECT_TRUE(refuses(Req::TimeDungeonStart, battleIn(room))) << "between two";
    }
}

TEST_F(ServerTimedTrial, TriesStaminaAndTeamAreChecked) {
    enrol("Sleeper", account());
    sleepUntilCycle(1);
    enrol("Fighter", account().lv(30).stuff("stamina", 13));
    for (const Json& unfit : {battleIn("time_1_3"), battleIn("time_1_9"), battleIn("fly_1"),
                              battleIn("time_1_1", Json::object()), battleIn("time_1_1", {{"pos_4", "leader"}})})
        EXPECT_TRUE(refuses(Req::TimeDungeonStart, unfit)) << unfit;
    const Json sweep{{"room_id", "time_1_1"}};
    ask(Req::TimeDungeonStart, battleIn("time_1_1"));
    win(2);
    EXPECT_TRUE(refuses(Req::DungeonTimeClear, sweep)) << "not with two stars";
    ask(Req::TimeDungeonStart, battleIn("time_1_1"));
    win(3);
    EXPECT_TRUE(refuses(Req::DungeonTimeClear, sweep)) << "no stamina";
    now += Calendar::day;
    EXPECT_EQ(cycle(), 1);
    for (int tries = 0; tries < 3; ++tries) ask(Req::DungeonTimeClear, sweep);
    EXPECT_TRUE(refuses(Req::DungeonTimeClear, sweep)) << "no tries";
}

TEST_F(ServerTimedTrial, ABattleCountsAlthoughItsCycleEndsMeanwhile) {
    enrol("Latecomer", account().lv(20));
    sleepUntilCycle(2);
    while (cycle() == 2) now += Calendar::hour;
    now -= Calendar::hour;
    ask(Req::TimeDungeonStart, battleIn("time_2_1"));
    now += Calendar::hour;
    EXPECT_EQ(win(3)["api_return"]["extra"]["27_card_patch"], 2);
    EXPECT_TRUE(refuses(Req::DungeonTimeClear, {{"room_id", "time_2_1"}}));
}
