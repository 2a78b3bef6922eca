#pragma once

#include <new>

#include "server/Call.h"

// Has a request happen at another time for as long as this lives. Nothing else can write `call.now`.
//     const Moment then(call, doing.at);
class Moment {
public:
    Moment(Call& call, int64_t now) : call_(call), present_(call.now) { become(now); }
    ~Moment() { become(present_); }
    Moment(const Moment&) = delete;
    Moment& operator=(const Moment&) = delete;

private:
    // A constant member can't be written, but another may be made in its place.
    void become(int64_t now) { ::new (const_cast<int64_t*>(&call_.now)) int64_t(now); }

    Call& call_;
    const int64_t present_;
};
