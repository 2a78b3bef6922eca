#pragma once

#include "app/Data/Player/UserData.h"
#include "app/Days.h"

// Sends what the city sends before it opens an event's screen, in the middle of the event.
inline void askDuring(TestStage& stage, std::string_view event, Request request, const Json& data = {}) {
    Days days(stage);
    const bool isAhead = the<UserData>().getActiveTime()[event]["start_time"].toInt() > days.now();
    if (isAhead) {
        days.sleepUntil(event);
        days.sleep(20 * 3600);
    }
    days.send(request, data, anyPrice);
    stage.settle();
    if (isAhead) stage.wait(5);  // what has been thrown at him meanwhile runs off first
}
