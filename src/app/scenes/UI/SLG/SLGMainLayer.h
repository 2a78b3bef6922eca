#pragma once

#include "app/Common/Labels/Counter.h"
#include "app/Common/Screens/Ui.h"
#include "app/Data/WorldMap/MapEvents.h"
#include "app/Network/RequestTarget.h"

class CityLeaderNode;
class SLGMessage;
class SLGScene;

// What lies over the world map: the player and his stores, where the map stands, what is on its way, the reports and
// the ways to the map's screens. It lets touches through to the map.
class SLGMainLayer final : public UiNode, public RequestTarget {
public:
    explicit SLGMainLayer(SLGScene& scene) : UiNode("CSB/SLG/SLGMainLayer.csb"), scene_(scene) {}

    void fit(Size visibleSize);
    void update();  // once a second
    void showWorldPos(MapCell middle);

private:
    void initUI() override;
    void addButton(std::string_view holder, std::string_view picture, Callback<> onClick);
    void setRedTip();
    void showEventTime();
    void showTip(const EventLine&);
    void refreshDiamond();
    void freeze(CLayerBase*);  // the map doesn't refresh while that screen is open

    SLGScene& scene_;
    Counter diamonds_;
    CityLeaderNode* leader_ = nullptr;
    std::vector<EventLine> shown_;
    std::vector<Ui> rows_;  // each shows the event of its place
};
