#pragma once

#include "app/scenes/UI/HeroSys/HeroLayerNew.h"

// The hero screen's armour tab: the hero's six slots over all the armour that the player owns.
class HeroArmorNode final : public HeroTab {
public:
    explicit HeroArmorNode(HeroLayerNew& screen) : HeroTab("CSB/HeroSysNew/HeroArmorNode.csb", screen) {}

    void showHero(const std::string&) override { showSlots(); }
    void storesChanged() override;

private:
    enum class From { slot, list };

    void initUI() override;
    void cbRequest(Request, const Json&) override { updateUI(); }
    void updateUI();
    void showSlots();
    void showSlot(int pos);
    void fillCell(const Ui& cell, const std::string& uaid);
    void openChoice(const std::string& uaid, From);
    void openDetail(const std::string& uaid, From);

    std::vector<std::string> owned_;
    GridView* list_ = nullptr;
};
