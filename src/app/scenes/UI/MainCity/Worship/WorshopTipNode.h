#pragma once

#include "app/Common/Screens/CLayerBase.h"

// What a box of the worship holds. For the lord who may buy it, its price too; it then closes with `Changed::yes` once
// he has agreed.
class WorshopTipNode final : public CLayerBase {
public:
    explicit WorshopTipNode(std::string boxId, std::optional<int64_t> price = {})
        : CLayerBase{{.bDark = true}}, boxId_(std::move(boxId)), price_(price) {}

private:
    void initUI() override;

    std::string boxId_;
    std::optional<int64_t> price_;  // none: he only looks
};
