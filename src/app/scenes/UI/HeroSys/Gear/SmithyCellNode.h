#pragma once

#include "app/Common/Toolkit.h"

class ComStuffHead;
struct ArmorModule;
struct EquipModule;
struct WeaponBabyModule;

// A weapon, treasure or piece of armour in a grid: name, icon, wearer and two facts. Without a record it is hidden.
//     ui_.grid<SmithyCellNode>("list", SmithyCellNode::shape, ids_, [](SmithyCellNode& cell, const std::string& id) {
//         cell.updateUI(the<EquipData>().getAllUserEquipsByUWid(id), onTap);
//     });
class SmithyCellNode final : public UiNode {
public:
    static constexpr GridShape shape{208, 250};

    SmithyCellNode() : UiNode("CSB/Common/EqCellNode.csb") {}

    void updateUI(const EquipModule*, Callback<> onTap = {});  // its tap makes no sound
    void updateUI(const WeaponBabyModule*, Callback<> onTap = {});
    void updateUI(const ArmorModule*, Callback<> onTap = {});
    void showRedTip(bool);
    void triggerTouch() { onTap_(); }

private:
    void initUI() override;
    template <class Piece>
    bool showPiece(const Piece*, std::string_view group, Callback<> onTap);

    ComStuffHead* icon_ = nullptr;
    Callback<> onTap_;
};
