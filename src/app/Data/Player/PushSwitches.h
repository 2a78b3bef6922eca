#pragma once

#include <string_view>

// The keys under which the device's settings store says which local pushes the player wants.
namespace PushSwitch {

inline constexpr std::string_view lunch = "bGetStaminaOne";
inline constexpr std::string_view supper = "bGetStaminaTwo";
inline constexpr std::string_view lateSupper = "bGetStaminaThree";
inline constexpr std::string_view fullStamina = "bFullStamina";
inline constexpr std::string_view fullTickets = "bFullSaoDan";
inline constexpr std::string_view all[]{lunch, supper, lateSupper, fullStamina, fullTickets};

}  // namespace PushSwitch
