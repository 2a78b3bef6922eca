/*
 * Checks the battlefield's grid both ways, from slot to cell to point and back, and which cell
 * wins where neighbouring cells overlap.
 */
#include <gtest/gtest.h>

#include "app/scenes/Fight/FightCommon/FightData.h"

using namespace FightData;

TEST(Grid, EveryCentreLiesInItsOwnCellAndEverySlotFindsItsWayBack) {
    for (int slot = 1; slot <= 9; ++slot) {
        for (auto side : {SoldierGroupType::Army, SoldierGroupType::Hinder, SoldierGroupType::Enemy}) {
            const Cell cell = cellOf(slot, side);
            // The round trip fails if an overlapping neighbour claims a centre, so it guards the
            // overlap rule too.
            EXPECT_EQ(getFTPos(getRealPos(cell)), cell);
            EXPECT_EQ(slotOf(cell), slot);
        }
    }
    EXPECT_EQ(getRealPos(cellOf(5, SoldierGroupType::Army)), Point(255, 362));
    EXPECT_EQ(getRealPos(cellOf(3, SoldierGroupType::Hinder)), Point(803, 489));
    EXPECT_EQ(getRealPos(cellOf(7, SoldierGroupType::Enemy)), Point(946, 230));
}

TEST(Grid, InAnOverlapTheLowerRowWinsAndThenTheLeftColumn) {
    EXPECT_EQ(getFTPos({174, 200}), (Cell{1, 1}));
    // Shows that the point above really lies in both cells.
    EXPECT_TRUE(getRect({2, 1}).contains({174, 200}));
    EXPECT_EQ(getFTPos({100, 297}), (Cell{1, 1}));
    EXPECT_EQ(getFTPos({100, 299}), (Cell{1, 2}));
    EXPECT_EQ(getFTPos({1089, 302}), (Cell{8, 1}));
    // Outside every cell the result is empty.
    EXPECT_FALSE(getFTPos({1089, 160}));
    EXPECT_FALSE(getFTPos({10, 700}));
}
