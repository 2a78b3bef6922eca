/*
 * Checks when events are held, first by asking for their windows directly and then through the
 * awards that the server pays. A window is worked out from a config row, the account and a moment,
 * and includes its start but not its end. The later tests put their own rows into the content, or
 * move the server's clock across the edges of a window.
 */
#include "server/Events.h"
#include "server/ServerLogic.h"
#include "server/families/awards/Rewards.h"

using namespace testing;

namespace {

// Days below 1 run back into February: -1 is Friday the 27th and -2 is Thursday the 26th.
int64_t moment(int day, int hour) {
    return Calendar::momentOf({.year = 2026, .month = 3, .day = day, .hour = hour});  // the first is a Sunday
}

}  // namespace

TEST(Events, AWindowIsTheOneThatRunsOrTheNext) {
    Account newcomer;
    // Rows with "since": "first_visit" count from this day, the 4th, as day 0. So "from": 9 with
    // two days runs from the 13th to the 15th.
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
    // The cases sit on the edges. At 7 on Thursday the 5th last week's event still runs, and at 8
    // the new one has begun. A weekly row that is over gives the next week's window, but seven
    // days since the first visit are gone for good on the 11th.
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.row) + " at " + Calendar::write("%m-%d %H:%M", c.now));
        const auto window = Events::windowOf(Json::parse(c.row), newcomer, c.now);
        // No window is written as 0 and 0 in the table.
        EXPECT_EQ(window ? window->start : 0, c.start);
        EXPECT_EQ(window ? window->end : 0, c.end);
    }
    EXPECT_FALSE(Events::windowOf(Json::parse(R"({"since": "first_visit", "days": 7})"), {}, moment(1, 0)))
        << "who hasn't come yet has no days of his own";
}

// Among veterans an event is held again as soon as its days are over; in other areas it keeps its gaps.
TEST(Events, VeteransKnowNoGaps) {
    // A row of four days every 28 leaves a gap of 24. On day 4 the next window is 28 to 32 in
    // other areas, but 4 to 8 among veterans. On day 27 six runs of four days have passed, so
    // theirs is 24 to 28. With "hour": 5 the first window still runs at midnight of day 4, as it
    // ends five hours later.
    const int64_t start = moment(1, 0), hour = Calendar::hour;
    // Puts the row's cycle in step with the start, so that day 0 of the table is the first day of
    // a window.
    const int64_t first = Calendar::dayOf(start) % 28;  // of a row that begins on that day
    const struct {
        std::string row;
        double day;                // since the start
        int64_t from, to;          // in days since then
        int64_t openFrom, openTo;  // among veterans
    } cases[] = {
        {R"("every": 28, "days": 4)", 0, 0, 4, 0, 4},
        {R"("every": 28, "days": 4)", 3.9, 0, 4, 0, 4},
        {R"("every": 28, "days": 4)", 4, 28, 32, 4, 8},
        {R"("every": 28, "days": 4)", 27, 28, 32, 24, 28},
        {R"("every": 28, "days": 4, "hour": 5)", 4, 0, 4, 0, 4},
        {R"("every": 28, "days": 28)", 27, 0, 28, 0, 28},
    };
    Content content(programFolder() / "res");
    Account lord;
    lord.areaId = "1";
    const Json areas = content.own("areas");
    for (const auto& c : cases)
        for (const bool veterans : {false, true}) {
            SCOPED_TRACE(c.row + " on day " + std::to_string(c.day) + (veterans ? " among veterans" : ""));
            const Json row = Json::parse(R"({"from": )" + std::to_string(first) + ", " + c.row + "}");
            content.replaceOwn("events", {{"fair", row}});
            // The same area is tried with full_account off and on, with nothing else changed
            // between the two.
            content.replaceOwn("areas", areas.with("1", areas["1"].with("full_account", veterans)));
            const auto window = Events::windowOf(content, "fair", lord, start + int64_t(c.day * double(Calendar::day)));
            // Must stop the test here, since the window is read through the pointer below.
            ASSERT_TRUE(window);
            // A row without an hour counts as 0 and begins at midnight.
            const int64_t begins = start + row["hour"].toInt() * hour;
            EXPECT_EQ(window->start, begins + (veterans ? c.openFrom : c.from) * Calendar::day);
            EXPECT_EQ(window->end, begins + (veterans ? c.openTo : c.to) * Calendar::day);
        }
}

class DoubleAwards : public ServerLogic {};

TEST_F(DoubleAwards, AreThoseOfTheMomentAtWhichADeedStarts) {
    enrol("Ann", account().room("3_1").lv(20));
    // Returns the whole result and not just the gold, because the experience and beishu_show are
    // compared too.
    const auto goldOfASweep = [&] {
        return ask(Req::DungeonClear, {{"room_id", "1_1"}, {"user_stamina", true}, {"times", 1}})["api_return"];
    };
    // Sets the clock before the start and again before the end, so a battle can lie across the
    // edge of an event. Both moments are given outright, so the order in which two calls run
    // doesn't matter.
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
    // The very first second of the window must already pay double. Only the gold doubles; the
    // leader's experience stays as it was.
    now = window["start_time"].toInt();
    const Json doubled = goldOfASweep();
    EXPECT_EQ(doubled["gold"].toInt(), 2 * plain["gold"].toInt());
    EXPECT_EQ(doubled["leader_exp"], plain["leader_exp"]);
    EXPECT_EQ(doubled["beishu_show"].size(), 1u);

    const int64_t midnight = window["end_time"].toInt();
    // The first battle starts a minute before the event ends and finishes a minute after. It still
    // pays twice as much as one fought wholly afterwards, so the start decides.
    EXPECT_EQ(goldOfAWin(midnight - 60, midnight + 60), 2 * goldOfAWin(midnight + 120, midnight + 180));
}
