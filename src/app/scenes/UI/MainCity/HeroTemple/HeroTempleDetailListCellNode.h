#pragma once

#include "app/Common/Screens/Ui.h"

// One god's page. It only draws: the pages' screen hears its buttons, and sends.
class HeroTempleDetailListCellNode final : public UiNode {
public:
    static constexpr double gatherSeconds = 0.4;

    HeroTempleDetailListCellNode() : UiNode("CSB/MainCity/HeroTemple/HeroTemplDetailsNode.csb") {}

    void updateUI(std::string godId);
    void updateUIEx() { updateUI(godId_); }
    const std::string& godId() const { return godId_; }
    void gatherItems();      // they fly into the god, until the next drawing
    Node* lastSlot() const;  // null for a level without slots

    Callback<size_t> onSlot;

private:
    void showStarCost();
    void showSlots();

    std::string godId_;
};
