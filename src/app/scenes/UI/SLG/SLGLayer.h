#pragma once

#include "app/Data/WorldMap/MapPlace.h"
#include "app/Network/RequestTarget.h"
#include "app/scenes/UI/SLG/MapView.h"

class CLayerBase;
class SLGEventLineLayer;
class SLGMap;
class SLGMapCityNode;
class Sprite;

// The map that the player draws along: the ground, the cells about the middle of the window, the marches, and what a
// tap on a cell opens.
class SLGLayer final : public Node, public RequestTarget {
public:
    Callback<MapCell> onMiddle;  // the cell in the middle of the window is another one

    void setHeight(float ofWindow);  // shows as much of the map
    void update();                   // once a second

    void goToPosBysPos(MapCell);
    void openCell(MapCell);                              // as if it was touched; empty land opens nothing
    void openOnArrival(MapCell cell) { opens_ = cell; }  // the same, with the next reply
    void showCity();                                     // draws the cells as the store knows them
    MapCell getShowSearchPos() const { return middle_; }
    bool showsSite() const;  // whether the city may go anywhere in sight
    void removeNode();       // closes what is open of a city or monster

    bool hits(Point) const override { return true; }

private:
    void init() override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch& touch) override { touchEnded(touch); }
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override;

    Point toField(MapView::Place) const;
    void moved();
    void doRequireMapInfo();
    void layGround();
    void tellMiddle();
    void openArrived();

    void touchCell(MapCell);
    static bool mayHunt(const MapPlace& monster);  // or a toast tells why not
    void moveCityTo(const MapPlace&);
    void showCityMessage(MapCell, const Json& holder);

    MapView view_;
    MapView::Place anchor_;  // what lay under the content's corner when the field was laid out
    Sprite* ground_ = nullptr;
    Node* field_ = nullptr;  // moves with the map
    std::vector<SLGMap*> pieces_;
    std::vector<SLGMapCityNode*> cityArray_;
    SLGEventLineLayer* armyLines_ = nullptr;
    std::vector<MapCell> requestData_;  // the window
    MapCell middle_{1, 1}, opens_;
    MapView::Place rest_;  // of the finger's way, below a whole point
    bool touchMove_ = false, drags_ = false;
    std::pair<std::string, MapCell> asked_;  // the last one touched, while its holder is asked for: his uid
    Weak<CLayerBase> message_;
};
