#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What a wall clock shows.
struct DateTable {
    int year = 1970, month = 1, day = 1;
    int hour = 0, min = 0, sec = 0;
    int wday = 1;  // 1 is Sunday
    int yday = 1;  // 1 is the first of January

    bool operator==(const DateTable&) const = default;
};

// Days, meals and the server's dates are those of UTC+8, wherever the device is. A moment is in seconds since 1970.
namespace Calendar {

inline constexpr int gameZone = 8;
inline constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;

DateTable dateOf(int64_t moment, int zone = gameZone);
// `format` is the C library's: "%Y-%m-%d %H:%M:%S".
std::string write(std::string_view format, int64_t moment, int zone = gameZone);
// Fields out of range carry over: the 32nd of January is the first of February.
int64_t momentOf(const DateTable&);
// Of "2024-01-31 23:59:59"; a missing field counts as 0.
int64_t read(std::string_view text);

// Game days are counted from 1970. Those of some features begin at another hour than midnight.
constexpr int64_t dayOf(int64_t moment, int firstHour = 0) {
    return (moment + (gameZone - firstHour) * hour) / day;
}
constexpr int64_t startOf(int64_t gameDay, int firstHour = 0) {
    return gameDay * day - (gameZone - firstHour) * hour;
}

}  // namespace Calendar
