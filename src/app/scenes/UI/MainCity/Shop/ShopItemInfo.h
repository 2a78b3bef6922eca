#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Shops/ShopModule.h"

class NumAddNodeEasy;

// Shows goods with their price, and asks for one purchase or for how many. It sends nothing: `onConfirm` hears the
// count and what it costs in diamonds just before the dialog closes.
class ShopItemInfo final : public CLayerBase {
public:
    enum class Form { single, quantity };

    ShopItemInfo(Form form, ShopModule goods, Callback<int64_t, Shown> onConfirm)
        : CLayerBase{{.bDark = true}}, form_(form), goods_(std::move(goods)), onConfirm_(std::move(onConfirm)) {}

    Callback<> afterTopUp;  // the player is back from a top-up that one of its prompts led to

private:
    // The most purchases that the player's money covers, and the currency that runs out.
    struct Cap {
        int64_t count;
        std::string currency;
    };

    void initUI() override;
    void updateUI() override;
    bool isDaily() const { return goods_.buy_type_ == "once_per_day"; }
    std::optional<int64_t> limit() const;
    std::optional<Cap> capBelowLimit() const;
    std::string limitText() const;
    void propose(int64_t count);
    void confirm();

    Form form_;
    ShopModule goods_;
    Callback<int64_t, Shown> onConfirm_;
    NumAddNodeEasy* picker_ = nullptr;
    int64_t num_ = 1;
};
