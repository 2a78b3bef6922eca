#pragma once

#include "app/Data/Player/UserData.h"
#include "app/Days.h"

// Sends what the city sends before it opens an event's screen, in the middle of the event.
inline void askDuring(TestStage& stage, std::string_view event, Request request, const Json& data = {}) {
    Days days(stage);
    if (the<UserData>().getActiveTime()[event]["start_time"].toInt() > days.now()) {
        days.sleepUntil(event);
        days.sleep(20 * 3600);
    }
    days.send(request, data);
    stage.settle();
}
