#pragma once

#include "app/Common/Screens/CLayerBase.h"

class NumAddNodeEasy;

// Asks how many digs to make at once, and shows their price. `onChosen` comes only with a number above 0.
class GemDigSomeLayer final : public CLayerBase {
public:
    explicit GemDigSomeLayer(Callback<int64_t, Shown> onChosen)
        : CLayerBase{{.bDark = true}}, onChosen_(std::move(onChosen)) {}

private:
    void initUI() override;
    void updateUI() override;
    void want(int64_t digs);
    void confirm();

    Callback<int64_t, Shown> onChosen_;
    NumAddNodeEasy* picker_ = nullptr;
    int64_t digs_ = 0, price_ = 0;
};
