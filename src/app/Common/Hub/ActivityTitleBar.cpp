/*
 * Shows an event's name above two countdowns, one for whole days and one for the rest of the day.
 * While the event runs the clock also pulses, until the countdown ends or `show` is called again.
 * `timeLeft` joins the same two wordings for pages without the bar.
 */
#include "app/Common/Hub/ActivityTitleBar.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Network/ServerClock.h"
#include "rules/Calendar.h"

namespace {

std::string daysLeft(int64_t seconds) {
    return seconds > 0 ? getLanText("NewAMainTip2", seconds / Calendar::day) : getLanText("NewAMainTip1");
}

std::string clockLeft(int64_t seconds) {
    if (seconds <= 0) return getLanText("NewAMainTip3");
    // The whole days are dropped, since `daysLeft` tells them: 1 day and 3661 seconds leave 1, 1
    // and 1.
    const int64_t rest = seconds % Calendar::day;
    return getLanText("NewAMainTip4", rest / Calendar::hour, rest % Calendar::hour / Calendar::minute,
                      rest % Calendar::minute);
}

}  // namespace

void ActivityTitleBar::show(const std::string& title, int64_t endTime) {
    ui_.text("title", title.empty() ? getLanText("activeNothing") : title);
    // Ends the pulse of an earlier call, so that two never overlap and an event that is over
    // stands still at normal size.
    endPulse();
    if (endTime > the<ServerClock>().getTimeStamp()) ComFunc::runTimeTextAction(ui_.get("clock"));
    ui_.countdown("days", endTime, {.wording = daysLeft});
    ui_.countdown("clock", endTime, {.onEnd = [this] { endPulse(); }, .wording = clockLeft});
}

void ActivityTitleBar::endPulse() {
    ui_.get("clock").stopAllActions();
    ui_.get("clock").setScale(1);
}

std::string ActivityTitleBar::timeLeft(int64_t seconds) {
    return seconds > 0 ? daysLeft(seconds) + " " + clockLeft(seconds) : daysLeft(seconds);
}
