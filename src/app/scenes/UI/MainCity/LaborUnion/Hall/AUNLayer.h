#pragma once

#include "app/Common/Screens/CLayerBase.h"

class AUNMap;

// What a tap in the guild's hall leads to: its buildings, the red packets and the group buy. It marks the buildings
// that wait for the player or are still closed to his guild.
class AUNLayer final : public Node, public RequestTarget {
public:
    // By the numbers that the map reports.
    enum Building { moneyTree = 1, tripod, shop, dragonGate, donations, information, tower, technology };

    void cbMap(int building);

private:
    void init() override;
    void onEnter() override;
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override;
    void showTips();
    void updateUI();
    void update();
    void updataCountdown();

    bool isMember();  // else it goes back to the city
    void show(CLayerBase*);
    void leave();

    AUNMap* map_ = nullptr;
    Ui ui_;
    bool entered_ = false, peopled_ = false;
};
