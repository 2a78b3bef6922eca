#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Json.h"

// What screens and server agree on about the leader's decorations, fashions and forms.
namespace LeaderLooks {

inline constexpr int64_t coinPerMissingMaterial = 3;  // of a decoration's break-through
inline constexpr int allUpVip = 3;                    // from which all decorations go up at one tap

inline constexpr int64_t forEver = 315'360'000;  // a fashion that lasts so many seconds is permanent

inline constexpr int formsFromLevel = 35;
inline constexpr int64_t priceless = 99'999'999'999;

inline bool isBoughtForm(std::string_view id) {
    return id == "3_leader" || id == "4_leader";
}
inline int64_t priceOfForm(const Json& mainConfig, std::string_view id) {
    return isBoughtForm(id) ? mainConfig[std::string(id) + "_cost_coin"].toInt(priceless) : priceless;
}

}  // namespace LeaderLooks
