#pragma once

#include "app/scenes/Newbie/NewbieDialog.h"
#include "engine/base/WeakCallback.h"

// When the campaign's stories are due. A page of text is shown once to each player on a device, a talk only on the
// first entry into its room. Where nothing is due, `done` comes at once.
namespace ComFunc {

// Before a battle the room's page and then its talk; after a win the talk and then the page.
void showFightDialog(const std::string& roomId, StoryTime, const Mortal& owner, Callback<> done);

// Without a room, the page that opens the player's furthest floor. A floor's last room ends with the floor's page.
// `nextPage` follows `done` when a page was shown.
void showDungeonInterlude(const std::string& roomId = {}, StoryTime = StoryTime::before, WeakCallback<> done = {},
                          WeakCallback<> nextPage = {});
bool isFloorOpeningDue();  // that of the furthest floor has not been shown

}  // namespace ComFunc
