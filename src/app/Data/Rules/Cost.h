#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

// What the next step of a hero or its gear takes: counts by stuff id.
using Cost = std::map<std::string, int64_t, std::less<>>;

// Whether the player has all of it. For the ids that contain `word`, `countOf` says how many there are to spend.
bool isCovered(const Cost&, std::string_view word, const std::function<int64_t(std::string_view id)>& countOf);
