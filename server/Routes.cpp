#include "server/Routes.h"

#include <algorithm>

#include "rules/Calendar.h"

void Routes::dailyAt(int hour, Clockwork clockwork) {
    asTimePasses([hour, clockwork = std::move(clockwork)](const TimePassed& passed) {
        if (Calendar::dayOf(passed.now, hour) > Calendar::dayOf(passed.since, hour)) clockwork(passed);
    });
}

void growBack(int64_t& count, int64_t& lastStep, int64_t now, const Regrowth& regrowth) {
    regrowth.catchUp(count, lastStep, now);
    if (count >= regrowth.cap) lastStep = now;
}

void makeFull(Account& account, const Content& content) {
    for (const Routes::Fill& fill : allRoutes().fills) fill(account, content);
}
