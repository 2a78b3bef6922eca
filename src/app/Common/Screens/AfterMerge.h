#pragma once

#include "app/Network/Replies.h"
#include "engine/scene/Node.h"

// Calls back a frame after each reply that reaches that place of the merge, whoever has asked.
inline void afterMerge(Node& owner, Merge place, Callback<> redraw) {
    the<Replies>().take(owner, place, [&owner, redraw](const Json&) { owner.after(0, [redraw] { redraw(); }); });
}

// The same after each success of these requests.
inline void afterMerge(Node& owner, std::initializer_list<Request> requests, Callback<> redraw) {
    the<Replies>().on(owner, requests, [&owner, redraw](const Json&) { owner.after(0, [redraw] { redraw(); }); });
}

// Calls back when what the page shows may be old: over midnight, and after a refusal. A page whose records come with no
// other reply then asks for them: `whenOutdated(*this, [this] { send(Req::GemMineInfo); })`.
inline void whenOutdated(Node& owner, Callback<> ask) {
    the<Replies>().outdated.listen(owner, [&owner, ask] { owner.after(0, [ask] { ask(); }); });
}
