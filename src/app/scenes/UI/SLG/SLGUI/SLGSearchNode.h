#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "rules/map/MapRules.h"

class TextField;

// The player types the cell that the map is to show.
class SLGSearchNode final : public CLayerBase {
public:
    // `chosen` is given nowhere when the dialog is closed.
    SLGSearchNode(MapCell shown, Callback<MapCell> chosen)
        : CLayerBase{{.bDark = true}}, shown_(shown), chosen_(std::move(chosen)) {}

private:
    void initUI() override;
    void confirm();
    void tellOpener() override { chosen_(answer_); }

    MapCell shown_, answer_;
    Callback<MapCell> chosen_;
};

// The whole realm, with the own city and what the map shows now. A tap goes there.
class SLGWorldMap final : public CLayerBase {
public:
    SLGWorldMap(MapCell shown, Callback<MapCell> chosen)
        : CLayerBase{{.bDark = true}}, shown_(shown), chosen_(std::move(chosen)) {}

    // Where a cell lies on the picture, and what lies at a point of it; beyond its edges that is no cell of the map.
    static Point getPosWithSPos(MapCell);
    static MapCell getSPosWithPos(Point);

private:
    void initUI() override;
    bool touchBegan(const Touch&) override;
    void tellOpener() override { chosen_(answer_); }

    MapCell shown_, answer_;
    Callback<MapCell> chosen_;
};
