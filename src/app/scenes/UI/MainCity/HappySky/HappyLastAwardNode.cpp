/*
 * Shows the grand prize with a countdown to award_time, and asks the player to confirm before the
 * claim request goes out. updateUI reads the figures afresh from HappySkyData each time. isDue
 * compares award_time with the server clock and decides both the button's look and whether claim
 * goes on. When the countdown ends it redraws the dialog, so the button changes while the player
 * watches.
 */
#include "app/scenes/UI/MainCity/HappySky/HappyLastAwardNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/HappySkyData.h"
#include "app/Network/ServerClock.h"
#include "rules/Calendar.h"

namespace {

// Splits seconds into days, hours, minutes and seconds, the last three padded to two digits: 93784
// gives 1, 02, 03 and 04.
std::string timeLeft(int64_t seconds) {
    const int64_t rest = seconds % Calendar::day;
    return std::to_string(seconds / Calendar::day) + getLanText("Day") + formatText("%02d", rest / Calendar::hour) +
           getLanText("hour") + formatText("%02d", rest % Calendar::hour / Calendar::minute) + getLanText("Minute") +
           formatText("%02d", rest % Calendar::minute) + getLanText("secondTimeOKGet");
}

}  // namespace

void HappyLastAwardNode::initUI() {
    loadDialog("CSB/MainCity/HappySky/HappyLastAwardNode.csb", Outside::never);
    ui_.countdown("timeText", the<HappySkyData>().getAllHappySkyExInfo().award_time,
                  {.onEnd =
                       [this] {
                           ui_.text("timeText", "");
                           updateUI();
                       },
                   .wording = timeLeft});
    if (isDue()) ui_.text("timeText", "");
}

bool HappyLastAwardNode::isDue() const {
    return the<HappySkyData>().getAllHappySkyExInfo().award_time <= the<ServerClock>().getTimeStamp();
}

void HappyLastAwardNode::updateUI() {
    // A missing next_cnt or next_value reads as -1, which hides the lines about the next step.
    const HappySkyData::FinalAward& prize = the<HappySkyData>().getHappySkyLastInfo();
    const int64_t now = prize.fields["now_cnt"].toInt(), most = prize.fields["max_cnt"].toInt();
    const int64_t nextStep = prize.fields["next_cnt"].toInt(-1), nextValue = prize.fields["next_value"].toInt(-1);
    // The check on most avoids a division by zero; 30 of 120 gives 25.
    const auto percent = [most](int64_t count) { return most > 0 ? 100 * double(count) / double(most) : 0; };

    ui_.put<ComStuffHead>("headNode", prize.awardinfo).showNum().addLongCall();
    ui_.text("Text1", formatText("%d/%d", now, most));
    ui_.bar("loadingBar", now, most);
    ui_.text("Text2", prize.fields["award_value"].toInt());
    ui_.text("Text4", getLanText("AHappyAwardTip2", percent(now)));
    const bool grows = nextStep != -1 && nextValue != -1;
    for (const char* node : {"Text3", "Text5", "TextTip"}) ui_.show(node, grows);
    ui_.text("Text3", nextValue);
    ui_.text("Text5", getLanText("AHappyAwardTip3", percent(nextStep)));
    // The button takes taps before the day too, because claim then tells the player why he must
    // wait.
    ui_.button("haveBtnNode", {anniu(isDue() ? 5 : 6), getLanText("LingQue"), 30, Click::award}, [this] { claim(); });
}

void HappyLastAwardNode::claim() {
    if (!isDue()) return showToast(getLanText("TimeIsLate"));
    if (the<HappySkyData>().getHappySkyLastInfo().fields["award_value"].toInt() < 1)
        return showToast(getLanText("AHappyAwardTip1"));
    open<TipNode>(
        *this, TipNode::okCancel(getLanText("HappyLastAwardNodeTip1"), [this] { send(Req::ActiveGetJoyFinalAward); }));
}
