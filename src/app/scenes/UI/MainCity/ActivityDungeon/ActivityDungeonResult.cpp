/*
 * Fills the window that shows what a fight or a sweep has brought, then lets its numbers grow.
 * initUI keeps the plain counts and the bonus percent, and showCounts works out each shown number
 * from these two and a share between 0 and 1. If there is a bonus, growBonus raises that share
 * tick by tick once the VIP label has popped up.
 */
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonResult.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "rules/battles/DailyTrials.h"

namespace {

// At 0.025 seconds a tick, 30 ticks take 0.75 seconds. Tick 28 shows 28/30 of the bonus, while
// ticks 29 and 30 show all of it.
constexpr int ticksOfCounting = 30, lastExactTicks = 2;
constexpr size_t mostAwards = 2;

}  // namespace

void openActivityDungeonResult(FightLayer& battle, const Json&) {
    open<ActivityDungeonResult>(battle, AwardWindow::Of::fight);
}

void ActivityDungeonResult::initUI() {
    const AcheronData& spoils = the<AcheronData>();
    loadWindow("CSB/MainCity/ActivityDungeon/ActivityDungeonResult.csb");
    ui_.text("caption", getLanText(afterFight() ? "ActivityDTip9" : "WAct4"));
    ui_.marks("bigStar", afterFight() ? spoils.getTimeStar() : DailyTrials::allStars, "IMGUI/Common/bigStar.png",
              "IMGUI/Common/bigStar2.png");
    if (const auto& bonus = spoils.getStaminaBonus()) showBonus(*bonus);

    const auto& awards = spoils.getAwardInfo();
    for (size_t i = 0; i < std::min(awards.size(), mostAwards); ++i) {
        const std::string place = formatText("item%d", i + 1);
        ui_.show(place);
        ui_.part(place).keep<ComStuffHead>("itemNode").updateUI(awards[i]).addLongCall();
        counts_.push_back(awards[i].num_);
    }
    // The places of both items are needed even for a lone award, which goes midway: 100 and 300
    // give 200.
    if (counts_.size() == 1) ui_.get("item1").pos.x = (ui_.get("item1").pos.x + ui_.get("item2").pos.x) / 2;
    showCounts(0);

    percent_ = DailyTrials::percentOf(spoils.getVipExtra());
    if (percent_ <= 0) return;
    ui_.text("vipText", getLanText("ActivityDTip8", percent_), StageColor[5]);
    ui_.get("vipNode").run(seq(delay(0.1), scaleTo(0.3, 1, ease::elasticOut()), call([this] { growBonus(); })));
}

void ActivityDungeonResult::growBonus() {
    every(0.025, [this] {
        // The timer goes on after the last tick, so this keeps the numbers still.
        if (ticks_ >= ticksOfCounting) return;
        ++ticks_;
        showCounts(ticks_ > ticksOfCounting - lastExactTicks ? 1 : double(ticks_) / ticksOfCounting);
    });
}

void ActivityDungeonResult::showCounts(double shareOfBonus) {
    for (size_t i = 0; i < counts_.size(); ++i) {
        const int64_t bonus = DailyTrials::withBonus(counts_[i], percent_) - counts_[i];
        // The cast drops fractions: a bonus of 5 at share 0.5 adds 2. At share 1 the whole bonus
        // is added.
        ui_.part(formatText("item%d", i + 1)).text("awardNum", counts_[i] + int64_t(double(bonus) * shareOfBonus));
    }
}
