#pragma once

#include <algorithm>
#include <cstdlib>
#include <string>

namespace GodTrial {

inline constexpr int floors = 10;         // of each god
inline constexpr int floorsPerChest = 5;  // of a sweep

inline int getGodIndex(const std::string& godId) {
    return std::atoi(godId.c_str());
}

// It is fought without the leader.
inline int heroLimit(const std::string& godId) {
    return std::clamp(getGodIndex(godId) + 2, 5, 7);
}

}  // namespace GodTrial
