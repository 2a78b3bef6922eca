#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/WorldMap/MapPlace.h"

// A lord's city: who he is, and whether to scout, fight, rally against or reinforce him.
class SLGPlayMessage final : public CLayerBase {
public:
    SLGPlayMessage(MapPlace city, Json lord)
        : CLayerBase{{.bDark = true}}, city_(std::move(city)), lord_(std::move(lord)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json& reply) override;
    void showLord();
    void addButtons();
    void addMiddleButton();
    void showTroops();
    bool canDo();  // his peace shield is down
    bool isWarReady();
    void declareWar();
    void attack();
    void march(Request);

    MapPlace city_;
    Json lord_;
};
