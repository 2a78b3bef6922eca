#pragma once

#include "app/Common/Screens/CLayerBase.h"

class Figure;

// A box that a victory has found. It can be opened again and again, each time for the price that it shows.
class LoongBoxLayer final : public CLayerBase {
public:
    LoongBoxLayer() : CLayerBase{{.bDark = true}} {}

    Callback<> onOpened;

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override { waits(); }
    void openBox();
    void waits();
    void showPrice();
    void showAward();

    Figure* chest_ = nullptr;
};

// Offers an officer to call the enemy's hidden wave onto the field. It closes as changed once they come.
class SeeThroughLayer final : public CLayerBase {
public:
    SeeThroughLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
};
