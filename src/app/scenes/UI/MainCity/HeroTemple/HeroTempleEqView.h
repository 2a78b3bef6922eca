#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Walks down an item's recipes and composes; for a base material it tells where that is found.
class HeroTempleEqPathNode final : public UiNode, public RequestTarget {
public:
    HeroTempleEqPathNode() : UiNode("CSB/MainCity/HeroTemple/HeroTempleEqPathNode.csb") {}

    void creatTree(std::string itemId);  // one level deeper, or back to an item of the trail
    void recount();                      // leaves the item in view when enough of it is owned by now

    Callback<> onComposed;  // the trail's first item is owned

private:
    void initUI() override;
    void showTrail();
    void showRecipe();
    void showWays();
    void compose();
    void stepBack();
    void cbRequest(Request, const Json&) override;

    std::vector<std::string> trail_;
};

// The item that one slot of a god takes, to be placed there. While the player has none, its recipe stands beside it.
class HeroTempleEqView final : public CLayerBase {
public:
    HeroTempleEqView(std::string godId, size_t slot)
        : CLayerBase{{.bDark = true}}, godId_(std::move(godId)), slot_(slot) {}

private:
    void initUI() override;
    void onEnter() override;
    void showItem();
    void showCrafting(bool);
    void touchedOutside() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }

    std::string godId_, itemId_;
    size_t slot_;
    bool worn_ = false;
    HeroTempleEqPathNode* crafting_ = nullptr;
};
