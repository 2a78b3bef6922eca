/*
 * Keeps the server's time as an offset from the device's clock, so it runs on between replies.
 */
#include "app/Network/ServerClock.h"

#include "app/Network/Replies.h"
#include "engine/base/Services.h"
#include "engine/device/Clock.h"

namespace {
int64_t deviceNow() {
    return static_cast<int64_t>(the<Clock>().now());
}
}  // namespace

ServerClock::ServerClock() {
    the<Replies>().take(*this, Merge::nextRedGiftTime,
                        [this](const Json& time) { setRedGiftTime(time.toInt(noRedGift)); });
}

void ServerClock::setServerNow(int64_t serverNow) {
    // With the server at 1000 and the device at 940 this is 60; at device time 950, `getTimeStamp`
    // gives 1010.
    delta_ = serverNow - deviceNow();
}

int64_t ServerClock::getTimeStamp() const {
    return deviceNow() + delta_;
}
