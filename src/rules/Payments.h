#pragma once

#include <string>
#include <string_view>

// What the client and those who take its payments agree on.
namespace Payments {

// What the settings are until they say otherwise. The local server starts from them too.
inline constexpr char defaultMyCardKey[] = "L0calCardSyncKey184Peach";
inline constexpr char defaultProductPrefix[] = "com.example.threekingdoms";

inline constexpr char myCardSync[] = "mycardGlobalSyncNotifyReceiver";  // an operation of the payment platform
std::string myCardSign(std::string_view mode, std::string_view time, std::string_view orderId, std::string_view key);

}  // namespace Payments
