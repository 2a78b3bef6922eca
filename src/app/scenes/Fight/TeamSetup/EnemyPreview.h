#pragma once

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Screens/Ui.h"

// The head of a row of the monster table. Held down, it tells who that is.
class PreviewHead final : public ComHeroHead {
public:
    explicit PreviewHead(Json row);

private:
    Owned<Node> makeTooltip() const override;

    Json row_;
};

// Who waits in a campaign room, from the tables alone: a page for each wave, and one for each group of reinforcements.
class EnemyPreview final : public UiNode {
public:
    EnemyPreview(std::string roomId, int fightType)
        : UiNode("CSB/BattleField/EnemyPreview.csb"), roomId_(std::move(roomId)), fightType_(fightType) {}

private:
    using Fill = void (*)(Node& page, const Json&);

    void initUI() override;
    void addPages(const Ui& part, const std::vector<Json>& pages, Fill, Callback<int> onShown = {});

    std::string roomId_;
    int fightType_;
};
