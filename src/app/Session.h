#pragma once

#include "engine/base/Services.h"
#include "engine/scene/Director.h"

// Owns every store, client and table of one login; `the<UserData>()` is this session's. The load lists fill it, and a
// restart destroys it whole: nothing of a login lives outside it.
class Session final : public Services {};

// Starts afresh what lives for less than a session, such as one battle. The old one lasts until the frame's end.
template <class T, class... A>
T& renew(A&&... args) {
    the<Director>().destroyAtFrameEnd(the<Session>().exchange(std::make_shared<T>(std::forward<A>(args)...)));
    return the<T>();
}
