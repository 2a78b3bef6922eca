/*
 * Converts between cells and points of the diamond, moves the view and lists the cells in it.
 * Moving changes `origin_` alone, and `goTo` also passes through `moveBy`, so both keep the middle
 * of the screen within the border.
 */
#include "app/scenes/UI/SLG/MapView.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double border = 3;  // steps that the middle of the screen may go beyond the corners
constexpr int reach = 10;     // cells to each side of the middle one that may be in view

int onMap(double number) {
    return int(std::clamp(std::round(number), 1.0, double(MapRules::size)));
}

}  // namespace

// Undoes `placeOf`, then rounds and clamps to the map. Cell (3, 5) lies at sum 8 and difference 2,
// which gives (8 - 2) / 2 = 3 and (8 + 2) / 2 = 5.
MapCell MapView::cellAt(Place place) {
    const double sum = place.x / across, difference = place.y / up;
    return {onMap((sum - difference) / 2), onMap((sum + difference) / 2)};
}

bool MapView::isInside(Place place, double steps) {
    // A point is in the diamond when its shares of the two half diagonals add up to at most 1. For
    // cell (1, 1) and 0 steps the shares are 1 and 0, which is just the corner.
    const double middle = (MapRules::size + 1) * across, half = MapRules::size - 1 + steps;
    return std::abs(place.x - middle) / (half * across) + std::abs(place.y) / (half * up) <= 1;
}

bool MapView::moveBy(Place by) {
    if (!isInside(middle() + by, border)) return false;
    origin_ = origin_ + by;
    return true;
}

bool MapView::goTo(MapCell cell) {
    return moveBy(placeOf(cell) - middle());
}

std::vector<MapCell> MapView::cells() const {
    const MapCell centre = cellAt(middle());
    // Negative when the window is taller than the design, as it extends equally above and below
    // the content.
    const double lowest = (designSize.height - height) / 2;
    std::vector<MapCell> inView;
    for (int x = std::max(centre.x - reach, 1); x <= std::min(centre.x + reach, MapRules::size); ++x)
        for (int y = std::max(centre.y - reach, 1); y <= std::min(centre.y + reach, MapRules::size); ++y) {
            const Point point = onScreen(placeOf({x, y}));
            // The margins keep cells whose point is outside but whose picture may reach in: a full
            // step at the left and below, half a step at the right and above.
            if (point.x >= -across && point.x <= designSize.width + across / 2 && point.y >= lowest - up &&
                point.y <= lowest + height + up / 2)
                inView.push_back({x, y});
        }
    return inView;
}
