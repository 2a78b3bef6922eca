#pragma once

#include "app/scenes/UI/Leader/LeaderPage.h"

// The two leaders and the two forms that can be bought, each with its figure and hidden skill. The player's leader
// takes its own form or a bought one; the other leader is only shown.
class MainHeroShaperNode final : public LeaderPage {
public:
    explicit MainHeroShaperNode(MainHeroLayer& screen)
        : LeaderPage(screen, "CSB/MainCity/MainHero/MainHeroShaperNode.csb") {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;

    void buildSlot(const Ui& slot, const std::string& leaderId);
    void updateUI();
    void askToBuy(const std::string& formId);
};
