/*
 * Gives routes their daily turns, and holds the helpers for what grows back and for full accounts.
 */
#include "server/Routes.h"

#include <algorithm>

#include "rules/Calendar.h"

void Routes::dailyAt(int hour, Clockwork clockwork) {
    asTimePasses([hour, clockwork = std::move(clockwork)](const TimePassed& passed) {
        // The days are only compared, so three days away still make one call.
        if (Calendar::dayOf(passed.now, hour) > Calendar::dayOf(passed.since, hour)) clockwork(passed);
    });
}

void Routes::areaDailyAt(int hour, Handler work) {
    const auto next = [hour](const Area&, int64_t since) {
        // With hour 5, a `since` at 04:00 gives 05:00 of the same date, as the day before still
        // lasts.
        return std::optional(Calendar::startOf(Calendar::dayOf(since, hour) + 1, hour));
    };
    areaWhenDue(next, std::move(work));
}

Json Routes::View::operator()(const Account& of, const Content& content, const Area& area) const {
    return show_(of, content, area);
}

void growBack(int64_t& count, int64_t& lastStep, int64_t now, const Regrowth& regrowth) {
    regrowth.catchUp(count, lastStep, now);
    // Otherwise the time spent at the cap would count towards the next step.
    if (count >= regrowth.cap) lastStep = now;
}

void makeFull(Account& account, const Content& content, Area& area) {
    for (const auto& fill : allRoutes().fills) fill(account, content, area);
}
