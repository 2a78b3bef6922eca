#pragma once

#include "app/Common/Screens/CLayerBase.h"

struct ShopModule;

// Refills stamina, from the bag or for diamonds. Tells its opener whether it did.
class BuyStaminaLayer : public CLayerBase {
public:
    struct Resource;

    BuyStaminaLayer();

protected:
    explicit BuyStaminaLayer(const Resource&);

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
    void showTime();
    void useItems();
    void askHowMany();
    void buyStamina(int64_t count, Shown);
    ShopModule purchaseRecord() const;
    std::string description() const;

    const Resource& resource_;
    Weak<CLayerBase> quantity_;
};

// The same for star stamina.
class BuySStaminaLayer final : public BuyStaminaLayer {
public:
    BuySStaminaLayer();
};
