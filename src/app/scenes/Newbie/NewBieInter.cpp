/*
 * Runs the card through three stages: init shows the title and first text and fades them out,
 * turnPage fades the second text in, and invite finally lets a tap end the card.
 */
#include "app/scenes/Newbie/NewBieInter.h"

#include "app/Common/Toolkit.h"

namespace {

constexpr double firstPageTime = 1, fadeTime = 0.5;
constexpr float secondTextY = 400;

}  // namespace

void NewBieInter::init() {
    name = "introCard";
    touch = TouchMode::swallows;
    passesOpacity = true;
    ui_ = Layout::load(*this, "CSB/Newbie/NewBieInter.csb");
    ui_.get<Label>("title").setText(texts_.title);
    ui_.get<Label>("text").setText(texts_.first);
    ui_.get("background").run(scaleBy(12, 1.08f, ease::sineOut));
    for (const char* part : {"plate", "title", "text"}) ui_.get(part).run(seq(delay(firstPageTime), fadeOut(fadeTime)));
    after(firstPageTime + fadeTime, [this] { turnPage(); });
}

void NewBieInter::turnPage() {
    ui_.get<Label>("title").setText("");
    Label& text = ui_.get<Label>("text");
    // The fade-out started in init ends at the same 1.5 seconds as the timer that leads here; a
    // rest of it would work against the fade-in below.
    text.stopAllActions();
    text.pos.y = secondTextY;
    text.setText(texts_.second);
    text.run(seq(fadeIn(fadeTime), call([this] { invite(); })));
}

void NewBieInter::invite() {
    canExit = true;
    Node& tapLine = ui_.get("tapLine");
    tapLine.visible = true;
    tapLine.run(forever(seq(fadeIn(fadeTime), fadeOut(fadeTime))));
}

bool NewBieInter::touchBegan(const Touch&) {
    // The exchange lets one tap count, so onEnd can't be called twice. Earlier taps are swallowed
    // without effect.
    if (std::exchange(canExit, false)) run(seq(fadeOut(fadeTime), call([this] { onEnd(); }), removeSelf()));
    return true;
}
