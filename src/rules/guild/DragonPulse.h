#pragma once

// When a guild's dragon pulse runs, and for whom. The client shows it by this, and the server acts by it.
namespace DragonPulse {

inline constexpr int places = 27;  // on the field, three rows of nine
inline constexpr int lowestGuildLevel = 2, lowestPlayerLevel = 35;
inline constexpr int closingHour = 1;    // of the next day
inline constexpr int seeThroughVip = 7;  // from that VIP level on an officer can call the hidden wave

int openingHour(int guildLevel);
bool isOpen(int guildLevel, int hour);

}  // namespace DragonPulse
