#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The carnival's grand prize: how much of it the player has earned so far, what the next step brings, and the button
// that claims it from its day on.
class HappyLastAwardNode final : public CLayerBase {
public:
    HappyLastAwardNode() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }

    bool isDue() const;
    void claim();
};
