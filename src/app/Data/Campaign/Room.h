#pragma once

#include <compare>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"

// A campaign room's place, written "3_2". What is no such id has the floor 0.
struct RoomId {
    int floor = 0, number = 0;

    static RoomId of(std::string_view id);
    std::string text() const { return std::to_string(floor) + "_" + std::to_string(number); }
    auto operator<=>(const RoomId&) const = default;
};

// An elite room opens with three stars in one other room; a floor's last one with three stars in all its other ones.
enum class RoomKind { normal = 1, elite, lastElite };

// A room of the campaign, as the table has it.
struct Room {
    std::string idStr;
    RoomId place;
    RoomKind dungeon_type = RoomKind::normal;
    int need_lv = 0;
    std::string need_room;
    Json cfg;  // its whole row: title, stamina, drops, story

    bool isNormal() const { return dungeon_type == RoomKind::normal; }
};

// Both by room number.
struct Floor {
    std::vector<Room> normal, elite;
};

// It opens once the rooms of its floor have that many stars.
struct StarChest {
    int star = 0;
    bool has_got = false;
    Json award;
};

// What the player has done in a room.
struct RoomRecord {
    int star = 0;  // the best result; 0 until it has been won
    int today_times = 0, today_reset_times = 0;
    bool has_enter = false;  // its story has been shown

    void update(const Json& record);
};
