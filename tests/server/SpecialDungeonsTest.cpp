/*
 * Plays special dungeons through the server's requests and compares the replies with the saved
 * account. A battle's id is found in the saved state after its start, and the end must name it.
 * Opening days, rests and rankings depend on the inherited clock, which the tests move by hand.
 */
#include "rules/battles/DailyTrials.h"
#include "server/ServerLogic.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/Campaign.h"
#include "server/families/battles/SpecialDungeons.h"

using testing::ElementsAre;

namespace {

struct ServerSpecialDungeons : ServerLogic {
    // A win, or a mere start.
    Json fight(const std::string& room, int stars, const Json& deck = {{"pos_6", "21_card"}}) {
        ask(Req::DungeonSpecialStart, {{"room_id", room}, {"card_deck", deck}});
        if (stars == 0) return {};
        return ask(Req::DungeonSpecialEnd, {{"dungeon_id", saved().state<RunningBattle>().id}, {"star", stars}});
    }
    std::vector<std::string> open() {
        // Keeps just the worlds among DailyTrials::kinds, in the reply's order, so others that can
        // be joined don't disturb the comparison.
        std::vector<std::string> worlds;
        for (const Json& world : ask(Req::DungeonSpecialDungeonInfo)["special_dungeon"]["can_join"].items())
            if (std::ranges::count(DailyTrials::kinds, world.toText()) > 0) worlds.push_back(world.toText());
        return worlds;
    }
    // Goes to 01:00 of the next day whatever the hour is now, so a call crosses exactly one
    // midnight.
    void sleepUntilTomorrow() { now = Calendar::startOf(Calendar::dayOf(now) + 1) + Calendar::hour; }
};

}  // namespace

TEST_F(ServerSpecialDungeons, ATrialIsOpenOnItsDaysAndOnTheDayThatItOpensForThePlayer) {
    while (Calendar::dateOf(now).wday != 3) now += Calendar::day;  // a Tuesday: "party" and "food"
    // Tuesday's own trials aren't open to this player yet, and "fly" shows because it has just
    // opened for him. On Wednesday it shows by its own right, and on Thursday neither reason
    // holds.
    enrol("Newcomer", account().room("3_9"));
    EXPECT_THAT(open(), ElementsAre("fly"));
    sleepUntilTomorrow();
    EXPECT_THAT(open(), ElementsAre("fly"));  // Wednesday
    sleepUntilTomorrow();
    EXPECT_THAT(open(), ElementsAre());
    // A closed trial is refused at the start too, not merely left out of the list.
    EXPECT_TRUE(refuses(Req::DungeonSpecialStart, {{"room_id", "fly_1"}, {"card_deck", {{"pos_6", "21_card"}}}}));
}

TEST_F(ServerSpecialDungeons, AWinPaysWhatTheResultShows) {
    enrol("Winner", account().lv(30).vip(5).gold(0).stuff("stamina", 50));
    fight("fly_1", 0);  // the first is free
    EXPECT_EQ(saved().countOf("stamina"), 50);
    const Json result = fight("fly_2", 2)["api_return"];
    // The second fight cost 50 - 44 = 6 stamina.
    EXPECT_EQ(saved().countOf("stamina"), 44);
    // The reply gives the plain gold and the VIP share apart; the account gets them combined. As
    // it began with no gold, its balance is this sum plus the stamina bonus.
    const int64_t won =
        DailyTrials::withBonus(result["extra"]["gold"].toInt(), DailyTrials::percentOf(result["vip_extra"].toReal()));
    EXPECT_GT(won, result["extra"]["gold"].toInt());
    EXPECT_EQ(saved().countOf("gold"), won + result["stamina_bonus"]["gold"].toInt());
    EXPECT_EQ(saved().state<SpecialDungeons>().worlds.at("fly").has_play.at("fly_2"), 2);
}

