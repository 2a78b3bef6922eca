#pragma once

#include "engine/base/Json.h"

// The fixed units and talks of the first battle.
namespace NewbieFightData {

// A hero's or leader's record, with the row of "fristfightshow" laid over it. Nothing for an id that takes no part;
// the beast's "s06" is empty without its row.
Json getAllSoldierDataById(std::string_view id);

// A story for `NewbieDialog::showStoryDialog`. Nothing but for 1 to 8.
Json getTalkByIdx(int number);

}  // namespace NewbieFightData
