#pragma once

#include "app/Common/Awards/FoundBoxLayer.h"

// A box that a victory has found. It can be opened again and again, each time for the price that it shows.
class LoongBoxLayer final : public FoundBoxLayer {
public:
    LoongBoxLayer() : FoundBoxLayer("CSB/MainCity/LaborUnion/Loong/LoongBoxLayer.csb") {}

    Callback<> onOpened;

private:
    std::optional<Offer> offer() const override;
    const Json& content() const override;
    void opened() override { onOpened(); }
};

// Offers an officer to call the enemy's hidden wave onto the field. It closes as changed once they come.
class SeeThroughLayer final : public CLayerBase {
public:
    SeeThroughLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
};
