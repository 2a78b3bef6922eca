#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "app/scenes/Fight/FightCommon/FightEnums.h"
#include "engine/base/Geometry.h"

// A place on the battlefield: column `x` from the left and row `y` from the bottom, both counted from 1. The army
// starts in columns 1 to 3, obstacles and traps stand in 4 to 6, and the enemy starts in 7 to 9.
struct Cell {
    static constexpr int columns = 9, rows = 3;

    int x = 1, y = 1;

    constexpr bool onGrid() const { return x >= 1 && x <= columns && y >= 1 && y <= rows; }
    bool operator==(const Cell&) const = default;
};

// The battle's constants and the geometry of its grid, in points of the design space. The rows narrow towards the
// back, and the rectangles of neighbours overlap by a few points.
namespace FightData {

inline constexpr float CellDis = 145;  // between the centres of neighbours, nominally
// The cooldowns of a leader whom nobody steers, in seconds: of the god weapon's skill and of the temple god's.
inline constexpr int shenCD = 15, huCD = 10;

// Of a cell on the grid; any other counts as the nearest that is.
Point getRealPos(Cell);
Rect getRect(Cell);
// The cell that a point lies in. In an overlap the lower row wins, then the left column.
std::optional<Cell> getFTPos(Point);

// A formation's slots 1 to 9 run from left to right, the back row first. No side is mirrored.
inline constexpr std::array slotsInSetUpOrder{7, 8, 9, 4, 5, 6, 1, 2, 3};
constexpr int slotOf(Cell cell) {
    return (Cell::rows - cell.y) * 3 + (cell.x - 1) % 3 + 1;
}
// Traps stand where obstacles do.
constexpr Cell cellOf(int slot, SoldierGroupType side) {
    const int before = side == SoldierGroupType::Army ? 0 : side == SoldierGroupType::Hinder ? 3 : 6;
    return {before + (slot - 1) % 3 + 1, Cell::rows - (slot - 1) / 3};
}

// By the first letter of a unit's id: "m01" is a soldier, "b01" a boss, "a01" a leader and "13_card" a hero.
SoldierType soldierTypeOf(std::string_view initId);
// Whether the hero enters the first wave with an animation of its own, instead of walking in.
bool getCardCanApproach(std::string_view cid);

}  // namespace FightData
