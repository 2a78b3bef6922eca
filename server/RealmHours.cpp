/*
 * Works out by how much the realm's clock is shifted from the game's own zone, and keeps the first
 * answer in an area record of its own.
 */
#include "server/RealmHours.h"

#include <ctime>

#include "engine/base/Log.h"
#include "rules/Calendar.h"
#include "server/Accounts.h"

namespace {

constexpr char recordId[] = "clock";  // it is saved as an area's record is

struct ClockShift {
    SAVED_AS("clockShift")

    int64_t seconds = 0;
    RECORD(seconds)

    bool isSound() const { return -Calendar::day < seconds && seconds < Calendar::day; }
};

Area recordFor(int64_t zone) {
    Area record;
    record.id = recordId;
    // A device at UTC+1 gives 3600 - 28800 = -25200, which is seven hours back.
    record.state<ClockShift>().seconds = zone - Calendar::gameZone * Calendar::hour;
    return record;
}

}  // namespace

int64_t RealmHours::devicesZone() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    return localtime_r(&now, &local) ? local.tm_gmtoff : 0;
}

int64_t RealmHours::shiftIn(Accounts& accounts, int64_t zone) {
    const Area chosen = recordFor(zone);
    // Only a folder without accounts gets a shift. In an older one nothing was saved, so the state
    // below reads as 0.
    if (accounts.none()) accounts.keep(chosen);
    if (!accounts.canRead(chosen)) return 0;  // which has been logged
    const auto shift = accounts.area(recordId).state<ClockShift>();
    if (shift.isSound()) return shift.seconds;
    logError("server: no clock is off by " + std::to_string(shift.seconds) + " seconds");
    return 0;
}