TEST_F(ServerSpecialDungeons, TriesRestAndTeamAreChecked) {
    const TestAccount ready = account().lv(30).stuff("stamina", 50);
    const Json men{{"pos_6", "21_card"}}, women{{"pos_6", "20_card"}};
    const auto starts = [&](const std::string& room, const Json& deck) {
        return !refuses(Req::DungeonSpecialStart, {{"room_id", room}, {"card_deck", deck}});
    };
    enrol("Fighter", ready);
    EXPECT_FALSE(starts("fly_3", men)) << "asks level 38";
    EXPECT_FALSE(starts("fly_9", men));
    EXPECT_FALSE(starts("sky_1", women));
    // The same room is accepted below with the other deck, so it is the team that is refused here,
    // not the day or the level.
    EXPECT_FALSE(starts("party_1", men));
    EXPECT_FALSE(starts("food_1", {{"pos_6", "leader"}}));
    EXPECT_FALSE(starts("food_1", Json::object()));
    EXPECT_TRUE(starts("party_1", women));

    fight("fly_1", 3);
    EXPECT_FALSE(starts("fly_1", men)) << "rests";
    // Exactly the length of the rest, so this also checks that it is over at that very moment.
    now += DailyTrials::restAfterWin;
    EXPECT_TRUE(starts("fly_1", men));
    // Waits once more, so that the rest can't be the reason for the refusal. The start above was
    // never ended, yet it used up a try.
    now += DailyTrials::restAfterWin;
    EXPECT_FALSE(starts("fly_1", men)) << "no tries left";
    // Seven nights lead back to the same weekday, so the trial's opening days can't decide the
    // result.
    for (int day = 0; day < 7; ++day) sleepUntilTomorrow();
    EXPECT_TRUE(starts("fly_1", men));
}

TEST_F(ServerSpecialDungeons, ASweepTakesAllTriesThatCanBePaid) {
    struct Case {
        int64_t coin;
        int64_t tries, left;
    };
    // A try costs 10 coins and there are two at most: 100 leaves 80, 15 pays for one and leaves 5,
    // and 9 pays for none, which is refused.
    for (const Case& one : {Case{100, 2, 80}, {20, 2, 0}, {15, 1, 5}, {9, 0, 9}}) {
        enrol("Sweeper" + std::to_string(one.coin), account().lv(30).gold(0).coin(one.coin).with([](Account& player) {
            // The gold expected below is that of "fly_1" alone: "fly_2" has two stars, and "fly_3"
            // asks level 38 of a player at 30.
            player.state<SpecialDungeons>().worlds["fly"].has_play = {{"fly_1", 3}, {"fly_2", 2}, {"fly_3", 3}};
        }));
        EXPECT_EQ(refuses(Req::DungeonSpecialClear, {{"dungeon_type", "fly"}}), one.tries == 0);
        EXPECT_EQ(saved().countOf("coin"), one.left);
        EXPECT_EQ(saved().countOf("gold"),
                  one.tries * world.content.own("special_dungeons")["fly_1"]["award"]["gold"].toInt());
    }
    EXPECT_TRUE(refuses(Req::DungeonSpecialClear, {{"dungeon_type", "sky"}}));
}

TEST_F(ServerSpecialDungeons, ALastStandIsRankedForTwoDays) {
    const auto place = [&](const char* board) { return ask(Req::MainSingleTop, {{"top_type", board}})["api_return"]; };
    enrol("Holder", account().lv(60));
    // Sent without fight(), which has no way to pass cross_step.
    ask(Req::DungeonSpecialStart, {{"room_id", "who_1"}, {"card_deck", {{"pos_6", "leader"}}}});
    // Far more steps than there are, to show that the board counts 61 and not the number sent.
    const Json held{{"star", 3}, {"cross_step", 999}};
    const Json won = ask(Req::DungeonSpecialEnd, held.with("dungeon_id", saved().state<RunningBattle>().id));
    EXPECT_EQ(won["api_return"]["extra"]["18_item"], 30);
    EXPECT_EQ(place("who_dungeon")["me"]["value"], 61) << "there are no more";
    // A rank of -1 means that the player isn't on the board; the others on it are there all the
    // same.
    EXPECT_EQ(place("who_yesterday")["me_rank"], -1);
    EXPECT_GT(place("who_yesterday")["top50"].size(), 5u);
    sleepUntilTomorrow();
    EXPECT_EQ(place("who_dungeon")["me_rank"], -1);
    EXPECT_EQ(place("who_yesterday")["me"]["value"], 61);
}

TEST_F(ServerSpecialDungeons, ACityFashionAddsToFewThingsToo) {
    enrol("Dresser", account().lv(45).with([](Account& player) {
        player.property.city_fashion = "1_fashion";
        player.state<SpecialDungeons>().worlds["mon"].has_play["mon_45_1"] = 1;
    }));
    int64_t told = 0;
    for (int day = 0; day < 30; ++day) {
        sleepUntilTomorrow();
        told +=
            ask(Req::DungeonClearExpeditionMon, {{"room_id", "mon_45_1"}})["api_return"]["extra"]["18_item"].toInt();
    }
    // More than 210 in thirty days is more than seven a day on average, so no single day has to
    // show the bonus.
    EXPECT_GT(told, 30 * 7);
    // What the replies promised, added up, is what the account really holds.
    EXPECT_EQ(saved().countOf("18_item"), told);
}
