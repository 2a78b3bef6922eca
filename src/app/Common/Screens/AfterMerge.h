#pragma once

#include "app/Network/Replies.h"
#include "engine/scene/Node.h"

// Calls back a frame after each reply that reaches that place of the merge, whoever has asked: a popup that was closed
// before its reply can't tell its opener of the change.
inline void afterMerge(Node& owner, Merge place, Callback<> redraw) {
    the<Replies>().take(owner, place, [&owner, redraw](const Json&) { owner.after(0, [redraw] { redraw(); }); });
}

// The same after each success of these requests.
inline void afterMerge(Node& owner, std::initializer_list<Request> requests, Callback<> redraw) {
    the<Replies>().on(owner, requests, [&owner, redraw](const Json&) { owner.after(0, [redraw] { redraw(); }); });
}
