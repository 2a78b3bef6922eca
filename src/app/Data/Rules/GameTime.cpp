#include "app/Data/Rules/GameTime.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <ctime>

#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Format.h"
#include "engine/base/Services.h"
#include "engine/base/Settings.h"
#include "engine/device/Clock.h"

namespace {

constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;

std::tm wallClock(std::optional<int64_t> moment, int zone) {
    const std::time_t shifted = (moment ? *moment : the<ServerClock>().getTimeStamp()) + zone * hour;
    std::tm fields{};
    gmtime_r(&shifted, &fields);
    return fields;
}

// Cuts the text up to the next separator off the front.
std::string_view cut(std::string_view& text, char separator) {
    const std::string_view piece = text.substr(0, text.find(separator));
    text.remove_prefix(std::min(text.size(), piece.size() + 1));
    return piece;
}

std::array<int, 3> threeNumbers(std::string_view text, char separator) {
    std::array<int, 3> numbers{};
    for (int& number : numbers) {
        const std::string_view digits = cut(text, separator);
        std::from_chars(digits.data(), digits.data() + digits.size(), number);
    }
    return numbers;
}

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
    const std::tm fields = wallClock(moment, zone);
    return {.year = fields.tm_year + 1900,
            .month = fields.tm_mon + 1,
            .day = fields.tm_mday,
            .hour = fields.tm_hour,
            .min = fields.tm_min,
            .sec = fields.tm_sec,
            .wday = fields.tm_wday + 1,
            .yday = fields.tm_yday + 1};
}

std::string ComFunc::getDateWithZone(std::string_view format, std::optional<int64_t> moment, int zone) {
    const std::tm fields = wallClock(moment, zone);
    std::array<char, 128> text;
    return {text.data(), std::strftime(text.data(), text.size(), std::string(format).c_str(), &fields)};
}

int64_t ComFunc::getTimeWithZone(const DateTable& date) {
    std::tm fields{};
    fields.tm_year = date.year - 1900;
    fields.tm_mon = date.month - 1;
    fields.tm_mday = date.day;
    fields.tm_hour = date.hour;
    fields.tm_min = date.min;
    fields.tm_sec = date.sec;
    return timegm(&fields) - gameZone * hour;
}

int64_t ComFunc::stringToDate(std::string_view text) {
    const auto date = threeNumbers(cut(text, ' '), '-');
    const auto time = threeNumbers(cut(text, ' '), ':');
    return getTimeWithZone(
        {.year = date[0], .month = date[1], .day = date[2], .hour = time[0], .min = time[1], .sec = time[2]});
}

std::string ComFunc::getTimeAgo(int64_t moment) {
    const int64_t passed = std::max(minute, the<ServerClock>().getTimeStamp() - moment);
    if (passed < hour) return std::to_string(passed / minute) + Language::getLanText("ComFuncBeforeMin");
    if (passed < day) return std::to_string(passed / hour) + Language::getLanText("ComFuncBeforeHour");
    return std::to_string(passed / day) + Language::getLanText("ComFuncBeforeDay");
}

HourMinSec ComFunc::getHourMinSec(int64_t restTime) {
    const auto [minutes, seconds] = getMinSec(restTime);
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
