/*
 * Reads a room's id from its text, and what the player has done there from Json.
 */
#include "app/Data/Campaign/Room.h"

#include <charconv>

#include "app/Data/Module/Fields.h"

RoomId RoomId::of(std::string_view id) {
    RoomId place;
    const char* end = id.data() + id.size();
    // "3_2" gives floor 3 and number 2, while "3", "3_", "3_2x" and "0_2" all end with floor 0.
    const auto floor = std::from_chars(id.data(), end, place.floor);
    if (floor.ec != std::errc{} || floor.ptr == end || *floor.ptr != '_') return {};
    const auto number = std::from_chars(floor.ptr + 1, end, place.number);
    return number.ec == std::errc{} && number.ptr == end && place.floor > 0 && place.number > 0 ? place : RoomId{};
}

void RoomRecord::update(const Json& record) {
    take(star, record["star"]);
    take(today_times, record["today_times"]);
    take(today_reset_times, record["today_reset_times"]);
    has_enter = record["has_enter"].toBool();
}
