/*
 * Shows a run of daily top-ups as a track of chests with one claim button. Each showing replaces
 * `rows_`, while chests and badges are built once and then only brought up to date, so they refer
 * to days by number and look the row up when needed. The charge line, the awards, and the button
 * all follow focus(): the first claimable row, or else today's. A claim opens its chest at once,
 * and a refusal sets the chests back to what the rows say.
 */
#include "app/scenes/UI/MainCity/Activity/Pages/SpreeGiftLayer.h"

#include "app/Common/Awards/GodBoxBtn.h"
#include "app/Common/Awards/KillGeneralBoxInfo.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Hub/ActivityTitleBar.h"
#include "app/Common/Hub/ClaimList.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/scenes/UI/MainCity/Activity/Pages/SpreeChargeLayer.h"
#include "engine/figure/Figure.h"

namespace {

constexpr float trackLength = 550, awardGap = 11, chestScale = 0.75f;

// Here `charged` is compared with the full sum for the day, so equal amounts are enough.
bool isMet(const ClaimRow& day) {
    return day["charged"].toInt() >= day["need_charge"].toInt();
}

}  // namespace

// Numbers outside 1 to the row count give null, and callers rely on that: 0 and a day after the
// run need no check of their own.
const ClaimRow* SpreeGiftLayer::row(size_t number) const {
    return number >= 1 && number <= rows_.size() ? &rows_[number - 1] : nullptr;
}

size_t SpreeGiftLayer::getCanGetIndex() const {
    const auto first = std::ranges::find_if(rows_, &ClaimRow::can_get);
    return first == rows_.end() ? 0 : size_t(first - rows_.begin()) + 1;
}

// With rows 2 and 4 claimable this is 2. With none it is today, which may be 0 or lie beyond the
// last row, so the result has to go through row().
size_t SpreeGiftLayer::focus() const {
    const size_t first = getCanGetIndex();
    return first ? first : size_t(std::max<int64_t>(entry_.value["today"].toInt(), 0));
}

void SpreeGiftLayer::showEntry() {
    rows_ = ClaimRow::listOf(entry_.value["award"]);
    if (chests_.empty()) initGoldBox();
    // A badge goes once its day is claimed. The exchange clears the pointer before the node is
    // removed, so a later showing can't remove it twice. The min covers an award list whose length
    // has changed since the chests were built.
    for (size_t day = 1; day <= std::min(days(), badges_.size()); ++day)
        if (rows_[day - 1].has_got && badges_[day - 1]) std::exchange(badges_[day - 1], nullptr)->remove();
    ui_.keep<ActivityTitleBar>("titleBar").show(entry_.myNameNew, entry_.value["end_time"].toInt());
    ui_.text("dayCount", wholeRunText(entry_, int64_t(days())));
    showChargeLine();
    showGitfHead();
    showBar();
    updateReceiveBtn();
}

void SpreeGiftLayer::initGoldBox() {
    ui_.put<Figure>("glints", ArmatureFile::ui("redbag")).play("redbag", Figure::Loop::forever);
    if (!rows_.empty() && !rows_.back().awardList.empty())
        ui_.put<ComStuffHead>("finalAward", rows_.back().awardList.front()).showNum().addLongCall();
    Node& track = ui_.get("track");
    for (size_t day = 1; day <= days(); ++day) {
        const ClaimRow& row = rows_[day - 1];
        auto& chest = track.add<GodBoxBtn>();
        chest.name = "chest" + std::to_string(day);
        // Five days stand 110 apart, at 0 to 440, which leaves the last 110 of the track free
        // beyond the fifth chest.
        chest.pos.x = trackLength / float(days()) * float(day - 1);
        chest.setScale(chestScale);
        chest.showOpen(row.has_got);
        chest.onClick = [this, day] { cbgodBoxBtn(day); };
        chests_.push_back(&chest);
        // Every day gets an entry, null at first, so that `badges_` and `chests_` share their
        // indices.
        badges_.push_back(nullptr);
        if (!row.claimable()) continue;
        auto& badge = track.add<Sprite>("IMGUI/MainCityRes/ActivityRes/TimeAwardRes/timeGetText.png");
        badge.pos = {chest.pos.x, 52};
        badge.run(forever(seq(scaleTo(0.5, 0.7f), scaleTo(0.3, 1))));
        badges_.back() = &badge;
    }
}

