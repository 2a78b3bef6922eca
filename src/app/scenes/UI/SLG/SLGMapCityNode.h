#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/WorldMap/MapPlace.h"

class ComHeroArmature;

// One cell of the map: a city with its lord's name, an ore or a monster with its level, the flag of a rally.
class SLGMapCityNode final : public UiNode {
public:
    explicit SLGMapCityNode(Callback<MapCell> onTap) : UiNode("CSB/SLG/MapCell.csb"), onTap_(std::move(onTap)) {}

    void updateUI(const MapPlace&);
    MapCell cell() const { return cell_; }

private:
    void initUI() override;
    void showSite();
    void showCity(const MapPlace&);
    void creatHero(int level);

    Callback<MapCell> onTap_;
    MapCell cell_;
    std::string monidd_;
    ComHeroArmature* heroNode_ = nullptr;
};
