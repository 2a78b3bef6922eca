#pragma once

#include "app/Common/Screens/Ui.h"

// A page of the map's upper strip: the floor's landscape, its name, and the button of its star chests.
class FloorCell final : public UiNode {
public:
    explicit FloorCell(int floor) : UiNode("CSB/BattleField/FloorCell.csb"), floorIndex(floor) {}

    void updateBox(bool bNormal);

private:
    void initUI() override;
    void onEnter() override { refreshAwardBtn(); }
    void refreshAwardBtn();
    void cbAwardBtn();
    void offerGuide();
    bool hasElite() const;

    int floorIndex;
};
