/*
 * Two dialogs of the tower: one unlocks a box or opens it for coins, the other picks tomorrow's
 * floor. Neither sends a request; each hands the player's choice to the callback of its opener and
 * closes. The box dialog rereads the box's state and price at every tick and again at the tap. In
 * the floor dialog the slider and both step buttons go through choose, which keeps floor_, slider
 * and label in agreement.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerDialogs.h"

#include <cmath>

#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Network/ServerClock.h"
#include "engine/widgets/Slider.h"

namespace {

constexpr double tick = 0.2;
constexpr float labelsWay = 140;  // from the middle of the slider to its ends

}  // namespace

void MonsTowerOpenLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MonsTowerOpenLayer.csb");
    // Needed before the first update, because secondsLeft takes the unlocking hours from box_.
    box_ = MonsTowerData::getTowerBoxInfo(the<MonsTowerData>().getTowerBox(slot_).box_id);
    ui_.picture("boxImg", box_.img_);
    ui_.text("boxName", getLanText("MonsTowerTip3", box_.floor_) + ": " + box_.name_);
    ui_.text("awardNum", box_.awardNum_);
    update();
    every(tick, [this] { update(); });
}

int64_t MonsTowerOpenLayer::secondsLeft() const {
    const int64_t opens = the<MonsTowerData>().getTowerBoxOpenTime(slot_).value_or(0);
    // Without an opening time the full wait is still ahead, so a box of 3 hours is priced at three
    // times Calendar::hour.
    if (opens == 0) return box_.unlockHour_ * Calendar::hour;
    return std::max<int64_t>(opens - the<ServerClock>().getTimeStamp(), 0);
}

void MonsTowerOpenLayer::update() {
    const TowerBoxState state = the<MonsTowerData>().getTowerBoxState(slot_);
    // The emptied box leaves the last display standing; the next tap closes the dialog in act.
    if (state == TowerBoxState::empty) return;
    const bool unlocks = state == TowerBoxState::ready, waits = state == TowerBoxState::locked;
    ui_.button("btnOpenNow", {anniu(2), getLanText(unlocks ? "MonsTowerTip31" : "MonsTowerTip11")}, [this] { act(); });
    if (waits)
        ui_.text("countDownTime", getLanText("MonsTowerTip12"), Color{255, 106, 85});
    else
        ui_.text("countDownTime", ComFunc::getHourMinSec(secondsLeft()).text(), Color::white);
    // Starting the unlocking of a ready box costs nothing, so the price shows only for the other
    // states.
    ui_.show("price", !unlocks);
    ui_.amount("price", "coin", MonsTowerData::getCostByTime(secondsLeft()));
}

void MonsTowerOpenLayer::act() {
    const TowerBoxState state = the<MonsTowerData>().getTowerBoxState(slot_);
    if (state == TowerBoxState::empty) return deleteMe();  // another reply has taken it away
    const int64_t price = MonsTowerData::getCostByTime(secondsLeft());
    // A ready box skips the check of coins. When they fall short the dialog stays open behind the
    // way to the charge page.
    if (state != TowerBoxState::ready && price > user().coin_) return void(ComFunc::jumpToCharge(*this));
    // Called before deleteMe, while the dialog that owns the callback still stands. The price goes
    // along as the one shown to the player.
    onWish_(state == TowerBoxState::ready ? Wish::unlock : Wish::open, Shown{price});
    deleteMe();
}

void MonsTowerSetLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MonsTowerSetLayer.csb");
    slider_ = &ui_.keep<Slider>(
        "slider", Slider::Options{.bar = "IMGUI/MainCityRes/LaborUnionRes/MonsTowerRes/monsTowerSlider.png",
                                  .thumb = "IMGUI/MainCityRes/LaborUnionRes/MonsTowerRes/monsTowerSetBlock.png",
                                  .size = {329, 30},
                                  .least = 1,
                                  .most = TowerRules::floors});
    slider_->onChange = [this](double value) { choose(value); };
    ui_.button("btnMinus", {"IMGUI/MainCityRes/StarFaceRes/minus.png"}, [this] { choose(floor_ - 1); });
    ui_.button("btnPlus", {"IMGUI/MainCityRes/StarFaceRes/plus.png"}, [this] { choose(floor_ + 1); });
    ui_.button("btnCancle", {anniu(3), getLanText("T_cancel")}, [this] { dismiss(); });
    ui_.button("btnConfirm", {anniu(2), getLanText("T_sure")}, [this] {
        onFloor_(floor_);
        deleteMe();
    });
    // Comes last, since choose needs slider_.
    choose(the<MonsTowerData>().getTowerMons().tomorrow_floor);
}

void MonsTowerSetLayer::choose(double value) {
    // One floor above max_floor may be chosen, but none beyond the tower's top.
    const int highest = std::min(the<MonsTowerData>().getTowerMons().max_floor + 1, TowerRules::floors);
    // Rounded up, so a slider drawn even slightly past the limit is caught: with 3 as the highest,
    // 3.2 counts as 4, brings the alert and falls back to 3.
    const bool tooHigh = std::ceil(value) > highest;
    if (tooHigh) QuickAlert::showDlg(getLanText("MonsTowerTip34"), QuickAlert::Turn::oneAtATime);
    // Fractions are cut off, so 2.7 means floor 2. A step down from floor 1 gives 0 and is raised
    // to 1 again.
    floor_ = tooHigh ? highest : std::max(int(value), 1);
    // The thumb may rest between two floors while dragged: at 2.7 with floor 2 it isn't moved, but
    // a step to 3 sets it.
    if (tooHigh || slider_->value() < floor_ || slider_->value() >= floor_ + 1) slider_->setValue(floor_);
    ui_.text("nowStep", formatText("%d%s", floor_, getLanText("Text_jie")));
    // The label follows the thumb: the value 4 puts it at the slider's middle, 1 puts it 140 to
    // the left and 7 puts it 140 to the right.
    ui_.get("nowStep").pos.x = ui_.get("slider").pos.x + float(slider_->value() - 4) / 3 * labelsWay;
}
