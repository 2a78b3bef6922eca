#pragma once

#include <string_view>

namespace ComFunc {

// The picture that stands beside an amount of "gold", "coin", "pvpToken" and so on; empty for an unknown name.
std::string_view getResSmallIcon(std::string_view name);

}  // namespace ComFunc
