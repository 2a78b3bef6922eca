#pragma once

#include "app/Common/Screens/CLayerBase.h"

class TabList;
class WSComeAwardNode;

// The power ranking: what each rank wins when its time is up, how the lords stand now, and a picture of the event.
class WuShengComeLayer final : public CLayerBase {
public:
    WuShengComeLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void showDownTime();
    void showTab(int index);
    void cbRequest(Request, const Json&) override;

    TabList* tabs_ = nullptr;
    int shown_ = -1;
};
