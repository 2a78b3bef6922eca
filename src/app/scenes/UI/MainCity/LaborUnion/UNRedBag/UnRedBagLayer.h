#pragma once

#include "app/Common/Screens/CLayerBase.h"

class BtnListNode;

// The guild's red packets: one page to send them, and one to grab a share of what others have sent.
class UnRedBagLayer final : public CLayerBase {
public:
    UnRedBagLayer() : CLayerBase{{.bDark = true}} {}

    void setRedBag();  // the red tip on the second page's tab

private:
    enum Tab { sending = 1, grabbing };

    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void showTab(int tab);

    BtnListNode* tabs_ = nullptr;
    int shown_ = sending;
    bool isFilled_ = false;  // by the first reply
    Weak<Node> pages_[2];
};
