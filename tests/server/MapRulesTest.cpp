/*
 * Checks the pure rules of the map with fixed numbers: marching times, the repair of walls, friend
 * and foe, the end of peace, moving a city, and reading settings and cells. No server or clock is
 * involved, and the tests share just the default settings, so their order doesn't matter.
 */
#include <gtest/gtest.h>

#include "rules/map/MapRules.h"

namespace {

const MapSettings settings;

TEST(MapRules, AMarchGoesAlongTheGridAndTheGuildHurriesEachCell) {
    // Three cells across and four down make seven, at 10 seconds each. There is no diagonal
    // shortcut.
    EXPECT_EQ(MapRules::marchTime(settings, {1, 1}, {4, 5}), 70);
    // The bonus divides: 10 / 1.5 is 6.67. Each cell is rounded up to 7 before they are added,
    // hence 49; rounding the sum would give 47.
    EXPECT_EQ(MapRules::marchTime(settings, {4, 5}, {1, 1}, 0.5), 49);  // seven cells of 6.67 s, rounded up
}

TEST(MapRules, AWallIsWholeAgainAfterWholePeriods) {
    struct Case {
        int64_t hp;
        bool isRuined;
        int64_t seconds;
    };
    // A standing wall gains 10 points a minute, so the 5,000 missing take 500. A ruined one gains
    // 30: the 50 missing take 2 whole minutes, and 10,000 take 334.
    for (const Case& c : {Case{10000, false, 0}, {5000, false, 500 * 60}, {9950, true, 120}, {0, true, 334 * 60}})
        EXPECT_EQ(MapRules::wallRecovery(settings, c.hp, c.isRuined), c.seconds) << c.hp;
}

TEST(MapRules, GuildMatesAndCitiesOfTheKingdomAreOnesOwnSide) {
    struct Case {
        const char* building;
        MapSide player, place;
        bool isOwn;
    };
    // For a city the same kingdom is enough, for wood it takes the same guild, even across
    // kingdoms. Kingdom 0 and an empty guild name stand for none, so two of them don't match.
    for (const Case& c : {Case{"city", {2, "a"}, {2, "b"}, true},
                          {"wood", {2, "a"}, {2, "b"}, false},
                          {"wood", {2, "a"}, {3, "a"}, true},
                          {"city", {0, ""}, {0, ""}, false},
                          {"city", {2, ""}, {3, ""}, false}})
        EXPECT_EQ(MapRules::isOwnSide(c.player, c.building, c.place), c.isOwn) << c.building;
}

TEST(MapRules, OnlyAttacksOnOtherLordsEndThePeace) {
    // A city ends the peace even without the flag, iron only with it, and mon not even then.
    EXPECT_TRUE(MapRules::endsPeace("city", false));
    EXPECT_TRUE(MapRules::endsPeace("iron", true));
    EXPECT_FALSE(MapRules::endsPeace("iron", false));
    EXPECT_FALSE(MapRules::endsPeace("mon", true));
}

TEST(MapRules, ACityMovesOntoFreeSitesOfNeutralLandOrItsLords) {
    EXPECT_TRUE(MapRules::mayMoveTo({8, 13}, "", 0, 2));
    EXPECT_TRUE(MapRules::mayMoveTo({13, 8}, "", 2, 2));
    // Only the cell differs from the first case, so it is the site that is refused. The next two
    // change the land's kingdom and the occupant instead.
    EXPECT_FALSE(MapRules::mayMoveTo({9, 13}, "", 0, 2));
    EXPECT_FALSE(MapRules::mayMoveTo({8, 13}, "", 3, 2));
    EXPECT_FALSE(MapRules::mayMoveTo({8, 13}, "somebody", 0, 2));
    EXPECT_FALSE(MapRules::mayMoveTo({0, 0}, "", 0, 2));
}

TEST(MapRules, ATableThatLacksRowsKeepsTheDefaults) {
    const MapSettings table = MapSettings::of(Json::parse(R"({"moving_time": 4, "office_skill_open_lv": [1, 3]})"));
    EXPECT_EQ(table.moving_time, 4);
    EXPECT_EQ(table.war_last_period, 259200);
    // The row has two of three values, so the third keeps its default instead of becoming 0.
    EXPECT_EQ(table.office_skill_open_lv, (std::array{1, 3, 99}));
}

TEST(MapCell, IsNamedByItsCoordinates) {
    EXPECT_EQ(MapCell::at("376,420"), (MapCell{376, 420}));
    EXPECT_EQ((MapCell{376, 420}).key(), "376,420");
    // A missing or unreadable coordinate becomes 0, and the other one is still used.
    EXPECT_EQ(MapCell::at("376"), (MapCell{376, 0}));
    EXPECT_EQ(MapCell::at("x,7"), (MapCell{0, 7}));
}

}  // namespace
