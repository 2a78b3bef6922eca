#pragma once

#include "app/scenes/UI/HeroSys/HeroLayerNew.h"

// A hero's office: its three skills, and what the next one costs.
class SLGCardPostion final : public HeroTab {
public:
    explicit SLGCardPostion(HeroLayerNew& screen) : HeroTab("CSB/SLG/SLGCardPostion.csb", screen) {}

private:
    void initUI() override;
    void showHero(const std::string&) override { updateUI(); }
    void storesChanged() override { updateUI(); }
    void updateUI();
    void update();
    void showSkill(int number);
    void showCost();
    void promote();
    void cbRequest(Request, const Json& reply) override;
    void myNewBie();

    int64_t readyAt_ = 0;
};
