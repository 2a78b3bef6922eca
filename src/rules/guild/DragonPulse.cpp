/*
 * Works out from the guild's level when the pulse runs, with levels outside the table held to its
 * ends.
 */
#include "rules/guild/DragonPulse.h"

#include <algorithm>
#include <array>

int DragonPulse::openingHour(int guildLevel) {
    constexpr std::array hours{18, 18, 16, 14, 12, 10, 8};  // from level 1 on
    return hours[size_t(std::clamp<int>(guildLevel, 1, hours.size()) - 1)];
}

bool DragonPulse::isOpen(int guildLevel, int hour) {
    // Either test will do, as the span crosses midnight: level 3 has hours 16 to 23 and 0.
    return hour >= openingHour(guildLevel) || hour < closingHour;
}
