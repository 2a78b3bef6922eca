#pragma once

#include "app/Common/Buttons/TapControl.h"
#include "app/Common/Screens/Ui.h"
#include "app/Data/Player/UserModule.h"

class ComLeaderHead;
class ComVipNode;

// One of the player's characters in the server chooser: head, name, VIP badge and server. The list under it scrolls on.
class CharacterCellNode final : public TapControl {
public:
    CharacterCellNode() : TapControl({.wakeSeconds = 0.1, .travel = 10, .touch = TouchMode::shares}) {}

    void updateUI(const OwnCharacter*);  // hidden without a character, and for one whose server is not listed

private:
    void init() override;
    Rect touchArea() const override { return {{-130, -73}, {260, 146}}; }
    void pressChanged() override { ui_.root().setScale(pressed() ? 0.97f : 1); }

    Ui ui_;
    ComLeaderHead* head_ = nullptr;
    ComVipNode* vip_ = nullptr;
};
