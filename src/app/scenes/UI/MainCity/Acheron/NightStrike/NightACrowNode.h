#pragma once

#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Campaign/NightStrike.h"

class ComHeroArmature;

// A caravan on the road of the night strike: its owner, who leads the cart with the chests. By the server's clock it
// walks from where it is to the road's end, and is hidden from then on.
class NightACrowNode final : public UiNode {
public:
    NightACrowNode(Caravan caravan, int64_t allTime);

    Callback<Shown> onHurry;  // the player pays for his own to be home
    Callback<> onAttack;      // somebody else's

    const Caravan& caravan() const { return caravan_; }
    bool isMe() const;
    bool hasArrived() const { return secondsLeft() <= 0; }
    bool hits(Point world) const override;
    void press();  // as if it was tapped

private:
    void initUI() override;
    int64_t secondsLeft() const;
    void startMove();
    void update();
    void face();
    void askToHurry();

    Caravan caravan_;
    int64_t allTime_;  // of the whole way, in seconds
    ComHeroArmature* leader_ = nullptr;
    bool goesLeft_ = true;
    Handle movement_, tick_;
    Weak<TipNode> question_;
};
