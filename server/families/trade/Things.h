#pragma once

#include "server/Content.h"

// The row that describes something that can be owned, of whichever table has it. Nothing for a currency.
Json rowOfThing(const Content&, std::string_view stuffId);
// As a sentence tells of it: "Recruit Order", "5 Guan Yu shards", "500 diamonds".
std::string wordsFor(const Content&, std::string_view stuffId, int64_t count);
