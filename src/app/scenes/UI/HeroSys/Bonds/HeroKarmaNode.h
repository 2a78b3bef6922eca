#pragma once

#include "app/scenes/UI/HeroSys/HeroLayerNew.h"

struct StuffInfo;

// The bonds tab: three bonds with other heroes, one with a weapon and one with a treasure. Each icon leads to the
// partner, or to where it is to be had.
class HeroKarmaNode final : public HeroTab {
public:
    explicit HeroKarmaNode(HeroLayerNew& screen) : HeroTab("CSB/HeroSysNew/HeroKarmaNode.csb", screen) {}

    void showHero(const std::string&) override { redraw(); }
    void storesChanged() override { redraw(); }

private:
    void initUI() override;
    void redraw();

    // These answer whether the player has what the bond asks for. Places count from 0.
    bool showHeroBond(const Ui& row, size_t place);
    bool showGearBond(const Ui& row, size_t place);
    bool showPartner(const Ui& seat, const std::string& cid);

    void showStatus(const Ui& row, size_t place, bool fulfilled, std::string_view progress = {});
    void visit(const std::string& cid);
};
