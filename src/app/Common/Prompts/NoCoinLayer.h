#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

// Says that diamonds are missing; `ComFunc::jumpToCharge` opens it. It closes with `Changed::yes` when the player wants
// to top up.
class NoCoinLayer : public CLayerBase {
public:
    NoCoinLayer() : NoCoinLayer("CSB/Common/NoCoinLayer.csb") {}

protected:
    explicit NoCoinLayer(std::string_view layout) : CLayerBase{{.bDark = true}}, layout_(layout) {}

private:
    void initUI() override;

    std::string_view layout_;
};

// The same below the highest VIP level, with the way to the next one and what waits there.
class NoCoinVipLayer final : public NoCoinLayer {
public:
    NoCoinVipLayer() : NoCoinLayer("CSB/Common/NoCoinVipLayer.csb") {}

private:
    void updateUI() override;

    std::vector<StuffInfo> awards_;
};
