#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The trial of the gods: the floor to fight, its rewards and the day's sweep, between the bonuses of the barracks.
class GaChaLayer final : public CLayerBase {
    void initUI() override;
    void onEnter() override;
    void updateUI() override;
    void createLight(int milestone);
    void refreshData();
    void showFloors(const std::string& god, int floor);
    void sweep();
    void fight();
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;

    std::string milestone_;  // the name of the next one
};
