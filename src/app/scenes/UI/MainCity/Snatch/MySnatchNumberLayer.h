#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Somebody's numbers in one cycle of the lottery.
class MySnatchNumberLayer final : public CLayerBase {
public:
    explicit MySnatchNumberLayer(std::vector<int64_t> numbers)
        : CLayerBase{{.bDark = true}}, numbers_(std::move(numbers)) {}

private:
    void initUI() override;

    std::vector<int64_t> numbers_;
};
