/*
 * Runs a level bar from what it last showed up to the store's record in small timed steps, then
 * shows the record's exact figures.
 */
#include "app/scenes/UI/Leader/Gems/MinerLevelBar.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Leader/GemDigData.h"

void MinerLevelBar::showRecord() {
    const MineInfo& mine = the<GemDigData>().getMineInfo();
    level_ = mine.lv;
    fill_ = mine.fill();
    showLevel();
    ui_.text("expText", mine.isTop() ? "MAX" : formatText("%d/%d", mine.now_lv_exp, mine.next_lv_exp));
    ui_.bar("expBar", mine.isTop() ? 1 : mine.now_lv_exp, mine.isTop() ? 1 : mine.next_lv_exp);
}

void MinerLevelBar::showLevel() {
    ui_.text("lvText", formatText("Lv.%d", level_));
}

void MinerLevelBar::runToRecord() {
    const MineInfo& mine = the<GemDigData>().getMineInfo();
    running_.stop();
    if (mine.lv == level_ && mine.fill() == fill_) return showRecord();
    // From level 3 at 90 to level 4 at 20 the target is 120: the bar fills to 100, then 100 comes
    // off and it climbs from 0 to 20.
    target_ = mine.fill() + 100 * (mine.lv - level_);
    ui_.text("expText", "");
    running_ = every(1.0 / 30, [this] { step(); });
}

void MinerLevelBar::step() {
    if (fill_ >= 100) {
        fill_ = 0;
        target_ -= 100;
        ++level_;
        showLevel();
        ui_.get("lvUpLight").run(seq(fadeIn(0.05), fadeOut(0.05)));
    } else {
        fill_ += 2;
    }
    // Lands on a target that lies between two steps instead of passing it.
    fill_ = std::min({fill_, 100.0, target_});
    ui_.bar("expBar", int64_t(fill_), 100);
    if (fill_ < target_) return;
    running_.stop();
    showRecord();
}
