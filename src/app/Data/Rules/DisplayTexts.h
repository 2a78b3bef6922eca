#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Small texts that many screens put together alike.
namespace ComFunc {

// "999", "1.5K", "12M". It never rounds up: what is short of a price doesn't read like the price.
std::string setWan(int64_t number);

// A room of the god palace, by the palace's row of "sepcialdungeonworldconfig", "god2", and its number there.
struct GodRoomName {
    std::string title = "???", dungeonName = "???", roomName = "???";
    int64_t needLv = 0;
};
GodRoomName getGodNmaeById(std::string_view dungeonId, std::string_view roomId);

bool getIsPureText(std::string_view activityTag);  // an activity whose body is nothing but text

// What character creation proposes when it has no names to draw from.
inline std::string getRestName() {
    return "str";
}

}  // namespace ComFunc
