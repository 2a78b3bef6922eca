#pragma once

#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/SLGUI/SLGWallLayer.h"

class GridView;

// The heroes who defend the city, in up to five decks.
class SLGWallBuZhenNode final : public WallPage {
public:
    SLGWallBuZhenNode() : WallPage("CSB/SLG/SLGWallBuZhenNode.csb") {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;
    void showDeck(const Ui& cell, int number);
    void heal(int number);
    void adjust(int number);

    std::vector<int> decks_;
    GridView* list_ = nullptr;
};

// The player's marches, with what he may do about each.
class SLGWallJQNode final : public WallPage {
public:
    SLGWallJQNode() : WallPage("CSB/SLG/SLGWallJQNode.csb") {}

private:
    void initUI() override;
    void updateUI() override;
    void myUpdate() override;
    void cbRequest(Request, const Json&) override { updateUI(); }
    void showTroop(const Ui& cell, const EventLine&);

    std::vector<EventLine> troops_;
    GridView* list_ = nullptr;
};

// The wall itself: its level and its damage, the day's resources, and the city's moves.
class SLGWallWallNode final : public WallPage {
public:
    SLGWallWallNode() : WallPage("CSB/SLG/SLGWallWallNode.csb") {}

private:
    void initUI() override;
    void updateUI() override;
    void myUpdate() override;
    void cbRequest(Request, const Json& reply) override;
    void showGift(const Json& city);
    void showState(const Json& city);
    void showActions(const Json& city);
    void showAction(MapActions::WithCity, const Json& city);
    static void act(MapActions::WithCity);
    void levelUp();
    void doFillWall();
    void collect();
    void tellWall();

    bool isReady_ = false;  // to be raised: what the tab shows stays until the player acts or comes back
};

// Who marches on the city, and the lords on whom the player has declared war.
class SLGWallDQNode final : public WallPage {
public:
    SLGWallDQNode() : WallPage("CSB/SLG/SLGWallDQNode.csb") {}

private:
    void initUI() override;
    void updateUI() override;
    void myUpdate() override;
    void showEnemy(const Ui& cell, const SLGData::Enemy&);

    std::vector<SLGData::Enemy> enemies_;
    GridView* list_ = nullptr;
};
