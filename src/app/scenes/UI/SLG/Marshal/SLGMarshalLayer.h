#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/WorldMap/MapEvents.h"

class GridView;

// The rallies of the player's guild, or the cities that it reinforces.
class SLGMarshalLayer final : public CLayerBase {
public:
    explicit SLGMarshalLayer(Muster::Kind kind) : CLayerBase{{.bDark = true}}, kind_(kind) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;
    void showRow(const Ui& cell, const Muster&);

    Muster::Kind kind_;
    std::vector<Muster> musters_;
    GridView* list_ = nullptr;
};
