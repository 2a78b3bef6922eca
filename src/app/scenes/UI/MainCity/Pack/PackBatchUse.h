#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Asks how many of an owned item to use. It sends nothing, and stays open after `onConfirm`.
class PackBatchUse final : public CLayerBase {
public:
    PackBatchUse(std::string_view itemId, Callback<int> onConfirm)
        : CLayerBase{{.bDark = true}}, itemId_(itemId), onConfirm_(std::move(onConfirm)) {}

    void setMax(int);

private:
    class Picker;

    void initUI() override;

    std::string itemId_;
    Callback<int> onConfirm_;
    Picker* picker_ = nullptr;
};
