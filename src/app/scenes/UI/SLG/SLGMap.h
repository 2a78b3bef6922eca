#pragma once

#include <vector>

#include "app/Common/Screens/Ui.h"
#include "app/scenes/UI/SLG/MapView.h"

// A piece of the ground, with grass and stones on it. Four kinds tile the whole map.
class SLGMap final : public Node {
public:
    struct Spot {
        int kind = 1;
        MapView::Place middle;
    };
    // Those that reach into a window of that height about a place.
    static std::vector<Spot> spotsAbout(MapView::Place middle, double height);

    void show(const Spot&);  // without what would lie outside the map

private:
    int kind_ = 0;
    Ui ui_;
};
