#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/WorldMap/MapPlace.h"

// What an ore yields, who holds it, and what the player may do about that.
class SLGOreMessageNode final : public CLayerBase {
public:
    // `holder` is the answer to `MainUserDetailMessage`, or nothing.
    SLGOreMessageNode(MapPlace ore, Json holder)
        : CLayerBase{{.bDark = true}}, ore_(std::move(ore)), holder_(std::move(holder)) {}

private:
    enum class Case { empty, own, enemy, friendly };

    void initUI() override;
    void cbRequest(Request, const Json& reply) override;
    Case caseOf() const;
    void showYield();
    void showHolder();
    void addButtons();
    void attack();
    void withdraw();

    MapPlace ore_;
    Json holder_;
    Json row_;  // of its level
    Case case_ = Case::empty;
};
