/*
 * Asks for each lord's rank while the ranking is open and notes the award the table promises for
 * it, then collects all mail well after the close and compares. The lords start with none of the
 * item, so their count is the award itself.
 */
#include "server/Events.h"
#include "server/ServerLogic.h"

// Two lords among the first, and one below the least power that counts.
TEST_F(ServerLogic, PowerRankingSendsEachRankItsAwardsOnce) {
    const std::string lords[]{enrol("First", account().full().stuff("10_item", 0)),
                              enrol("Second", account().full().lv(90).stuff("10_item", 0)),
                              enrol("Weak", account().stuff("10_item", 0))};
    const auto window = Events::windowOf(world.content, "card_god", saved(), now);
    now = window->start + 1;
    std::vector<int64_t> promised;
    for (const std::string& uid : lords) {
        sender = uid;
        const Json rank = ask(Req::MainSingleTop, {{"top_type", "total_strength"}})["api_return"]["me_rank"];
        promised.push_back(world.content.table("cardgodawardconfig")[rank.toText()]["other_award"]["10_item"].toInt());
    }
    EXPECT_GT(promised[0], promised[1]);
    EXPECT_GT(promised[1], promised[2]);

    now = window->end + 10 * Calendar::day;
    for (size_t i = 0; i < std::size(lords); ++i) {
        sender = lords[i];
        // The second round must add nothing, or an award would be paid twice.
        for (int times = 0; times < 2; ++times) answer(Req::MailGetAllAward, {});
        EXPECT_EQ(saved().countOf("10_item"), promised[i]) << saved().property.username;
    }
}
