/*
 * Gives a row's button a share action and a two-second rest, timed on the button's own node.
 */
#include "app/scenes/UI/MainCity/Award/Pages/ShareButton.h"

#include "app/Common/Toolkit.h"

namespace {

struct Rest final : Node {
    Handle timer;
};

}  // namespace

void showShareButton(const Ui& cell, Callback<> share) {
    Rest& rest = cell.keep<Rest>("btnNode");
    cell.button("btnNode", {anniu(2), getLanText("Text_PrayGodLayer4"), 30, Click::silent}, [&rest, share] {
        // A tap during the rest is dropped without sound, and doesn't prolong it.
        if (rest.timer.running()) return;
        rest.timer = rest.run(delay(2));
        MusicDirector::playUISure();
        share();
    });
}
