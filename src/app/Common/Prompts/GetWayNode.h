#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"
#include "app/Openers/Heroes.h"

// Where a thing is to be had: each row leads there. Screens open it by `openGetWay`.
class GetWayNode final : public CLayerBase {
public:
    GetWayNode(StuffInfo stuff, GetWay way)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
          stuff_(std::move(stuff)),
          way_(std::move(way)) {}

    static void jumpForSLG(std::string_view itemId);  // on the world map, which any of its rows then leaves
    void setSLG() { isSLG = true; }

private:
    void initUI() override;
    void showShards();
    void leaveWorldMap() const;

    StuffInfo stuff_;
    GetWay way_;
    bool isSLG = false;
};
