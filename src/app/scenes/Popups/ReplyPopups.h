#pragma once

#include <vector>

#include "engine/base/Json.h"
#include "engine/base/WeakCallback.h"

// What a reply shows at once, or what `Replies` has held back for a screen: `userLvUpInfo` for the end of a battle,
// `karmaChangeInfo` for the popups of a new stage or star. Showing clears what was held. `showKarmaChange` is in
// Openers.h.
namespace ComFunc {

void showUserLvUp(Json lvUp, WeakCallback<> done);  // without a level-up, done at once

// Of a reply's "karma_lv_change", the entries of the hero that `KarmaOrigin` names, each with its "index".
std::vector<Json> karmaChangesToShow(const Json& changes);

}  // namespace ComFunc
