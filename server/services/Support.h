#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"

struct World;

// The customer service at the info server. It knows a player by his uid alone, and answers him after a while.
namespace Support {

bool serves(std::string_view path);
// The whole conversation, as it stands by now; nothing for an unknown player.
Json answer(World&, std::string_view path, std::string_view query, int64_t now);

}  // namespace Support
