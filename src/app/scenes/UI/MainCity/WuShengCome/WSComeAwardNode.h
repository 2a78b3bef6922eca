#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Social/OrderData.h"

// A page of the power ranking: the awards of each rank, or the lords in their order with the player's own standing.
class WSComeAwardNode final : public UiNode {
public:
    enum class Tab { awards, ranking };

    explicit WSComeAwardNode(Tab tab) : UiNode("CSB/MainCity/WuShengCome/WSComeAwardNode.csb"), tab_(tab) {}

    void updateUI();

private:
    void initUI() override;
    void fillRank(const Ui& row, const Leaderboard::Row&);

    Tab tab_;
    std::vector<Json> awards_;
    std::vector<Leaderboard::Row> lords_;
    GridView* list_ = nullptr;
};
