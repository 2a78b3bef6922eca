#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

// What each place of a ranking wins, from the first on.
class RankAwardsLayer final : public CLayerBase {
public:
    using Awards = std::vector<std::vector<StuffInfo>>;

    explicit RankAwardsLayer(Awards awards) : CLayerBase{{.bDark = true}}, awards_(std::move(awards)) {}

private:
    void initUI() override;

    Awards awards_;
};
