#pragma once

#include "app/Common/Screens/CLayerBase.h"

class NightACrowNode;

// The road of the night strike, with all caravans that travel on it. From here the player sends his own, robs others,
// and reads what has happened. `AcheronData` has what the hub has asked for.
class NightAttackCrowLayer final : public CLayerBase {
private:
    void initUI() override;
    void askWhenFree();
    void catchUp() override;  // a flat window cuts off top and bottom
    void updateUI() override;
    void showCount(std::string_view label, int64_t left, int64_t full);
    void showRedTips();

    void createCrow();
    void addCaravans();
    void touched();
    void attack(const std::string& owner);
    void prepare();

    void cbRequest(Request, const Json& reply) override;

    std::vector<NightACrowNode*> caravans_;
    Handle waitToAsk_;
    Node* convoy_ = nullptr;  // of those that load or are shown; a redraw takes another
};
