#pragma once

#include <cstdint>

// When the world map asks the server for the own city again: its tick counts down, and asks at -1.
class MapRefresh {
public:
    static constexpr int64_t afterReply = 30, held = 9'999'999;

    void setReqNum(int64_t ticks) {
        if (!frozen_) ticks_ = ticks;
    }
    int64_t getReqNum() const { return ticks_; }
    void doReqNum() { --ticks_; }
    bool getCanReq() const { return !inFlight_ && ticks_ <= -1; }

    // A request of the map is under way; none after any reply or refusal.
    void setReqState(bool inFlight) {
        inFlight_ = inFlight;
        setReqNum(inFlight ? 99'999 : afterReply);
    }
    // While a screen with data of its own is open over the map.
    void setNoReq(bool freeze) {
        if (freeze) setReqNum(held);
        frozen_ = freeze;
        if (!freeze) setReqNum(-1);
    }

private:
    int64_t ticks_ = afterReply;
    bool inFlight_ = false, frozen_ = false;
};
