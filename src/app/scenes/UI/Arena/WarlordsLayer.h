#pragma once

#include "app/scenes/UI/Arena/ArenaLayer.h"

// The nine-position arena. A challenge leads to the bans, which start the battle.
class WarlordsLayer final : public ArenaLayer {
public:
    WarlordsLayer() : ArenaLayer(Arena::warlords, "CSB/MainCity/Pvp/WarlordsLayer.csb") {}

private:
    void initUI() override;
    void onEnter() override;
    void showDefence() override;
    void cbCard(const Json& player, int place, Purpose) override;

    bool enterAgain_ = false;
};
