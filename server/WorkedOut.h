#pragma once

#include <array>
#include <optional>

#include "engine/base/Json.h"

// What is asked so often of tables or rules that it is worked out once, and anew when one of them was replaced:
//     struct Spans { explicit Spans(const Json& guilds); ... };
//     workedOut<Spans>(content.own("guilds"))
// The answer is good until then.
template <class T, std::same_as<Json>... Sources>
const T& workedOut(const Sources&... sources) {
    static thread_local std::array<Json, sizeof...(Sources)> known;
    static thread_local std::optional<T> answer;
    std::array asked{sources...};
    const bool isKnown = answer && known == asked;
    known.swap(asked);  // to find the very same ones equal takes no time, but copies do
    if (!isKnown) answer.emplace(sources...);
    return *answer;
}
