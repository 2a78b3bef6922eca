#include "server/Routes.h"

#include <algorithm>

#include "rules/Calendar.h"

void Routes::dailyAt(int hour, Clockwork clockwork) {
    asTimePasses([hour, clockwork = std::move(clockwork)](const TimePassed& passed) {
        if (Calendar::dayOf(passed.now, hour) > Calendar::dayOf(passed.since, hour)) clockwork(passed);
    });
}

void growBack(int64_t& count, int64_t& lastStep, int64_t now, int64_t period, int64_t cap) {
    if (period > 0 && count < cap && now > lastStep) {
        const int64_t steps = std::min((now - lastStep) / period, cap - count);
        count += steps;
        lastStep += steps * period;
    }
    if (count >= cap) lastStep = now;
}

void makeFull(Account& account, const Content& content) {
    for (const Routes::Fill& fill : allRoutes().fills) fill(account, content);
}
