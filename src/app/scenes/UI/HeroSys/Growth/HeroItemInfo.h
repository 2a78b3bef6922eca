#pragma once

#include "app/Common/Screens/CLayerBase.h"

class NumAddNodeEasy;

// Asks how many of an item to buy for diamonds. It sends nothing: `onConfirm` is given the number and its price.
class HeroItemInfo final : public CLayerBase {
public:
    // Without a price, the item is one of the heroes' experience items.
    HeroItemInfo(std::string itemId, WeakCallback<int64_t, Shown> onConfirm, std::optional<int64_t> unitPrice = {});

private:
    void initUI() override;
    void choose(int64_t proposed);
    void confirm();

    std::string itemId_;
    WeakCallback<int64_t, Shown> onConfirm_;
    int64_t unitPrice_;
    NumAddNodeEasy* picker_ = nullptr;
};
