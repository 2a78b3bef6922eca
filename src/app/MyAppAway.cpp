// What the application does when it leaves the screen and when it comes back.

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/PushSwitches.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Settings.h"
#include "engine/scene/Director.h"

namespace {

// Until this room has at least one star, getPushCfg answers nothing and no push is scheduled.
constexpr std::string_view roomThatOpensPushes = "2_10";
constexpr int64_t day = 86400;
constexpr int64_t secondsToRate = 15;
constexpr int64_t longAbsence = 7200;
constexpr double pauseAfterReturn = 0.5;

struct Meal {
    std::string_view pushSwitch, hours, text;
};
constexpr Meal meals[]{
    {PushSwitch::lunch, "lunch", "MyAppTip1"},
    {PushSwitch::supper, "supper", "MyAppTip2"},
    {PushSwitch::lateSupper, "late_supper", "MyAppTip3"},
};

// The member pointers let one loop in wantedPushes work out stamina and tickets alike; amount and
// lastStep must belong to the same resource as cap and gap.
struct Refill {
    std::string_view pushSwitch, cap, gap, text;
    int64_t UserModule::*amount, UserModule::*lastStep;
};
constexpr Refill refills[]{
    {PushSwitch::fullStamina, "max_stamina", "stamina_gap", "MyAppTip4", &UserModule::stamina_,
     &UserModule::refresh_time_},
    {PushSwitch::fullTickets, "max_ticket", "ticket_gap", "MyAppTip5", &UserModule::ticket_,
     &UserModule::refresh_ticket_time_},
};

// The hour is set on the date of `now`. At 13:00 the hour 12 gives -3600, so a day is added and
// the push comes in 82800 seconds; at 12:00 sharp the result is 0 and stays 0.
int64_t secondsUntilHour(int hour, int64_t now) {
    DateTable date = ComFunc::getDateWithZone(now);
    date.hour = hour;
    date.min = date.sec = 0;
    const int64_t seconds = ComFunc::getTimeWithZone(date) - now;
    return seconds < 0 ? seconds + day : seconds;
}

std::vector<LocalPush> wantedPushes(const Json& mainCfg, const UserModule& user, int64_t now) {
    std::vector<LocalPush> pushes;
    for (const Meal& meal : meals) {
        const Json startHour = mainCfg[meal.hours][0];
        if (the<Settings>().getBool(meal.pushSwitch) && startHour.exists())
            pushes.push_back(
                {secondsUntilHour(int(startHour.toInt()), now), Language::getLanText(meal.text), LocalPush::meal});
    }
    for (const Refill& refill : refills) {
        // With a cap of 100, an amount of 90 and a gap of 360, 10 steps are missing, which takes
        // 3600 seconds from the last step; if that was 100 seconds ago, 3500 are left. At the cap
        // nothing is missing, so with a last step in the past the result is negative and no push
        // is made.
        const int64_t missing = mainCfg[refill.cap].toInt() - user.*refill.amount;
        const int64_t seconds = user.*refill.lastStep + missing * mainCfg[refill.gap].toInt() - now;
        if (the<Settings>().getBool(refill.pushSwitch) && seconds > 0)
            pushes.push_back({seconds, Language::getLanText(refill.text), LocalPush::once});
    }
    return pushes;
}

std::optional<int64_t> serverNow() {
    const auto* clock = theIfAny<ServerClock>();
    return clock ? std::optional(clock->getTimeStamp()) : std::nullopt;
}

}  // namespace

std::optional<std::vector<LocalPush>> MyApp::getPushCfg() const {
    if (PushOpen == Json(false)) return std::nullopt;
    const auto* campaign = theIfAny<DungeonData>();
    if (!campaign || campaign->starsOfRoom(roomThatOpensPushes) <= 0) return std::nullopt;
    const Json mainCfg = the<DICT>().serverMainCfg;
    if (mainCfg.empty()) return std::nullopt;
    return wantedPushes(mainCfg, the<UserData>().getUserInfo(), the<ServerClock>().getTimeStamp());
}

void MyApp::schedulePushes() const {
    HostBridge& host = the<HostBridge>();
    for (const auto& [seconds, text, type] : getPushCfg().value_or(std::vector<LocalPush>())) {
        // Android gets the delay as text in milliseconds, iOS as a number in seconds: 5 seconds go
        // out as "5000" or as 5.
        if (host.isAndroid()) host.call("LocalPush", Json::array({text, std::to_string(seconds * 1000), int(type), 1}));
        if (host.isIos())
            host.call("ZQViewController.localPush", {{"mytype", int(type)}, {"time", seconds}, {"alertBody", text}});
    }
}

void MyApp::onEnterBackground() {
    backTime_ = serverNow();
    schedulePushes();
}

void MyApp::onEnterForeground() {
    const std::optional<int64_t> now = serverNow();
    // Without a server clock at either end the absence can't be measured, so nothing is done.
    if (!backTime_ || !now) return;
    const int64_t away = *now - *backTime_;
    Node& timers = the<Director>().background();
    // The flag is spent on the first measured return, even one after 15 seconds or less. If it was
    // set, a long absence doesn't lead to reLogon either.
    if (std::exchange(fiveStarFlag_, false)) {
        if (away > secondsToRate) timers.after(pauseAfterReturn, [this] { fiveStarCb_(); });
    } else if (timeoutFlag_ && away > longAbsence) {
        timers.after(pauseAfterReturn, [this] { reLogon(); });
    }
}
