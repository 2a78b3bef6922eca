#pragma once

#include "server/Routes.h"

// Does and saves all that has fallen due for an area up to now. A request of the area comes after it. Refuses, with a
// sentence, when the area can't be read.
void catchUpArea(World&, const Routes&, const std::string& areaId, int64_t now);
