#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Asks before a shop is restocked for diamonds, and offers not to ask again today.
class ShopRefreshConfirm final : public CLayerBase {
public:
    static constexpr char todayFlag[] = "shopRefresh";

    ShopRefreshConfirm(int64_t price, Callback<> onConfirm)
        : CLayerBase{{.bDark = true}}, price_(price), onConfirm_(std::move(onConfirm)) {}

private:
    void initUI() override;
    void updateUI() override;

    int64_t price_;
    Callback<> onConfirm_;
};
