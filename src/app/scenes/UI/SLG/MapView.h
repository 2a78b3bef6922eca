#pragma once

#include <vector>

#include "CommDef.h"
#include "rules/map/MapRules.h"

// Where the world map lies under the window. Cells form a diamond: x + y grows to the right, y - x upwards, from (1, 1)
// in the left corner. Its places reach 156,000 points, so they are added up in doubles; on the screen, in the scene's
// content, they are small.
class MapView {
public:
    static constexpr double across = 155.88457268119896, up = 90;  // from a cell to the next along x or y

    struct Place {
        double x = 0, y = 0;

        Place operator+(Place other) const { return {x + other.x, y + other.y}; }
        Place operator-(Place other) const { return {x - other.x, y - other.y}; }
    };

    static Place placeOf(MapCell cell) { return {(cell.x + cell.y) * across, (cell.y - cell.x) * up}; }
    static MapCell cellAt(Place);               // the nearest on the map
    static bool isInside(Place, double steps);  // no further than so many steps beyond the corners

    double height = designSize.height;  // of the window, about the content's middle

    Point onScreen(Place place) const { return {float(place.x - origin_.x), float(place.y - origin_.y)}; }
    Place under(Point onScreen) const { return origin_ + Place{onScreen.x, onScreen.y}; }
    Place middle() const { return under({designSize.width / 2, designSize.height / 2}); }

    // False, and nothing moves, when the middle would leave the map.
    bool moveBy(Place);
    bool goTo(MapCell);

    // All whose picture may reach into the window, column by column.
    std::vector<MapCell> cells() const;

private:
    Place origin_;  // what lies under the content's corner
};
