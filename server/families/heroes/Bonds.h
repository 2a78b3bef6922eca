#pragma once

#include "server/Routes.h"
#include "server/families/heroes/Army.h"

// Each hero's bond levels, in the order of its row; -1 for a bond that is not active.
std::map<std::string, std::vector<int>> bondLevelsOf(const Army&, const Content&);
std::vector<int> bondLevelsOf(const Army&, const std::string& cid, const Content&);

// The handler, with "karma_lv_change" in its reply when it has changed any bond's level.
Routes::Handler tellingBonds(Routes::Handler);