// A tap only shows what is inside an unclaimed chest; claiming is left to the button. A claimed
// chest does nothing.
void SpreeGiftLayer::cbgodBoxBtn(size_t day) {
    if (const ClaimRow* shown = row(day); shown && !shown->has_got)
        open<KillGeneralBoxInfo>(*this, (*shown)["award"], KillGeneralBoxInfo::Form::plain);
}

void SpreeGiftLayer::showChargeLine() {
    auto& line = ui_.keep<ColorLabel>("chargeLine");
    line.cleanUp();
    // The whole run has no sum of its own to show, so the focus is held to the last day: with five
    // days, row 6 shows the sums of day 5. The line was emptied before, so without a day it stays
    // blank.
    const ClaimRow* day = row(std::min(focus(), days()));
    if (!day) return;
    const auto amount = [&](std::string_view field) { line.addString((*day)[field].toText("0"), StageColor[6], 24); };
    line.addString(getLanText("SpreeGiftTip2"), Color::white, 24);
    amount("charged");
    line.addString(getLanText(isMet(*day) ? "SpreeGiftTip5" : "SpreeGiftTip3"), Color::white, 24);
    if (!isMet(*day)) {
        amount("need_charge");
        line.addString(getLanText("SpreeGiftTip4"), Color::white, 24);
    }
    line.setCenter();
}

void SpreeGiftLayer::showGitfHead() {
    Node& holder = ui_.get("awards");
    holder.removeChildren();
    const ClaimRow* shown = row(focus());
    if (!shown) return;
    for (ComStuffHead* icon : ComFunc::showItem(holder, shown->awardList, awardGap)) icon->showNum();
}

// It reaches the chest of the last day that was reached, and past the last chest once that is claimed.
void SpreeGiftLayer::showBar() {
    const size_t today = size_t(std::max<int64_t>(entry_.value["today"].toInt(), 0));
    const ClaimRow* day = row(today);
    // Counted in gaps between chests. Of five days, a reached day 3 gives 2 gaps, or 200 of 500,
    // which is where its chest stands; an unreached one gives 1, the chest of day 2. A claimed day
    // 5 gives 5 and fills the bar.
    float spacings = 0;
    if (day && (day->can_get || day->has_got))
        spacings = float(today == days() && day->has_got ? today : today - 1);
    else if (today >= 2)
        spacings = float(today - 2);
    ui_.bar("bar", int64_t(spacings * 100), int64_t(days()) * 100);
}

void SpreeGiftLayer::updateReceiveBtn() {
    const ClaimRow* shown = row(focus());
    ui_.show("btnNode", shown);
    if (!shown) return;
    ui_.button("btnNode", ClaimRows::claimLook(shown->can_get), [this] { claimFocus(focus()); });
}

void SpreeGiftLayer::claimFocus(size_t number) {
    // After the last day is claimed the tap speaks of the whole run. If that were claimable,
    // focus() would already have named it, so for the button this step only picks the fitting
    // toast.
    if (number == days() && row(number) && row(number)->has_got) ++number;
    const ClaimRow* claimed = row(number);
    if (!claimed) return;
    if (claimed->has_got) return showToast(getLanText("HaveGet"));
    if (!claimed->can_get) return showToast(getLanText("noPowerGet"));
    host_.requestToGetAward({.award_type = entry_.myId, .award_id = int64_t(number)});
    // The row for the whole run has a number but no chest, hence the check.
    if (number <= chests_.size()) chests_[number - 1]->setBoxOpen({});
}

// The chest opened before the answer.
void SpreeGiftLayer::requestRefused(Request) {
    // `rows_` still holds the state from before the claim, so the chest that was opened early is
    // shown closed again.
    for (size_t day = 1; day <= chests_.size(); ++day)
        if (const ClaimRow* shown = row(day)) chests_[day - 1]->showOpen(shown->has_got);
}
