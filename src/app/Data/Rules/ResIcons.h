#pragma once

#include <string>
#include <string_view>

namespace ComFunc {

// The picture that stands beside an amount of "gold", "coin", "pvpToken" or an item; empty for an unknown name.
std::string getResSmallIcon(std::string_view name);

}  // namespace ComFunc
