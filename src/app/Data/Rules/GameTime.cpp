/*
 * Turns moments and spans of time into dates and texts. Dates are left to `Calendar`, with the
 * server's time filled in where no moment is given. Countdowns are split into minutes and seconds
 * first, and hours are drawn from the minutes. The prompts silenced for today are settings whose
 * key contains the date.
 */
#include "app/Data/Rules/GameTime.h"

#include <algorithm>

#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Format.h"
#include "engine/base/Services.h"
#include "engine/base/Settings.h"
#include "engine/device/Clock.h"

namespace {

using Calendar::day, Calendar::hour, Calendar::minute;

int64_t orNow(std::optional<int64_t> moment) {
    return moment ? *moment : the<ServerClock>().getTimeStamp();
}

// With the date in the key a mark needs no clearing, as another day reads another key. The moment
// is the device's, the zone the default one.
std::string todaysKey(std::string_view kind) {
    return ComFunc::getDateWithZone("%m/%d/%y", static_cast<int64_t>(the<Clock>().now())).append(kind);
}

}  // namespace

std::string HourMinSec::text() const {
    return formatText("%02d:%02d:%02d", hours, minutes, seconds);
}

std::string MinSec::text() const {
    return formatText("%02d:%02d", minutes, seconds);
}

DateTable ComFunc::getDateWithZone(std::optional<int64_t> moment, int zone) {
    return Calendar::dateOf(orNow(moment), zone);
}

std::string ComFunc::getDateWithZone(std::string_view format, std::optional<int64_t> moment, int zone) {
    return Calendar::write(format, orNow(moment), zone);
}

std::string ComFunc::getTimeAgo(int64_t moment) {
    // The floor also catches moments ahead of the server's clock, where the difference is
    // negative.
    const int64_t passed = std::max(minute, the<ServerClock>().getTimeStamp() - moment);
    if (passed < hour) return std::to_string(passed / minute) + Language::getLanText("ComFuncBeforeMin");
    if (passed < day) return std::to_string(passed / hour) + Language::getLanText("ComFuncBeforeHour");
    return std::to_string(passed / day) + Language::getLanText("ComFuncBeforeDay");
}

HourMinSec ComFunc::getHourMinSec(int64_t restTime) {
    const auto [minutes, seconds] = getMinSec(restTime);
    // 90009 seconds arrive as 1500 minutes and 9 seconds, which makes 25:00:09.
    return {minutes / 60, minutes % 60, seconds};
}

MinSec ComFunc::getMinSec(int64_t restTime) {
    if (restTime <= 0) return {};
    return {restTime / minute, restTime % minute};
}

void ComFunc::setNoShowToday(std::string_view kind, bool flag) {
    the<Settings>().set(todaysKey(kind), flag);
    the<Settings>().flush();
}

bool ComFunc::getNoShowToday(std::string_view kind) {
    return the<Settings>().getBool(todaysKey(kind));
}
