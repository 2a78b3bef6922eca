#pragma once

#include "app/Common/Screens/CLayerBase.h"

class AccelerometerLayer;
class Figure;

// The guild's money tree: the member shakes it, by the button or with the device in his hand, and then gathers what has
// come down.
class MoneyTreeLayer final : public CLayerBase {
public:
    void doMoney(std::string_view shakeType);

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override;

    void collect();
    void showRanking();

    Figure* tree_ = nullptr;
    AccelerometerLayer* detector_ = nullptr;
    std::string shakes_;  // the kind of the shake whose animation runs; empty for none
    int64_t price_ = 0;   // that it showed
};
