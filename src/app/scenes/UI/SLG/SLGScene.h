#pragma once

#include "app/Common/Screens/BaseScene.h"
#include "app/scenes/UI/SLG/MapFeatures.h"

class QVButton;
class SLGLayer;
class SLGMainLayer;

// The realm: the map, what lies over it, and the roads that several of its screens share.
class SLGScene final : public BaseScene {
public:
    SLGScene();

    static SLGScene* current();  // null while another scene runs

    // Shows a cell and, if asked, opens what lies there once it is drawn. The wall's screen has closed by then.
    enum class Opens { no, yes };
    void goToNow(MapCell, Opens = Opens::no);
    void doRefresh();      // draws the cells as the store knows them
    void reopen(MapCell);  // with what the last reply has changed
    // A rally against that place isn't among those that are known: asks for the map once, and opens the place anew.
    void findRally(MapCell target);
    void closeWall();
    void removeLGLayer();  // closes what is open of a city or monster

    // The player chooses who marches. Null: nothing opened, as with no attack left. It is gone before anything is sent.
    CLayerBase* doSLGAttack(MapCell, bool isFree, int64_t leastPower = 0);
    enum class Spends { nothing, anAttack };  // of the day's
    using Rallied = Callback<const std::vector<std::string>& /*deck*/, Shown>;
    CLayerBase* doMarshalAnd(Rallied, Spends = Spends::nothing);

    // The city moves, or rests in peace. The wall's screen offers them.
    void moveAnywhere();
    void chooseSite();  // until a site is touched, or it is asked again
    void raiseShield();

    // From the buttons over the map.
    void openWall();
    void openOverview();
    void openSearch();
    void openRallies();
    void openReinforcements();
    void goHome();
    void findOpponent();

    void fit(Size visibleSize) override;

private:
    void onEnter() override;
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override;
    void showWall();
    void update();
    void showUi(bool shown);
    void doReq();
    void arrive();
    static bool hasAttack();  // of the day's, or one for sale; says when there is none
    void spendAttack(Callback<Shown> go);

    SLGLayer* sLGLayer = nullptr;
    SLGMainLayer* sLGMainLayer = nullptr;
    QVButton* showUIBtn = nullptr;
    Weak<CLayerBase> wallLayer_;
    MapCell looksForRally_;
};
