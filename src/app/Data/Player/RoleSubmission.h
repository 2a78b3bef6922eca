#pragma once

#include <string_view>

namespace ComFunc {

// Tells the partner's social platform who the player is, after "createRole" or "levelUp". Other editions tell nobody.
void submitPlayerData(std::string_view event);

}  // namespace ComFunc
