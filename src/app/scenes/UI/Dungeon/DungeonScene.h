#pragma once

#include "app/Common/Lists/ComPageView.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Screens/Ui.h"

class CLayerBase;

// The campaign's map, pushed over the city: a strip of floors above a strip of their rooms, which turn together. A
// room opens its detail, and that the team setup. It draws itself anew whenever a battle has ended.
class DungeonScene final : public BaseScene {
public:
    DungeonScene();

    void refreshRoom() { setRoomList(); }
    int floor() const { return curFloorIdx; }
    bool showsNormalRooms() const { return bNormal; }

    void fit(Size visibleSize) override;

private:
    void init() override;
    void onEnter() override;
    void onExit() override;

    void chooseOpening();
    int floorOnSwitch();
    void cbSwitch(bool toNormal);
    void showSwitch();
    void updateFlag();

    ComPageView& putPager(std::string_view holder, Callback<const ComPageView::Page&> fill);
    void setFloorList();
    void setRoomList();
    void fillFloor(const ComPageView::Page&);
    void fillRooms(const ComPageView::Page&);
    void follow(ComPageView* DungeonScene::*pager);
    void setLimits();

    void openRoom(const std::string& roomId);
    void openTeamSetup(const std::string& roomId);
    void checkRefreshFloor();
    void checkElite();
    void myNewBie();

    Ui ui_;
    bool bNormal = true;
    int curFloorIdx = 1;
    int floorBefore_ = 0, eliteFloor_ = 0;  // from where to where the last switch to the elite side has led
    ComPageView* floorView_ = nullptr;
    ComPageView* roomView_ = nullptr;
    Lock::Token turning_;  // from the start of a turn until the other strip has followed
    Weak<CLayerBase> dungeonInfoLayer, fightChooseLayer;
};
