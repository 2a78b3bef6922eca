#pragma once

#include "app/Common/Screens/CLayerBase.h"

// One difficulty of the last stand: the tries that are left, what may be won, and the way into battle.
class AcheroCellNode final : public CLayerBase {
public:
    explicit AcheroCellNode(int difficulty)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, roomId_("who_" + std::to_string(difficulty)) {}

private:
    void initUI() override;
    void updateUI() override;
    void onEnter() override { updateUI(); }  // a battle is over
    int64_t triesLeft() const;
    void fight();

    const std::string roomId_;
};
