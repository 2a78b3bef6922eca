#pragma once

#include <cstdint>

#include "engine/base/Weak.h"

// The server's present time, which every "now" of the game is read from: the player can set the device's clock.
// Until the first reply tells the time, it runs with the device. The session owns it.
class ServerClock : public virtual Mortal {
public:
    ServerClock();

    static constexpr int64_t noRedGift = -1;

    void setServerNow(int64_t serverNow);
    int64_t getTimeStamp() const;  // whole seconds since 1970

    // The seconds to wait for each red gift.
    void setRedGiftTime(int64_t seconds = noRedGift) { redGiftTime_ = seconds; }
    int64_t getRedGiftTime() const { return redGiftTime_; }

private:
    int64_t delta_ = 0;
    int64_t redGiftTime_ = noRedGift;
};
