#pragma once

#include "app/Common/Screens/CLayerBase.h"

class BtnListNode;

// A tab of the wall's screen. It refreshes itself while it is shown.
class WallPage : public UiNode, public RequestTarget {
public:
    using UiNode::UiNode;

    virtual void updateUI() = 0;
    virtual void myUpdate() {}  // once a second
};

// The player's own city: who defends it, its troops under way, the wall, and its enemies.
class SLGWallLayer final : public CLayerBase {
public:
    SLGWallLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void callBack(int tab);
    void setRedTip();

    BtnListNode* btnListNode_ = nullptr;
    WallPage* changeNode_ = nullptr;
};
