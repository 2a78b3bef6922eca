#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/WorldMap/MapPlace.h"

// A band of monsters: what it yields, how much of it is left, and the guild's rally against it.
class SLGMonstarMessage final : public CLayerBase {
public:
    explicit SLGMonstarMessage(MapCell cell) : CLayerBase{{.bDark = true}}, cell_(cell) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;
    void showDrops(const Json& monster);
    void doReq();
    void startRally();

    MapCell cell_;
    Json leader_;  // of the guild's rally
};
