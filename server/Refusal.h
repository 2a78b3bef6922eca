#pragma once

#include <string>

// Return codes, by what the client does with them.
namespace ReturnCode {
inline constexpr int success = 0;
inline constexpr int toastAndMerge = 5;
inline constexpr int dialog = 7;  // its button leaves a battle
inline constexpr int toast = 11;  // and leaves a battle
inline constexpr int queue = 12;
inline constexpr int loginAgain = 20;
}  // namespace ReturnCode

// Thrown by a handler: the request changes nothing, whatever the handler did before, and the player reads `message`.
struct Refusal {
    std::string message;
    int code = ReturnCode::toastAndMerge;
};

inline void require(bool holds, std::string_view message, int code = ReturnCode::toastAndMerge) {
    if (!holds) throw Refusal{std::string(message), code};
}
