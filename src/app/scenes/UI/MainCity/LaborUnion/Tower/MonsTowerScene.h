#pragma once

#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Guild/MonsTowerData.h"

class MonsTowerBoxBtn;
class MonsTowerRoomBtn;
class NumIcon;

// The guild's monster tower: today's floor with its rooms, the player's challenges and boxes, and the way to the
// rankings, the spoils and tomorrow's floor. The guild's hall has asked for its state before it pushes it.
class MonsTowerScene final : public BaseScene {
public:
    MonsTowerScene() { name = "monsTower"; }

private:
    void init() override;
    void onEnter() override;
    void fit(Size visibleSize) override;
    void cbRequest(Request, const Json& reply) override;

    void initBtns();
    void update();      // by the clock
    void updateData();  // by the last reply
    // Does it at once, or first asks how things stand: others fight here too.
    void menuCallback(std::function<void()> action);
    static bool mayClimb();  // says why not
    void goFight(int room);
    void openTeamSetup(int room);
    void cbBuyTimes();
    void tapBox(int slot, TowerBoxState);
    void openBox(int slot, Shown);
    void goBack();

    Ui ui_;
    std::vector<MonsTowerRoomBtn*> rooms_;
    std::vector<MonsTowerBoxBtn*> boxes_;
    NumIcon* coins_ = nullptr;
    std::function<void()> waiting_;
    int64_t drawnAt_ = 0;
};
