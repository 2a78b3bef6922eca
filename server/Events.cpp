/*
 * Works out from a calendar row and an account when an event runs. A row first becomes a rhythm of
 * days, from which the window that contains today, or else the next one, is computed; with several
 * weekdays the nearest is chosen. In areas of full accounts the gaps between windows are closed,
 * except for double awards. Because a window may still lie ahead, callers that need a running
 * event also ask `runsAt`.
 */
#include "server/Events.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Routes.h"

namespace {

constexpr std::string_view doubles[] = {"one_doule_award", "all_doule_award"};  // the player's own, everybody's
constexpr int64_t alwaysAhead = 14;

// The game day 0 was a Thursday.
int64_t firstDayNamed(const Json& weekday) {
    // The order matters, as the place is the number of days after a Thursday: "sunday" gives 3.
    constexpr std::string_view names[] = {"thursday", "friday", "saturday", "sunday", "monday", "tuesday", "wednesday"};
    const auto found = std::ranges::find(names, weekday.needText());
    if (found == std::end(names)) weekday.fail("is no day of the week");
    return found - names;
}

enum class Gaps { kept, closed };

// On which day the first window of a row begins, and how many days after it the next. 0: there is none.
struct Rhythm {
    int64_t first = 0, every = 0;
};

// None while the account's own day hasn't come.
std::optional<Rhythm> rhythmOf(const Json& row, const Account& account) {
    Rhythm rhythm{row["from"].toInt(), row["every"].toInt()};
    // A weekday sets the period to 7, whatever "every" says. A "from" of 7 with "monday" begins on
    // day 11; "from" has to be a multiple of 7 for the weekday to hold.
    if (row["on"].exists()) rhythm = {rhythm.first + firstDayNamed(row["on"]), 7};
    if (const std::string since = row["since"].toText(); !since.empty()) {
        const auto ownDay = allRoutes().ownDays.find(since);
        if (ownDay == allRoutes().ownDays.end()) row["since"].fail("names no day of an account");
        const int64_t day = ownDay->second(account);
        if (day <= 0) return {};
        // With "since", "from" counts from the account's own day: day 100 and a "from" of 1 give
        // day 101.
        rhythm.first += day;
    }
    return rhythm;
}

// Each window begins as soon as the one before has ended, and the first lies long ago.
Rhythm withoutGaps(const std::optional<Rhythm>& rhythm, int64_t days) {
    // Taking the remainder keeps the phase: a first day of 11 with 3 days gives windows from days
    // 2, 5, 8, 11 and so on. A missing rhythm begins at day 0.
    return {rhythm.value_or(Rhythm{}).first % days, days};
}

std::optional<Events::Window> windowOfRow(const Json& row, const Account& account, int64_t now, Gaps gaps) {
    const int hour = int(row["hour"].toInt());
    const int64_t today = Calendar::dayOf(now, hour), days = row["days"].toInt();
    const auto lasting = [hour](int64_t firstDay, int64_t length, int64_t number) {
        return Events::Window{Calendar::startOf(firstDay, hour), Calendar::startOf(firstDay + length, hour), number};
    };
    // Without "days" an event has no end. It is told as a window from today that moves along
    // daily, and its number stays 0.
    if (days <= 0) return lasting(today, alwaysAhead, 0);

    std::optional<Rhythm> rhythm = rhythmOf(row, account);
    if (gaps == Gaps::closed) rhythm = withoutGaps(rhythm, days);
    if (!rhythm) return {};
    const auto [first, every] = *rhythm;
    // With first 10, every 7 and 3 days, day 11 gives window 0, days 10 to 12. On day 14 that one
    // is over, so window 1 from day 17 is answered. Before day 10 it is window 0, still to come.
    const int64_t begun = every > 0 && today > first ? (today - first) / every : 0;
    const bool isOver = today >= first + begun * every + days;
    if (isOver && every <= 0) return {};
    const int64_t number = begun + isOver;
    return lasting(first + number * every, days, number);
}

// The same for a row that may have several days of the week. Without gaps one of them is enough.
std::optional<Events::Window> nearestWindow(const Json& row, const Account& account, int64_t now, Gaps gaps) {
    const Json on = row["on"];
    if (!on.isArray()) return windowOfRow(row, account, now, gaps);
    if (gaps == Gaps::closed) return windowOfRow(row.with("on", on[0]), account, now, gaps);
    std::optional<Events::Window> nearest;
    for (size_t place = 0; place < on.size(); ++place) {
        auto window = windowOfRow(row.with("on", on[place]), account, now, gaps);
        // The earliest end wins, so a running window goes before one of the same length that is
        // still to come.
        if (!window || (nearest && nearest->end <= window->end)) continue;
        // Each weekday counts its own weeks, so the place keeps their numbers apart: of two days,
        // the second in week 1 gets 1 * 2 + 1 = 3. Numbers rise with time if the list goes from
        // Thursday on.
        window->number = window->number * int64_t(on.size()) + int64_t(place);
        nearest = window;
    }
    return nearest;
}

Json told(const Json& row, const Events::Window& window) {
    Json fields = row;
    for (const char* key : {"on", "from", "every", "days", "hour", "since", "cycles", "factor"})
        fields = fields.with(key, {});
    // Cycles count from 1: with 3 cycles, window 7 is told as cycle 2.
    if (const int64_t cycles = row["cycles"].toInt()) fields = fields.with("now_cycle", window.number % cycles + 1);
    return fields.with({{"start_time", window.start}, {"end_time", window.end}});
}

Gaps gapsFor(const Content& content, const Account& account) {
    return content.own("areas")[account.areaId]["full_account"].toBool() ? Gaps::closed : Gaps::kept;
}

Json toldOf(const Json& rows, const Call& call, Gaps gaps) {
    std::vector<Json::Member> windows;
    for (const auto& [event, row] : rows.members()) {
        // These entries hold one row for each feature, hence the recursion. Their gaps are kept
        // even in an area of full accounts, where awards would otherwise be doubled without end;
        // `factorOf` reckons the same way.
        if (std::ranges::count(doubles, event))
            windows.push_back({event, toldOf(row, call, Gaps::kept)});
        else if (const auto window = nearestWindow(row, call.account, call.now, gaps))
            windows.push_back({event, told(row, *window)});
    }
    return Json::object(windows);
}

}  // namespace

std::optional<Events::Window> Events::windowOf(const Json& row, const Account& account, int64_t now) {
    return nearestWindow(row, account, now, Gaps::kept);
}

std::optional<Events::Window> Events::windowOf(const Content& content, std::string_view event, const Account& account,
                                               int64_t now) {
    const Json row = content.own("events")[event];
    return row.exists() ? nearestWindow(row, account, now, gapsFor(content, account)) : std::nullopt;
}

Json Events::running(const Call& call, std::string_view event) {
    const auto window = windowOf(call.content(), event, call.account, call.now);
    return window && window->runsAt(call.now) ? told(call.own("events")[event], *window) : Json();
}

int64_t Events::factorOf(const Call& call, std::string_view feature, std::optional<int64_t> at) {
    const int64_t moment = at.value_or(call.now);
    for (const std::string_view kind : doubles) {
        const Json row = call.own("events")[kind][feature];
        if (!row.exists()) continue;
        const auto window = windowOf(row, call.account, moment);
        // The first kind that runs decides, the player's own before everybody's, so two doublings
        // don't multiply. A row without "factor" gives 2.
        if (window && window->runsAt(moment)) return row["factor"].toInt(2);
    }
    return 1;
}

Json Events::toldTo(const Call& call) {
    return toldOf(call.own("events"), call, gapsFor(call.content(), call.account));
}
