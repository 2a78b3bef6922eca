#pragma once

#include "app/scenes/UI/Arena/ArenaLayer.h"

// The single arena. A challenge leads to team setup, which starts the battle.
class PvpLayer final : public ArenaLayer {
public:
    PvpLayer() : ArenaLayer(Arena::single, "CSB/MainCity/Pvp/PvpLayer.csb") {}

private:
    void initUI() override;
    void showDefence() override;
    void challenge(int place) override;
    void cbCard(const Json& player, int place, Purpose) override;
    void cbRequest(Request, const Json& reply) override;
};
