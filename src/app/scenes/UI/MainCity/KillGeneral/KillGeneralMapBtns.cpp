/*
 * Buildings and boxes share one cycle: act() raises the button and plays an animation, and when
 * that completes the button goes back to setNormal() and tells whoever waited. The flag of a
 * building is a second figure with a cycle of its own. The derived init() must call the base
 * first, as it makes the figure that setNormal() plays on.
 */
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralMapBtns.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "engine/base/Random.h"
#include "engine/figure/Figure.h"

namespace {

// Higher than both resting heights, 200 for buildings and 100 for boxes.
constexpr int actingZ = 250;
constexpr std::string_view passFigure = "killGeneral";

}  // namespace

KillGeneralMapBtn::KillGeneralMapBtn(Look look)
    : TapControl({.wakeSeconds = 0.1, .travel = 40, .touch = TouchMode::shares}), look_(std::move(look)) {}

void KillGeneralMapBtn::init() {
    setTouchBox(look_.touchRect);
    figure_ = &add<Figure>(ArmatureFile::ui(look_.figure));
    figure_->onComplete = [this](const std::string&) {
        setNormal();
        // done_ is emptied before it runs, so it is called once, and a callback that starts
        // another act() can leave its own.
        std::exchange(done_, {})();
    };
}

void KillGeneralMapBtn::stepForward(bool forward) {
    z = forward ? actingZ : look_.restZ;
}

void KillGeneralMapBtn::rest(std::string_view animation) {
    stepForward(false);
    figure_->play(animation);
}

void KillGeneralMapBtn::act(std::string_view animation, Callback<> done) {
    stepForward(true);
    done_ = std::move(done);
    figure_->play(animation);
}

void KillGeneralMapBtn::setDrop() {
    act(look_.drop);
    MusicDirector::playUIEffect("popCity");
}

// ---- Barriers

// The first kind has a file of its own.
KillGeneralBuildBtn::KillGeneralBuildBtn(int barrier, int kind, Point flagAt)
    : KillGeneralMapBtn({kind == 1 ? "1idle" : passFigure, {{-75, -40}, {150, 110}}, 200, std::to_string(kind)}),
      barrier_(barrier),
      kind_(kind),
      flagAt_(flagAt) {}

void KillGeneralBuildBtn::init() {
    KillGeneralMapBtn::init();
    tag = barrier_;
    const int current = the<KillGeneralData>().getBarrierId();
    // With barrier 5 as the next, the group ends at 6, so 1 to 6 are in sight.
    visible = current == GeneralsPass::allBeaten || barrier_ <= GeneralsPass::lastOfGroup(current);
    flag_ = &add<Figure>(ArmatureFile::ui(passFigure));
    flag_->pos = flagAt_;
    flag_->visible = false;
    flag_->onComplete = [this](const std::string&) { flagSetNormal(); };
    setNormal();
    if (the<KillGeneralData>().isBeaten(barrier_)) flagSetNormal();
}

void KillGeneralBuildBtn::setNormal() {
    rest(formatText("%didle", kind_));
}

// The flags don't wave in step.
void KillGeneralBuildBtn::flagSetNormal() {
    stepForward(false);
    flag_->visible = true;
    flag_->play("flag_idle");
    // The flag freezes after 0.1 seconds and goes on after a random 0.01 to 1 second more; a draw
    // of 40 holds it until 0.5.
    flag_->after(0.1, [this] { flag_->speed = 0; });
    flag_->after(0.1 + double(the<Random>().between(1, 100)) / 100, [this] { flag_->speed = 1; });
}

void KillGeneralBuildBtn::flagSetDrop() {
    // The whole building rises with its flag; flagSetNormal() lowers it when the flag has landed.
    stepForward(true);
    flag_->visible = true;
    flag_->play("flag");
}

// ---- Boxes

KillGeneralBoxBtn::KillGeneralBoxBtn(int box, int kind)
    : KillGeneralMapBtn({passFigure, {{-40, -20}, {80, 70}}, 100, formatText("box%d", kind)}), box_(box), kind_(kind) {}

void KillGeneralBoxBtn::init() {
    KillGeneralMapBtn::init();
    // A box the store has no data for stays hidden.
    visible = the<KillGeneralData>().getBoxData(box_);
    setNormal();
}

void KillGeneralBoxBtn::setNormal() {
    // The state is read at each call, so a box that the store has as taken comes to rest open
    // after its animation.
    const KillGeneralData::Box* box = the<KillGeneralData>().getBoxData(box_);
    const bool taken = box && box->can_get == KillGeneralData::Box::taken;
    rest(formatText(taken ? "box%didleopen" : "box%didle", kind_));
}

void KillGeneralBoxBtn::setBoxOpen(Callback<> done) {
    act(formatText("box%dkai", kind_), std::move(done));
    MusicDirector::playUIAward();
}
