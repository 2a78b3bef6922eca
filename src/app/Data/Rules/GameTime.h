#pragma once

#include <cstdint>
#include <optional>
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

struct HourMinSec {
    int64_t hours = 0, minutes = 0, seconds = 0;

    std::string text() const;  // "25:00:09"
};

struct MinSec {
    int64_t minutes = 0, seconds = 0;

    std::string text() const;  // "62:05"
};

// Game time. Days, meals and the server's dates are those of UTC+8, wherever the device is. A moment is in seconds
// since 1970; where it is left out it is the server's present time.
namespace ComFunc {

inline constexpr int gameZone = 8;

DateTable getDateWithZone(std::optional<int64_t> moment = {}, int zone = gameZone);
// `format` is the C library's: "%Y-%m-%d %H:%M:%S".
std::string getDateWithZone(std::string_view format, std::optional<int64_t> moment = {}, int zone = gameZone);
// Fields out of range carry over: the 32nd of January is the first of February.
int64_t getTimeWithZone(const DateTable&);
// Of "2024-01-31 23:59:59"; a missing field counts as 0.
int64_t stringToDate(std::string_view text);
// "5 min ago", in the largest whole unit, and never less than a minute.
std::string getTimeAgo(int64_t moment);

// Countdowns. The largest unit doesn't wrap, and time that is up reads as zero.
HourMinSec getHourMinSec(int64_t restTime);
MinSec getMinSec(int64_t restTime);

// "Don't ask again today" for a kind of prompt. It is kept on the device and lapses at midnight by the device's clock.
void setNoShowToday(std::string_view kind, bool flag);
bool getNoShowToday(std::string_view kind);

}  // namespace ComFunc
