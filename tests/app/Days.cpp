/*
 * Lets a staged player live through many days by adding to the played time of the stage's clock,
 * and sends requests whose outcome is returned as agreed or not.
 */
#include "app/Days.h"

#include "app/Data/Player/UserData.h"
#include "app/Network/ServerClock.h"

void Days::sleepUntil(int hour) {
    // The extra 60 seconds land a minute past the boundary instead of right on it.
    sleep(double(Calendar::startOf(Calendar::dayOf(now(), hour) + 1, hour) - now() + 60));
}

void Days::sleepUntil(std::string_view event) {
    const int64_t start = the<UserData>().getActiveTime()[event]["start_time"].toInt();
    // An event that has already begun, or has no later start, costs no time.
    if (start > now()) sleep(double(start - now() + 60));
}

void Days::sleep(double seconds) {
    stage_.clock().played += seconds;
}

int64_t Days::now() const {
    return the<ServerClock>().getTimeStamp();
}

int64_t Days::day() const {
    return Calendar::dayOf(now());
}

DateTable Days::date() const {
    return Calendar::dateOf(now());
}

bool Days::ask(Request request, const Json& data) {
    // Cleared before sending, because only cbRequest sets it. If no agreement has come after three
    // frames, the player logs in again before the result is returned.
    agreed_ = false;
    send(request, data, anyPrice);
    stage_.frames(3);
    if (!agreed_) logIn();
    stage_.scene().content().removeChildren();  // what the reply has opened
    return agreed_;
}

bool Days::claim(std::string_view type, const Json& id, const Json& replenish) {
    return ask(Req::ActiveGetUsualAward, {{"award_type", type}, {"award_id", id}, {"replenish", replenish}});
}

void Days::cbRequest(Request, const Json& data) {
    agreed_ = true;
    reply_ = data;
}
