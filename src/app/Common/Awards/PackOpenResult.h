#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

// Lists all that the player has just received, over every screen. Only its two buttons close it. Opened through
// `AwardShowInstance::packShowWard`.
class PackOpenResult final : public CLayerBase {
public:
    explicit PackOpenResult(std::vector<StuffInfo> awards)
        : CLayerBase{{.bDark = true, .over = Over::award}}, awards_(std::move(awards)) {}

private:
    void initUI() override;

    std::vector<StuffInfo> awards_;
};
