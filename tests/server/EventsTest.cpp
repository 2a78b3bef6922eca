#include "server/Events.h"
#include "server/ServerLogic.h"
#include "server/families/awards/Rewards.h"

using namespace testing;

namespace {

int64_t moment(int day, int hour) {
    return Calendar::momentOf({.year = 2026, .month = 3, .day = day, .hour = hour});  // the first is a Sunday
}

}  // namespace

TEST(Events, AWindowIsTheOneThatRunsOrTheNext) {
    Account newcomer;
    newcomer.state<Rewards>().firstDay = Calendar::dayOf(moment(4, 0));
    const struct {
        const char* row;
        int64_t now, start, end;
    } cases[] = {
        {R"({"on": "sunday", "days": 1})", moment(1, 0), moment(1, 0), moment(2, 0)},
        {R"({"on": "sunday", "days": 1})", moment(2, 0), moment(8, 0), moment(9, 0)},
        {R"({"on": "friday", "days": 5})", moment(3, 23), moment(-1, 0), moment(4, 0)},
        {R"({"on": "thursday", "hour": 8, "days": 7})", moment(5, 7), moment(-2, 8), moment(5, 8)},
        {R"({"on": "thursday", "hour": 8, "days": 7})", moment(5, 8), moment(5, 8), moment(12, 8)},
        {R"({"since": "first_visit", "days": 7})", moment(10, 23), moment(4, 0), moment(11, 0)},
        {R"({"since": "first_visit", "from": 9, "days": 2})", moment(5, 0), moment(13, 0), moment(15, 0)},
        {R"({"since": "first_visit", "days": 7})", moment(11, 0), 0, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.row) + " at " + Calendar::write("%m-%d %H:%M", c.now));
        const auto window = Events::windowOf(Json::parse(c.row), newcomer, c.now);
        EXPECT_EQ(window ? window->start : 0, c.start);
        EXPECT_EQ(window ? window->end : 0, c.end);
    }
    EXPECT_FALSE(Events::windowOf(Json::parse(R"({"since": "first_visit", "days": 7})"), {}, moment(1, 0)))
        << "who hasn't come yet has no days of his own";
}

class DoubleAwards : public ServerLogic {};

TEST_F(DoubleAwards, AreThoseOfTheMomentAtWhichADeedStarts) {
    enrol("Ann", account().room("3_1").lv(20));
    const auto goldOfASweep = [&] {
        return ask(Req::DungeonClear, {{"room_id", "1_1"}, {"user_stamina", true}, {"times", 1}})["api_return"];
    };
    const auto goldOfAWin = [&](int64_t start, int64_t end) {
        now = start;
        const Json started =
            ask(Req::DungeonStart, {{"room_id", "1_1"}, {"card_deck", {{"pos_1", "leader"}, {"pos_2", "21_card"}}}});
        now = end;
        return ask(Req::DungeonEnd,
                   {{"dungeon_id", started["api_return"]["dungeon_id"]}, {"star", 3}})["api_return"]["gold"]
            .toInt();
    };
    now = moment(6, 12);  // a Friday
    const Json plain = goldOfASweep();
    EXPECT_TRUE(plain["beishu_show"].empty());
    const Json window = ask(Req::MainActivesTime)["active_time"]["all_doule_award"]["normal_dungeon"];
    EXPECT_EQ(window["start_time"], moment(7, 0));
    now = window["start_time"].toInt();
    const Json doubled = goldOfASweep();
    EXPECT_EQ(doubled["gold"].toInt(), 2 * plain["gold"].toInt());
    EXPECT_EQ(doubled["leader_exp"], plain["leader_exp"]);
    EXPECT_EQ(doubled["beishu_show"].size(), 1u);

    const int64_t midnight = window["end_time"].toInt();
    EXPECT_EQ(goldOfAWin(midnight - 60, midnight + 60), 2 * goldOfAWin(midnight + 120, midnight + 180));
}
