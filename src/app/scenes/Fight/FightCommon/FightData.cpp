/*
 * Holds the measured geometry of the battle grid and translates between cells and points. Cells
 * count from 1 and the tables from 0; `indexOf` bridges the two and pulls cells from outside onto
 * the grid. `getRealPos` and `getRect` go from cell to point, and `getFTPos` goes back by
 * searching the rectangles. Two small lookups by unit id complete it.
 */
#include "app/scenes/Fight/FightCommon/FightData.h"

#include <algorithm>

namespace {

// Its centres share a height, and its rectangles their lower and upper edge.
struct Row {
    float y, bottom, height;
    float centres[Cell::columns], lefts[Cell::columns], widths[Cell::columns];
};

// The first entry is the front row, `y` = 1. Centres are measured apart from the rectangles and
// needn't be their exact middles: the first cell spans 26 to 175, but its centre is 105.
constexpr Row gridRows[Cell::rows] = {
    {230,
     159,
     139,
     {105, 246, 387, 526, 667, 811, 946, 1089, 1229},
     {26, 173, 316, 455, 597, 737, 878, 1016, 1160},
     {149, 148, 141, 144, 144, 145, 143, 148, 151}},
    {362,
     295,
     136,
     {117, 255, 392, 529, 667, 807, 942, 1081, 1218},
     {38, 182, 325, 460, 598, 737, 874, 1010, 1152},
     {147, 148, 139, 141, 141, 142, 140, 146, 146}},
    {489,
     426,
     124,
     {128, 263, 398, 533, 667, 803, 936, 1073, 1207},
     {54, 195, 330, 463, 600, 735, 873, 1006, 1140},
     {143, 140, 135, 140, 137, 140, 136, 138, 142}},
};

// Built at compile time from the rows above, so that `getRect` and `getFTPos` share one table.
constexpr auto rects = [] {
    std::array<std::array<Rect, Cell::columns>, Cell::rows> all;
    for (int y = 0; y < Cell::rows; ++y) {
        const Row& row = gridRows[y];
        for (int x = 0; x < Cell::columns; ++x) all[y][x] = {{row.lefts[x], row.bottom}, {row.widths[x], row.height}};
    }
    all[0][7] = {{1016, 162}, {148, 141}};  // the one that is out of line with its row
    return all;
}();

// Cell {0, 5} is clamped to {1, 3} and gives the indices {0, 2}.
constexpr Cell indexOf(Cell cell) {
    return {std::clamp(cell.x, 1, Cell::columns) - 1, std::clamp(cell.y, 1, Cell::rows) - 1};
}

}  // namespace

Point FightData::getRealPos(Cell cell) {
    const auto [x, y] = indexOf(cell);
    return {gridRows[y].centres[x], gridRows[y].y};
}

Rect FightData::getRect(Cell cell) {
    const auto [x, y] = indexOf(cell);
    return rects[y][x];
}

std::optional<Cell> FightData::getFTPos(Point point) {
    for (int y = 0; y < Cell::rows; ++y) {
        // Column index 7 holds the tallest rectangle of the front row, whose top is 303 against
        // 298 for the others. Testing another column would lose the points between. In the other
        // rows all tops are equal.
        if (point.y > rects[y][7].top()) continue;  // no rectangle of the row reaches higher
        for (int x = 0; x < Cell::columns; ++x)
            if (rects[y][x].contains(point)) return Cell{x + 1, y + 1};
    }
    return std::nullopt;
}

SoldierType FightData::soldierTypeOf(std::string_view initId) {
    // True only if the first character is one of the letters. The case counts, and an empty id
    // matches none and ends up as a hero.
    const auto startsWithOneOf = [&](std::string_view letters) { return initId.find_first_of(letters) == 0; };
    if (startsWithOneOf("mMT")) return SoldierType::Normal;
    if (startsWithOneOf("bBs")) return SoldierType::Boss;
    return startsWithOneOf("a") ? SoldierType::Leader : SoldierType::Hero;
}

bool FightData::getCardCanApproach(std::string_view cid) {
    constexpr std::string_view ApproachDataArr[] = {"1_card",  "3_card",  "4_card",  "7_card", "12_card",
                                                    "13_card", "14_card", "18_card", "27_card"};
    // Compares whole ids, so "31_card" doesn't pass for "1_card".
    return std::ranges::count(ApproachDataArr, cid) > 0;
}
