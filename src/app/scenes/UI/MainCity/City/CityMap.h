#pragma once

#include <map>
#include <optional>

#include "app/scenes/UI/MainCity/City/BuildBtn.h"

class ComHeroArmature;
class QVScrollView;

// The city's landscape in the look of a city fashion: three layers that scroll at their own speeds, the buildings on
// them, the leader and four heroes in the street, and the statue of the area's first lord.
class CityMap final : public Node {
public:
    // `callback` hears the id of each building that is tapped.
    CityMap(std::string_view cityFashion, Callback<int> callback);

    BuildBtn* building(int id) const;  // null when the edition lacks it
    void scrollTo(float x);            // from 0 to -486

    // In CityMapFigures.cpp. Each changes only what differs from the stores.
    void createHero();  // the statue and the leader
    void refreshMoveGuy();

private:
    struct Theme;
    static const Theme& themeOf(std::string_view cityFashion);

    void init() override;
    void onEnter() override;
    void animate(double) override { onScroll(); }
    void onScroll();
    Owned<Node> makeLayer(const std::string& name, float width) const;
    void addBuildings();
    void cbBuildBtn(int id);
    void addLife();
    void sendBirds(std::optional<double> wait);
    void addKites();

    void setMoveGuy();
    ComHeroArmature& addWalker(Owned<ComHeroArmature>, Point);
    void createCityMoveHero();
    void createWorshipHero();
    void doMyPause();

    const Theme& theme_;
    Callback<int> callback_;
    QVScrollView* scroll = nullptr;
    Node *n1Node = nullptr, *n2Node = nullptr, *n3Node = nullptr;
    std::map<int, BuildBtn*> buildBtnArr;
    uint64_t lastReportFrame_ = 0;

    bool bSetMoveGuy = false;
    std::vector<std::string> walkerIds_;
    std::vector<ComHeroArmature*> curArmTb;
    Handle placing_;
    ComHeroArmature* leaderArm = nullptr;
    ComHeroArmature* leaderArmWorsh = nullptr;
    std::string statueOf_;  // whom it shows
    Weak<Node> leaderArmWorshSp;
};
