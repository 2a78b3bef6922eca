/*
 * Builds the pulsing ring, the hand and its endless two-picture tapping. The recovery code looks
 * the hand up by the name "guideHand", so both must change together.
 */
#include "app/scenes/Newbie/Hand.h"

#include "engine/draw/FrameAnimation.h"

Sprite& Hand::addRing(Node& holder) {
    auto& ring = holder.add<Sprite>("IMGUI/Newbie/newbieRound.png");
    ring.name = "guideRing";
    ring.run(forever(seq(scaleTo(0.4, 3), scaleTo(0.4, 1.8f))));
    return ring;
}

Sprite& Hand::addHand(Node& holder) {
    auto& hand = holder.add<Sprite>("IMGUI/Newbie/hand1.png");
    hand.name = "guideHand";
    return hand;
}

Action Hand::tapping() {
    return forever(playFrames({"IMGUI/Newbie/hand1.png", "IMGUI/Newbie/hand2.png"}, 1.0 / 3));
}
