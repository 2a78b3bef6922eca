/*
 * Draws the month card from the entry's first row and the year card from its second. Each shows
 * its days left and either a buy or a claim button. The year card has a panel of its own, which is
 * there only if its row tells the days left, and which goes away when the countdown of its offer
 * ends.
 */
#include "app/scenes/UI/MainCity/Award/Pages/MonthYearNode.h"

#include "app/Common/Hub/ClaimList.h"
#include "app/Common/Toolkit.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/Shops.h"
#include "rules/Calendar.h"

struct MonthYearNode::Card {
    // The first three name nodes of the layout; the last is the text key for a card without days
    // left.
    std::string_view daysLeft, buy, get, notRunning;
};

namespace {

enum State { claimedToday = -1, notOwned = 0, due = 1 };

std::string timeToTheOffersEnd(int64_t seconds) {
    using namespace Calendar;
    // Each unit takes what the larger one leaves: 93784 seconds give 1 day, 02 hours, 03 minutes
    // and 04 seconds.
    return formatText("%s%d%s%02d%s%02d%s%02d%s", getLanText("timeDown"), seconds / day, getLanText("Day"),
                      seconds % day / hour, getLanText("hour"), seconds % hour / minute, getLanText("Minute"),
                      seconds % minute, getLanText("Second"));
}

}  // namespace

void MonthYearNode::showEntry() {
    const auto rowAt = [this](size_t place) {
        // An entry with too few rows yields an empty row, which is drawn as a card that isn't
        // running.
        return place < entry_.myData.size() ? entry_.myData[place] : ClaimRow();
    };
    showCard({"monthLeft", "btnMonthBuy", "btnMonthGet", "AwardTip7"}, rowAt(0));
    showCard({"yearLeft", "btnYearBuy", "btnYearGet", "AwardTip8"}, rowAt(1));
    showYearPanel(rowAt(1)["remain_day"].exists());
    showOffer(rowAt(1));
}

void MonthYearNode::showCard(const Card& card, const ClaimRow& row) {
    const int64_t days = row["remain_day"].toInt(-1), state = row["state"].toInt();
    ui_.text(card.daysLeft, days == -1 ? getLanText(card.notRunning)
                                       : getLanText("RestText") + std::to_string(days) + getLanText("Day"));
    // Zero days left still counts as running; -1 stands for a row without the field.
    const bool runs = state != notOwned && days >= 0;
    ui_.show(card.buy, !runs);
    ui_.show(card.get, runs);
    // The handler holds the host and not the page, so it needs nothing of the page once the hub
    // has been left.
    ui_.button(card.buy, {anniu(5), getLanText("buyText")}, [&hub = host_] {
        hub.leave();
        openTopUp(the<Director>().running());
    });
    ui_.button(card.get, ClaimRows::claimLook(state != claimedToday), [this, row, state] {
        if (state == claimedToday) return showToast(getLanText("DayHasGet"));
        claim(row);
    });
}

void MonthYearNode::showOffer(const ClaimRow& year) {
    const int64_t end = year["end_stamp"].toInt();
    // An owned year card has no countdown, nor has an offer whose end has passed.
    const bool counts = year["state"].toInt() == notOwned && the<ServerClock>().getTimeStamp() < end;
    ui_.show("yearTip", counts);
    if (!counts) return ui_.text("timeDown", "");
    ui_.countdown("timeDown", end, {.onEnd = [this] { showYearPanel(false); }, .wording = timeToTheOffersEnd});
}

void MonthYearNode::showYearPanel(bool shown) {
    constexpr float middle = 360;
    Node& year = ui_.get("yearNode");
    year.visible = shown;
    ui_.show("monthNode");
    // The month card mirrors the year card about the middle: with that at 540 it stands at 180.
    // Alone it stands at 360.
    ui_.get("monthNode").pos.x = shown ? 2 * middle - year.pos.x : middle;
}
