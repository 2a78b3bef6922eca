/*
 * Converts between moments and wall-clock fields without asking for the device's time zone. The
 * zone is added or taken away in seconds by hand, and the C library is used only through its UTC
 * functions. `read` cuts a text into numbers and leaves the arithmetic to `momentOf`.
 */
#include "rules/Calendar.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <ctime>

namespace {

// Shifts the moment and then breaks it down as UTC: moment 0 in zone 8 becomes 28800, which shows
// as 08:00 on the first of January 1970.
std::tm wallClock(int64_t moment, int zone) {
    const std::time_t shifted = moment + zone * Calendar::hour;
    std::tm fields{};
    gmtime_r(&shifted, &fields);
    return fields;
}

// Cuts the text up to the next separator off the front.
std::string_view cut(std::string_view& text, char separator) {
    // Without a separator `find` gives `npos` and the piece is the whole text; the `min` below
    // then keeps the cut from running past the end.
    const std::string_view piece = text.substr(0, text.find(separator));
    text.remove_prefix(std::min(text.size(), piece.size() + 1));
    return piece;
}

// A piece that is empty or no number leaves its 0 in place: "2024-01" gives 2024, 1, 0.
std::array<int, 3> threeNumbers(std::string_view text, char separator) {
    std::array<int, 3> numbers{};
    for (int& number : numbers) {
        const std::string_view digits = cut(text, separator);
        std::from_chars(digits.data(), digits.data() + digits.size(), number);
    }
    return numbers;
}

}  // namespace

DateTable Calendar::dateOf(int64_t moment, int zone) {
    const std::tm fields = wallClock(moment, zone);
    // `std::tm` counts years from 1900, and months, weekdays and days of the year from 0.
    return {.year = fields.tm_year + 1900,
            .month = fields.tm_mon + 1,
            .day = fields.tm_mday,
            .hour = fields.tm_hour,
            .min = fields.tm_min,
            .sec = fields.tm_sec,
            .wday = fields.tm_wday + 1,
            .yday = fields.tm_yday + 1};
}

std::string Calendar::write(std::string_view format, int64_t moment, int zone) {
    const std::tm fields = wallClock(moment, zone);
    std::array<char, 128> text;
    // `strftime` answers 0 when the result and its closing zero don't fit into the 128 characters,
    // and the text is then empty.
    return {text.data(), std::strftime(text.data(), text.size(), std::string(format).c_str(), &fields)};
}

// `timegm` takes the fields as UTC, so the zone's eight hours come off afterwards: 08:00 on
// 1970-01-01 gives 28800 - 28800 = 0. `wday` and `yday` are not looked at.
int64_t Calendar::momentOf(const DateTable& date) {
    std::tm fields{};
    fields.tm_year = date.year - 1900;
    fields.tm_mon = date.month - 1;
    fields.tm_mday = date.day;
    fields.tm_hour = date.hour;
    fields.tm_min = date.min;
    fields.tm_sec = date.sec;
    return timegm(&fields) - gameZone * hour;
}

// The first cut removes the date from `text`, so the second finds the time. A date alone gives
// midnight.
int64_t Calendar::read(std::string_view text) {
    const auto date = threeNumbers(cut(text, ' '), '-');
    const auto time = threeNumbers(cut(text, ' '), ':');
    return momentOf(
        {.year = date[0], .month = date[1], .day = date[2], .hour = time[0], .min = time[1], .sec = time[2]});
}
