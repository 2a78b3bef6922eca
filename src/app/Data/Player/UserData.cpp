/*
 * Takes the player's record and the event windows from replies, and measures the windows against
 * the server's clock. The handlers set up in the constructor store the data; the questions about a
 * window then go through `secondsLeft`, which answers none for a closed one.
 */
#include "app/Data/Player/UserData.h"

#include "app/Data/Rules/GameTime.h"
#include "app/MyApp.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Services.h"

UserData::UserData() {
    the<Replies>().take(*this, Merge::user, [this](const Json& data) { setUserInfo(data); });
    the<Replies>().on(*this, {Req::MainActivesTime, Req::NewDayInfo},
                      [this](const Json& data) { setActiveTime(data["active_time"]); });
}

void UserData::closeWindow(std::string_view event) {
    // With the end moved back to the start no moment lies between them: a window from 100 to 200
    // becomes 100 to 100.
    if (isOpen(event)) AATTData = AATTData.with(event, AATTData[event].with("end_time", AATTData[event]["start_time"]));
}

std::optional<int> UserData::checkDouble(std::string_view feature) const {
    // The player's own window wins over everybody's.
    for (const std::string_view kind : {"one_doule_award", "all_doule_award"}) {
        const Json window = AATTData[kind][feature];
        if (secondsLeft(window) && window["tip_icon"].exists()) return static_cast<int>(window["tip_icon"].toInt());
    }
    return {};
}

std::optional<int64_t> UserData::secondsLeft(const Json& window) {
    const int64_t now = the<ServerClock>().getTimeStamp();
    // A missing end falls back to `now` and so reads as closed. For 100 to 200, 150 leaves 50
    // seconds and 200 leaves none.
    const int64_t end = window["end_time"].toInt(now);
    if (now < window["start_time"].toInt() || now >= end) return {};
    return end - now;
}

std::optional<std::string> UserData::countdown(std::string_view event) const {
    const std::optional<int64_t> left = secondsLeft(AATTData[event]);
    if (!left) return {};
    return ComFunc::getHourMinSec(*left).text();
}

bool UserData::getShowFeaturesEN(int level) {
    return level <= the<MyApp>().settings.featureLevel;
}
