#pragma once

#include "app/scenes/Fight/Result/AwardWindow.h"

// What a guard of the god palace has yielded. From it the player goes on to the next guard, or leaves the court.
class GodWeaponPalaceBattleWin final : public AwardWindow {
public:
    GodWeaponPalaceBattleWin() : AwardWindow(Of::fight) {}

private:
    void initUI() override;
    void leave() override;  // goes on
};
