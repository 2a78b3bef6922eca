#pragma once

#include "engine/base/Json.h"
#include "engine/base/Services.h"
#include "engine/scene/Director.h"

// Owns every store, client and table of one login; `the<UserData>()` is this session's. The load lists fill it, and a
// restart destroys it whole: nothing of a login lives outside it.
class Session final : public Services {
public:
    ~Session() { clear(); }

    bool HASLOGIN = false;      // the login road has loaded all base data
    bool HASHEROSYS = false;    // the hero detail screen is open
    bool STARTAGAIN = false;    // the start scene has shown its splash logo
    bool ReCallOpenId = false;  // the login has been sent for a known open id: later open-id replies are dropped
    std::string NEWDAYINFO;     // the game date of the last touch since the login: "20260101"

    // Switches of the info server's open-id reply.
    std::string CDNUrl;      // the content server
    bool GoToApple = false;  // hides some purchase buttons
    Json SplitPackageData;
};

// Starts afresh what lives for less than a session, such as one battle. The old one lasts until the frame's end.
template <class T, class... A>
T& renew(A&&... args) {
    the<Director>().destroyAtFrameEnd(the<Session>().exchange(std::make_shared<T>(std::forward<A>(args)...)));
    return the<T>();
}
