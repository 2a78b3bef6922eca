/*
 * Shows the tasks of seven days out of one flat list of rows, three to a day. A tab sets the
 * chosen day and redraws, and each redraw fills the three places from that day's rows. The tab to
 * open with is worked out from the shared award data, as the page's own entry may not have been
 * set when the tabs are built.
 */
#include "app/scenes/UI/MainCity/Award/Pages/SevenTaskNode.h"

#include "app/Common/Hub/ClaimList.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityAwardData.h"
#include "app/scenes/Newbie/NewbieDialog.h"

namespace {

// Rows must come in order of day: place 2 of day 3 is row (3 - 1) * 3 + 2 - 1 = 7, counted from 0.
constexpr int days = 7, tasksADay = 3;

// The first day with something to claim, if it has come, else today.
int openingDay() {
    const ActivityEntry* entry = the<ActivityAwardData>().getAllActivityInfoById("task_award");
    if (NewbieDialog::inTutorial() || !entry || entry->myData.empty()) return 1;
    // Kept within 1 to 7, so that a count past the first week still opens a tab that exists.
    const int today = int(std::clamp<int64_t>(entry->myData.front()["now_process"].toInt(1), 1, days));
    const auto ready = std::ranges::find_if(entry->myData, &ClaimRow::claimable);
    // Row 7 as the first claimable gives 7 / 3 + 1 = day 3. If today is day 2, day 2 opens
    // instead.
    return ready == entry->myData.end() ? today : std::min(today, int(ready - entry->myData.begin()) / tasksADay + 1);
}

}  // namespace

void SevenTaskNode::initUI() {
    BtnListNode::Items tabs;
    for (int day = 1; day <= days; ++day)
        tabs.push_back({.spOn = "IMGUI/MainCityRes/ActivityRes/SevenTaskRes/sevenTaskBtnOn.png",
                        .spOff = "IMGUI/MainCityRes/ActivityRes/SevenTaskRes/sevenTaskBtnOff.png",
                        .itag = day,
                        .pt = {102 * float(day - 1), 0},
                        .text = getLanText(formatText("sTask%d", day)),
                        .fucb = [this](int chosen) {
                            day_ = chosen;
                            // A tab can be chosen before there is an entry; then only the day is
                            // noted, for the first showing.
                            if (!entry_.myId.empty()) showEntry();
                        }});
    ui_.get("tabs").add<BtnListNode>(tabs).setState(openingDay());
}

void SevenTaskNode::showEntry() {
    const size_t first = (day_ - 1) * tasksADay;
    ui_.text("Time_Text", first < entry_.myData.size() ? entry_.myData[first]["active_time"] : Json());
    for (int place = 1; place <= tasksADay; ++place) {
        const size_t row = first + place - 1;
        // A short list hides the places it can't fill, and the test below keeps the index in
        // range.
        ui_.show(formatText("task%d", place), row < entry_.myData.size());
        if (row < entry_.myData.size()) showTask(place, entry_.myData[row]);
    }
    NewbieDialog::showNewbieDelay(*this, 0.2, {});
}

void SevenTaskNode::showTask(int place, const ClaimRow& task) {
    // Adds the place to a node's name: "isHave" at place 2 is "isHave2".
    const auto own = [place](std::string_view name) { return formatText("%s%d", name, place); };
    // A task without awards shows an empty one, as front() needs a list that isn't empty.
    const StuffInfo award = task.awardList.empty() ? StuffInfo() : task.awardList.front();
    ui_.text(own("name"), award.fullName(), StageColor[award.quality_]);
    ui_.keep<ComStuffHead>(own("headBtnNode")).updateUI(award).showNum().addLongCall();
    ui_.text(own("messageTip"), task["desc"]);
    ui_.show(own("isHave"), task.has_got);
    ui_.show(own("getBtnNode"), !task.has_got);
    ui_.button(own("getBtnNode"), ClaimRows::claimLook(task.can_get), [this, task] {
        if (!task.can_get) return showToast(getLanText("elseactGet"));
        // A task may be marked ready though its day is still to come: on day 3 a tap under tab 5
        // gives only a message.
        if (day_ > task["now_process"].toInt()) return showToast(getLanText("SevenTaskTip1"));
        claim(task);
    });
}
