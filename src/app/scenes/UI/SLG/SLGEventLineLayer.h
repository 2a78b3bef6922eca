#pragma once

#include <map>

#include "app/Data/WorldMap/MapEvents.h"
#include "app/scenes/UI/SLG/MapView.h"

class Ui;

// The marches on the map: a line from start to goal, and a rider on his way along it.
class SLGEventLineLayer final : public Node {
public:
    // Where a place of the map lies in this layer's parent.
    explicit SLGEventLineLayer(std::function<Point(MapCell)> placeOf) : placeOf_(std::move(placeOf)) {}

    void updateUI();  // once a second, and whenever the places have changed

private:
    struct March {
        MapCell from, to;
        int64_t endTime = 0;
        Point start;
        Weak<Node> strip, rider;
        bool isListed = false;
    };

    void init() override { updateUI(); }
    void lay(March&, const EventLine&);
    void build(March&, const EventLine&);
    void tick(March&, const EventLine&);

    std::function<Point(MapCell)> placeOf_;
    std::map<std::pair<std::string, EventLine::Kind>, March> marches_;
};
