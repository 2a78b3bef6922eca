#pragma once

#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Weak.h"

// Loads the pictures and figures of a heavy feature behind a small dialog, and drops figures that are done with.
// Missing files are skipped. `done` comes when all others are in memory, at once when there are none, and not at all
// when `owner` is gone.
namespace ResDirector {

void loadKillGeneralRes(Owner owner, Callback<> done);
void unLoadKillGeneralRes();
void loadUnRes(Owner owner, Callback<> done);  // the guild hall
void unLoadUnRes();

// After a battle: the heroes of these figure ids, their skills, the common effects, and all unused pictures.
void unLoadFightRes(const std::vector<std::string>& armatureIds);

}  // namespace ResDirector
