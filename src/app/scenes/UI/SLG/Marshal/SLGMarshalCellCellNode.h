#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/scenes/UI/SLG/Marshal/MusterActions.h"

// Who takes part in a rally or in a city's defence, with the strength and what the player may do. It ticks by itself.
class SLGMarshalCellCellNode final : public UiNode {
public:
    SLGMarshalCellCellNode() : UiNode("CSB/SLG/Members.csb") {}

    Callback<MusterActions::Act> onAct;
    Callback<> onStale;  // its phase is over: each second until `updateUI` brings the next

    void updateUI(const Muster&);

private:
    void initUI() override;
    void myUpdate();
    void showButton();

    Muster muster_;
    MusterActions::Act act_ = MusterActions::Act::none;
};
