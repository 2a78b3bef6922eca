#include "server/Events.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Routes.h"

namespace {

constexpr std::string_view doubles[] = {"one_doule_award", "all_doule_award"};  // the player's own, everybody's
constexpr int64_t alwaysAhead = 14;

// The game day 0 was a Thursday.
int64_t firstDayNamed(const Json& weekday) {
    constexpr std::string_view names[] = {"thursday", "friday", "saturday", "sunday", "monday", "tuesday", "wednesday"};
    const auto found = std::ranges::find(names, weekday.needText());
    if (found == std::end(names)) weekday.fail("is no day of the week");
    return found - names;
}

enum class Gaps { kept, closed };

std::optional<Events::Window> windowOfRow(const Json&, const Account&, int64_t now, Gaps);

// Of a row with several days of the week.
std::optional<Events::Window> nearestOf(const Json& row, const Account& account, int64_t now, Gaps gaps) {
    std::optional<Events::Window> nearest;
    const int64_t weekdays = int64_t(row["on"].size());
    for (int64_t place = 0; place < weekdays; ++place) {
        auto window = windowOfRow(row.with("on", row["on"][size_t(place)]), account, now, gaps);
        if (!window || (nearest && nearest->end <= window->end)) continue;
        window->number = window->number * weekdays + place;
        nearest = window;
    }
    return nearest;
}

std::optional<Events::Window> windowOfRow(const Json& row, const Account& account, int64_t now, Gaps gaps) {
    if (row["on"].isArray()) return nearestOf(row, account, now, gaps);
    const int hour = int(row["hour"].toInt());
    const int64_t today = Calendar::dayOf(now, hour), days = row["days"].toInt();
    const auto lasting = [hour](int64_t firstDay, int64_t length, int64_t number) {
        return Events::Window{Calendar::startOf(firstDay, hour), Calendar::startOf(firstDay + length, hour), number};
    };
    if (days <= 0) return lasting(today, alwaysAhead, 0);

    int64_t first = row["from"].toInt(), every = row["every"].toInt();
    if (row["on"].exists()) {
        first += firstDayNamed(row["on"]);
        every = 7;
    }
    if (const std::string since = row["since"].toText(); !since.empty()) {
        const auto ownDay = allRoutes().ownDays.find(since);
        if (ownDay == allRoutes().ownDays.end()) row["since"].fail("names no day of an account");
        const int64_t day = ownDay->second(account);
        if (day <= 0 && gaps == Gaps::kept) return {};
        first += day;
    }
    if (every <= 0 && gaps == Gaps::closed) every = days;
    if (every <= 0) return today < first + days ? std::optional(lasting(first, days, 0)) : std::nullopt;
    const int64_t begun = today < first ? 0 : (today - first) / every;
    const int64_t number = today < first + begun * every + days ? begun : begun + 1;
    Events::Window window = lasting(first + number * every, days, number);
    if (gaps == Gaps::closed) window.start = number == 0 ? 0 : window.start - (every - days) * Calendar::day;
    return window;
}

Json told(const Json& row, const Events::Window& window) {
    Json fields = row;
    for (const char* key : {"on", "from", "every", "days", "hour", "since", "cycles", "factor"})
        fields = fields.with(key, {});
    if (const int64_t cycles = row["cycles"].toInt()) fields = fields.with("now_cycle", window.number % cycles + 1);
    return fields.with({{"start_time", window.start}, {"end_time", window.end}});
}

Gaps gapsFor(const Content& content, const Account& account) {
    return content.own("areas")[account.areaId]["full_account"].toBool() ? Gaps::closed : Gaps::kept;
}

Json toldOf(const Json& rows, const Call& call, Gaps gaps) {
    std::vector<Json::Member> windows;
    for (const auto& [event, row] : rows.members()) {
        if (std::ranges::count(doubles, event))
            windows.push_back({event, toldOf(row, call, Gaps::kept)});
        else if (const auto window = windowOfRow(row, call.account, call.now, gaps))
            windows.push_back({event, told(row, *window)});
    }
    return Json::object(windows);
}

}  // namespace

std::optional<Events::Window> Events::windowOf(const Json& row, const Account& account, int64_t now) {
    return windowOfRow(row, account, now, Gaps::kept);
}

std::optional<Events::Window> Events::windowOf(const Content& content, std::string_view event, const Account& account,
                                               int64_t now) {
    const Json row = content.own("events")[event];
    return row.exists() ? windowOfRow(row, account, now, gapsFor(content, account)) : std::nullopt;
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
        if (window && window->runsAt(moment)) return row["factor"].toInt(2);
    }
    return 1;
}

Json Events::toldTo(const Call& call) {
    return toldOf(call.own("events"), call, gapsFor(call.content(), call.account));
}
