#pragma once

#include "app/Common/Screens/CLayerBase.h"

class TipNode;

// Freezes the battle, shows three pages of help, and offers to go on or to leave. Leaving sends nothing, but for an
// expedition, which is settled where it stands: then the dialog stays until the battle layer has its reply.
class PauseLayer final : public CLayerBase {
public:
    PauseLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void touchedOutside() override { goOnFighting(); }
    bool backKeyPressed() override;

    void initPages();
    void freeze();
    void goOnFighting();
    void cbExit();
    void leave();

    Weak<TipNode> question_;          // whether to leave
    std::vector<Weak<Node>> frozen_;  // what stood still before stays so
    bool bExit = false;
};
