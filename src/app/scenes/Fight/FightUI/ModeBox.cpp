/*
 * Turns the battle's type and mode into a fixed set of choices at construction: what the box
 * shows, whether it is hidden and which way its clock runs. The clock counts whole fifths of a
 * second in steps_, so no rounding error builds up. setRunning starts and stops the timer, each
 * tick goes through updateCount to showTime, and a count-down that runs out calls onTimeOver.
 */
#include "app/scenes/Fight/FightUI/ModeBox.h"

#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "engine/base/Format.h"

namespace {

constexpr int64_t stepsInASecond = 5, hurrySeconds = 10;

}  // namespace

// Each member is worked out from those before it, so their order of declaration matters. A
// count-down from 90 seconds starts at 450 steps, and a negative time starts at 0.
ModeBox::ModeBox(FightType fightType, DungeonType mode, int64_t seconds)
    : shows_(BattleMode::of(mode).countsDown ? FightType::CountDown : fightType),
      hidden_(shows_ == FightType::None || (shows_ == FightType::Normal && BattleMode::of(mode).hidesWaves)),
      way_(shows_ == FightType::CountDown                                  ? -1
           : shows_ == FightType::CountUp || BattleMode::of(mode).countsUp ? 1
                                                                           : 0),
      startSteps_(way_ < 0 ? std::max<int64_t>(seconds, 0) * stepsInASecond : 0),
      steps_(startSteps_) {}

void ModeBox::init() {
    ui_ = Ui::load(*this, "CSB/Fight/ModeBox.csb");
    ui_.show("box", !hidden_);
    if (!hidden_) ui_.picture("modeTitle", formatText("Img/Fight/ui/fightType%d.png", int(shows_)));
    if (shows_ == FightType::Defend) setText("1/10");
    showTime();
}

void ModeBox::setRunning(bool runs) {
    if (!runs) return tick_.stop();
    if (way_ != 0 && !tick_.running()) tick_ = every(1.0 / stepsInASecond, [this] { updateCount(); });
}

void ModeBox::reset() {
    if (way_ < 0) steps_ = startSteps_;
    showTime();
}

double ModeBox::countTime() const {
    return double(steps_) / stepsInASecond;
}

void ModeBox::updateCount() {
    // Zero stays in view for one whole tick: the step that would go below it stops the clock and
    // reports instead, leaving steps_ at 0.
    if (steps_ + way_ < 0) {
        tick_.stop();
        return onTimeOver();
    }
    steps_ += way_;
    showTime();
}

// Minutes, seconds and sixtieths.
void ModeBox::showTime() {
    // A mode that counts up behind a wave display still advances steps_ for countTime, but must
    // not overwrite the wave text.
    if (shows_ != FightType::CountDown && shows_ != FightType::CountUp) return;
    const int64_t seconds = steps_ / stepsInASecond;
    // With 452 steps this gives 90 seconds and 2 steps left over, and 2 * 60 / 5 is 24: 01'30'24.
    setText(formatText("%02d'%02d'%02d", seconds / 60, seconds % 60, steps_ % stepsInASecond * 60 / stepsInASecond));

    Node& hurry = ui_.get("hurryUp");
    hurry.visible = way_ < 0 && seconds < hurrySeconds;
    if (!hurry.visible) hurry.stopAllActions();
    // This runs five times a second, so the pulse is started only when none is under way;
    // otherwise it would begin again at each tick.
    if (hurry.visible && !hurry.hasActions()) hurry.run(forever(seq(scaleTo(0.3, 1), scaleTo(0.3, 0.7f))));
}
