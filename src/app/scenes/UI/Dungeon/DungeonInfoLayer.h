#pragma once

#include "app/scenes/UI/Dungeon/RoomPopup.h"

// A room's detail, opened from the map: its stars, rewards, drops and costs, and the buttons to fight, sweep and reset
// it. `onFight` comes as it closes for a fight.
class DungeonInfoLayer final : public RoomPopup {
public:
    DungeonInfoLayer(std::string roomId, Callback<> onFight)
        : RoomPopup(std::move(roomId), LBAnimType::SCALEOUT), fightFunc(std::move(onFight)) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbEnterAnim() override;
    void tellOpener() override;
    void swept(Sweep) override;

    void showRewards();
    void showNormalSweeps();
    void showEliteSweeps();
    void fight();
    void sweepWithStamina(int times);
    void sweepWithTickets(int times);

    Callback<> fightFunc;
};
