#pragma once

#include "app/Network/RequestTarget.h"
#include "engine/scene/Node.h"

// The seconds until the next red gift, `the<RedGiftCountdown>()`: they go on from scene to scene. The session owns it.
struct RedGiftCountdown final : public virtual Mortal {
    int64_t seconds = -1;
};

// Shows the red gifts on its scene: a line that fades in for three seconds, with a button to grab one. Where the player
// can't see it, or mustn't be disturbed, it passes unseen. Its tick also shows the flowers and eggs that have come.
class RedGiftNode final : public Node, public RequestTarget {
public:
    void updateUI();

private:
    void tick();
    int64_t getNextTime() const;
    void showBtnText();
    void clearTip();
    void moveOut();
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override { clearTip(); }

    Handle ticks_;
    Weak<Node> banner_;
};
