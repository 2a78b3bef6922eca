#pragma once

#include "app/scenes/UI/Arena/ArenaLayer.h"

// The three-team arena; its opener has had `ChaosGetChaosInfo` answered. A challenge shows the opponent's card, whose
// button starts the battle.
class FuzionMainLayer final : public ArenaLayer {
public:
    FuzionMainLayer() : ArenaLayer(Arena::fuzion, "CSB/MainCity/Pvp/Fuzion/FuzionMainLayer.csb") {}

private:
    void initUI() override;
    void showDefence() override;
    void cbCard(const Json& player, int place, Purpose) override;
    void cbRequest(Request, const Json& reply) override;
    // The start spends a challenge, and only this screen can lead into its battle.
    bool letsTouchBelow(const Touch&) override { return !closing() && !isSending(Req::ChaosStartFight); }
};
