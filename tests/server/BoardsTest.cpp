/*
 * Asks the server for its rankings and checks their order, the player's own place and the copies
 * kept of earlier days. The tests set the clock and change the saved area directly, then read the
 * boards through the same request a client sends.
 */
#include "server/ServerLogic.h"
#include "server/families/battles/Arenas.h"

using namespace testing;

class ServerBoards : public ServerLogic {
protected:
    Json board(const std::string& type) { return ask(Req::MainSingleTop, {{"top_type", type}})["api_return"]; }
    // Keeps the order of the rows, so comparing two results compares the rankings themselves.
    std::vector<std::string> names(const std::string& type) {
        std::vector<std::string> found;
        for (const Json& row : board(type)["top50"].items()) found.push_back(row["name"].toText());
        return found;
    }
};

TEST_F(ServerBoards, RankTheWholeArea) {
    now = Calendar::read("2026-03-05 12:00:00");
    enrol("Ann", account().full());
    std::vector<std::string> categories;
    for (const Json& category : ask(Req::MainTotalTops)["tops"].items())
        for (const auto& [name, types] : category.members()) {
            categories.push_back(name);
            for (const Json& type : types.items()) {
                SCOPED_TRACE(type);
                const Json shown = board(type.toText());
                const std::vector<Json> rows = shown["top50"].items();
                ASSERT_FALSE(rows.empty());
                // Values may be equal but must not rise from one row to the next.
                EXPECT_TRUE(
                    std::ranges::is_sorted(rows, std::greater{}, [](const Json& row) { return row["value"].toInt(); }));
                // Ranks count from one, so rank 1 is compared with rows[0]. A rank of 0, or one
                // beyond the rows shown, has no row to compare with.
                if (const int64_t rank = shown["me_rank"].toInt(); rank > 0 && rank <= std::ssize(rows))
                    EXPECT_EQ(rows[size_t(rank - 1)], shown["me"]);
            }
        }
    // Stops the test before categories[3] could be read out of range.
    ASSERT_GE(categories.size(), 4);
    EXPECT_EQ(categories[3], "popular");  // the gift records open it by its place
    EXPECT_TRUE(refuses(Req::MainSingleTop, {{"top_type", "nothing"}}));
}

TEST_F(ServerBoards, KeepTheLadderAsItStoodAtMidnightAndOnMonday) {
    now = Calendar::read("2026-03-05 12:00:00");
    enrol("Ann", account().full());
    const std::vector<std::string> first = names("pvp_offline");
    const auto overtake = [&] {
        // The area is changed in a local variable and counts for the server once it is kept. The
        // rotation sends the first of the ladder to its end and moves the others up by one.
        Area area = world.accounts.area("1");
        std::ranges::rotate(area.state<ArenaLadders>().of["pvp"].uids,
                            area.state<ArenaLadders>().of["pvp"].uids.begin() + 1);
        world.accounts.keep(area);
        return names("pvp_offline");
    };
    now += Calendar::day;
    EXPECT_EQ(names("pvp_yesterday"), first);
    const std::vector<std::string> second = overtake();
    // Were the two orders alike, the comparisons below could not tell an old copy from the present
    // ladder.
    EXPECT_NE(second, first);
    EXPECT_EQ(names("pvp_yesterday"), first);
    now += Calendar::day;
    EXPECT_EQ(names("pvp_yesterday"), second);
    EXPECT_EQ(names("pvp_week"), first);
    now += 2 * Calendar::day;  // Monday
    EXPECT_EQ(names("pvp_week"), second);
}
