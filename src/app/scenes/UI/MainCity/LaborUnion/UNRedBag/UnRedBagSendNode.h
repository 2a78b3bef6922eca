#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The page from which a member sends packets, so many a day as his VIP level allows.
class UnRedBagSendNode final : public UiNode {
public:
    UnRedBagSendNode() : UiNode("CSB/MainCity/LaborUnion/RedBag/UnRedBagSendNode.csb") {}

    void updateUI();

private:
    void initUI() override;
    void choose(int kind);
};

// The two packets of a kind ("gold_", "coin_" and "stone_", from 1), with what they cost and hold.
class UnRedBagSelectNode final : public CLayerBase {
public:
    explicit UnRedBagSelectNode(int kind) : CLayerBase{{.bDark = true}}, kind_(kind) {}

    static std::string pictureOf(std::string_view type);  // of a packet's kind

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
    void showTier(const Ui& row, const std::string& type);
    void sendPacket(const std::string& type, const Json& row);

    const int kind_;
};
