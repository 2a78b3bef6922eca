/*
 * Works out which pieces of ground a window touches, and fills each with the layout of its kind.
 * Pieces are as large as the design and lie in a grid that starts at the map's lowest row.
 */
#include "app/scenes/UI/SLG/SLGMap.h"

#include <cmath>

#include "engine/base/Format.h"

namespace {

constexpr double width = designSize.width, height = designSize.height;
constexpr double lowest = -MapRules::size * MapView::up;  // the first row's middle
constexpr double beyondTheCorners = 5;                    // steps

}  // namespace

std::vector<SLGMap::Spot> SLGMap::spotsAbout(MapView::Place middle, double ofWindow) {
    const auto first = [](double from, double size) { return int(std::floor(from / size)); };
    const auto last = [](double to, double size) { return int(std::ceil(to / size)); };
    const double half = ofWindow / 2;
    std::vector<Spot> spots;
    // A middle at 1.3 widths takes columns 1 and 2. Rows also allow for the window's height: 1.5
    // pieces tall about row 2, it takes rows 1 to 3.
    for (int column = first(middle.x, width); column <= last(middle.x, width); ++column)
        for (int row = first(middle.y - lowest - half + height / 2, height);
             row <= last(middle.y - lowest + half - height / 2, height); ++row)
            spots.push_back({1 + (column & 1) + 2 * (row & 1), {column * width, row * height + lowest}});
    return spots;
}

void SLGMap::show(const Spot& spot) {
    // The layout is loaded only for another kind, but the loop below runs each time, as the same
    // kind may now lie at the map's edge.
    if (std::exchange(kind_, spot.kind) != spot.kind) {
        removeChildren();
        ui_ = Ui::load(*this, formatText("CSB/SLG/SLGMap%d.csb", spot.kind));
        ui_.root().pos = {-designSize.width / 2, -designSize.height / 2};
    }
    for (Node* grass : ui_.root().children()) {
        const Point place = grass->pos + ui_.root().pos;
        grass->visible = MapView::isInside(spot.middle + MapView::Place{place.x, place.y}, beyondTheCorners);
    }
}
