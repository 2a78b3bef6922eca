#pragma once

#include "server/families/battles/Arenas.h"

// The uids of the three opponents whom an arena offers the sender, who stands at that rank of its ladder.
std::vector<std::string> drawOpponents(Call&, Arena, const ArenaLadders::Ladder&, int64_t rank);
