/*
 * Shows top-ups over several days as a claim list, with the award for the whole run kept apart.
 * Showing an entry first moves its last row into `final_`; only then do the day count, the
 * finished days and the list speak of days alone. The shared class draws title, final award and
 * rows, and asks its two kinds when a day is finished, when the final button looks live and how a
 * row is worded.
 */
#include "app/scenes/UI/MainCity/Activity/Pages/SpreeChargeLayer.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Hub/ActivityTitleBar.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Network/ServerClock.h"
#include "engine/figure/Figure.h"
#include "rules/Calendar.h"

namespace {

// Each day of the run takes one of the event's.
bool comesInTime(const ActivityEntry& entry, int64_t day) {
    // With today 2, day 5 is three days off, so the event's last day has to be at least three
    // after the current one. `end - 1` is the last second inside the event: an end at midnight
    // belongs to the day before. Once the end has passed, no day counts as too late.
    const int64_t now = the<ServerClock>().getTimeStamp(), end = entry.value["end_time"].toInt();
    const int64_t daysUntil = day - entry.value["today"].toInt(day);
    return end <= now || Calendar::dayOf(now) + daysUntil <= Calendar::dayOf(end - 1);
}

}  // namespace

std::string wholeRunText(const ActivityEntry& entry, int64_t days) {
    return comesInTime(entry, days) ? getLanText("SpreeGiftTip6", days) : getLanText("SpreeTooLate");
}

void SpreeCharge::initUI() {
    ClaimListPage::initUI();
    ui_.put<Figure>("glints", ArmatureFile::ui("redbag")).play("redbag", Figure::Loop::forever);
}

int SpreeCharge::finishedDays() const {
    return int(std::ranges::count_if(entry_.myData, [this](const ClaimRow& day) { return isFinished(day); }));
}

// Each call takes a row off `entry_.myData`, so the entry has to be filled anew before the next
// one. An empty entry leaves `final_` blank, which hides the final award.
void SpreeCharge::showEntry() {
    final_ = {};
    if (!entry_.myData.empty()) {
        final_ = std::move(entry_.myData.back());
        entry_.myData.pop_back();
    }
    ui_.keep<ActivityTitleBar>("titleBar").show(entry_);
    ui_.text("dayCount", wholeRunText(entry_, dayCount()));
    const bool hasFinal = !final_.awardList.empty();
    ui_.show("final", hasFinal);
    if (hasFinal) ui_.keep<ComStuffHead>("finalAward").updateUI(final_.awardList.front()).showNum().addLongCall();
    // The look doesn't decide the claim: the button can be tapped either way, and claimFinal()
    // goes by the row's own flags.
    ui_.button("btnFinal", {anniu(finalLooksLive() ? 5 : 6), getLanText("LingQue")}, [this] { claimFinal(); });
    ClaimListPage::showEntry();
}

void SpreeCharge::claimFinal() {
    if (final_.has_got) return showToast(getLanText("CorwMessageTip7"));
    if (!final_.can_get) return showToast(getLanText("elseactGet"));
    claim(final_);
}

void SpreeCharge::showRow(const Ui& cell, const ClaimRow& day) {
    // The number comes from the row's place in memory, so `day` has to be an element of
    // `entry_.myData` and not a copy. The third row gives 2 + 1 = 3.
    const int number = int(&day - entry_.myData.data()) + 1;
    describe(cell, day, number);
    // This has to follow describe(), because it overwrites the text that was put there.
    if (!comesInTime(entry_, number)) cell.text("dayNumText", getLanText("SpreeDayTooLate"));
    ClaimRows::showAwards(cell, day);
    // The tap keeps its own copy of the row, so it doesn't depend on the list staying as it is.
    ClaimRows::showClaim(cell, day, [this, day] { claim(day); });
}

void SpreeChargeLayer::describe(const Ui& cell, const ClaimRow& day, int number) const {
    cell.text("cellTitle", getLanText("SpreeGiftTip7", number, std::max<int64_t>(day["need_charge"].toInt(), 0)));
    cell.text("dayNumText", std::to_string(finishedDays()) + "/" + day.award_id.toText());
}

void SpreeChargeExLayer::showEntry() {
    // The base has to go first: it takes the final row out, which finishedDays() would otherwise
    // look at too.
    SpreeCharge::showEntry();
    ui_.picture("ground", "IMGUI/MainCityRes/ActivityRes/SpreeRes/sprbg_Ex.png");
    ui_.text("finished", getLanText("SpreeCRechangerTip3", finishedDays()));
}

void SpreeChargeExLayer::describe(const Ui& cell, const ClaimRow& day, int number) const {
    // Here `need_charge` is what is still missing, so the day's full sum is both together: 30
    // missing and 70 paid make 100.
    cell.text("cellTitle",
              getLanText("SpreeCRechangerTip1", number, day["need_charge"].toInt() + day["charged"].toInt()));
    cell.text("dayNumText", day.has_got ? "" : dayTip(number));
}

// Up to the last day that is being topped up, what was; then when the others come.
std::string SpreeChargeExLayer::dayTip(int number) const {
    // Only days up to `number` are looked at. If day 2 is being topped up, day 1 finds none and
    // day 2 finds itself, so both show their sum; day 3 is the next one and gets its own words,
    // and day 4 the general ones.
    int charging = 0;
    for (int day = 1; day <= number; ++day)
        if (entry_.myData[size_t(day - 1)]["charging"].toBool()) charging = day;
    if (charging == 0 || charging == number)
        return getLanText("SpreeCRechangerTip2", entry_.myData[size_t(number - 1)]["charged"].toInt());
    return getLanText(number == charging + 1 ? "SpreeCRechangerTip4" : "AcheronTip9");
}
