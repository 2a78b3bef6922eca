#pragma once

#include "app/scenes/UI/HeroSys/HeroLayerNew.h"

class ComHeroArmature;
class ComStuffHead;
class QVButtonEx;

// The growth tab: the hero's figure between its weapon and its treasure, over the pages for level, stage and star.
class HeroUpNode final : public HeroTab {
public:
    enum Tag { level = 1004, stage, star };

    explicit HeroUpNode(HeroLayerNew& screen) : HeroTab("CSB/HeroSysNew/HeroUpNode.csb", screen) {}

    void showHero(const std::string& ucid) override;
    void storesChanged() override;
    void updateUI();  // something has changed inside the tab: the header is redrawn too

private:
    void initUI() override;
    void addTabs();
    void addHead(std::string_view holder, Callback<> onTap);
    void openPage(Tag);
    void openGear(CLayerBase* popup);
    void redraw();
    void updateWeapon();
    void updateTreasure();
    void setRedTip();
    void setHeroArmature();
    void showOff();

    std::map<Tag, QVButtonEx*> tabs_;
    HeroPage* page_ = nullptr;
    ComHeroArmature* heroArmature = nullptr;
};
