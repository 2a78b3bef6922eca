#pragma once

#include "app/Data/Campaign/DungeonData.h"
#include "engine/base/Services.h"

// Of the battle that runs or is about to.
inline DungeonType fightMode() {
    return the<DungeonData>().getDungeonType();
}
