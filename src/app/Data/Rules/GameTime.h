#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "rules/Calendar.h"

struct HourMinSec {
    int64_t hours = 0, minutes = 0, seconds = 0;

    std::string text() const;  // "25:00:09"
};

struct MinSec {
    int64_t minutes = 0, seconds = 0;

    std::string text() const;  // "62:05"
};

// Game time as the screens need it. Where a moment is left out it is the server's present time.
namespace ComFunc {

DateTable getDateWithZone(std::optional<int64_t> moment = {}, int zone = Calendar::gameZone);
// `format` is the C library's: "%Y-%m-%d %H:%M:%S".
std::string getDateWithZone(std::string_view format, std::optional<int64_t> moment = {}, int zone = Calendar::gameZone);
inline int64_t getTimeWithZone(const DateTable& date) {
    return Calendar::momentOf(date);
}
inline int64_t stringToDate(std::string_view text) {
    return Calendar::read(text);
}
// "5 min ago", in the largest whole unit, and never less than a minute.
std::string getTimeAgo(int64_t moment);

// Countdowns. The largest unit doesn't wrap, and time that is up reads as zero.
HourMinSec getHourMinSec(int64_t restTime);
MinSec getMinSec(int64_t restTime);

// "Don't ask again today" for a kind of prompt. It is kept on the device and lapses at midnight by the device's clock.
void setNoShowToday(std::string_view kind, bool flag);
bool getNoShowToday(std::string_view kind);

}  // namespace ComFunc
