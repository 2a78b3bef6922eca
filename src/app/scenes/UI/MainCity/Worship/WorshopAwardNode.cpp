/*
 * Shows the week of boxes and lets the lord fill it day by day. The day from WorshipData decides
 * the page: 1 to 7 shows the boxes to choose from, 0 the whole week. A choice by the lord goes
 * through the tip with its price, the payment and the request, whose reply runs `updateUI` again,
 * so that the page moves on to the next day or to the week. Everybody else gets the tip without a
 * price, and nothing is sent.
 */
#include "app/scenes/UI/MainCity/Worship/WorshopAwardNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Events/WorshipData.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/MainCity/Worship/WorshopTipNode.h"

namespace {

constexpr int daysOfWeek = 7;

// Levels count from 0 and their pictures from 3, so level 0 takes 3_boxpic.png.
std::string boxPicture(size_t level) {
    return formatText("IMGUI/Stuff/Item/%d_boxpic.png", int(level) + 3);
}

// Days count from 1 and the table from 0. Day 0 must not come here, because the index would wrap
// round to a huge number.
std::string dayName(int day) {
    return Language::getLanTable("posText")[size_t(day - 1)].toText();
}

}  // namespace

void WorshopAwardNode::initUI() {
    loadDialog("CSB/MainCity/Worship/WorshopAwardNode.csb", Outside::never);
    afterMerge(*this, {Req::NewDayInfo}, [this] { updateUI(); });
}

void WorshopAwardNode::updateUI() {
    const int day = the<WorshipData>().getWorshipSetDay();
    ui_.show("levels", day != 0);
    ui_.show("week", day == 0);
    ui_.show("setStep", day != 0);
    if (day == 0) return showWeek();
    ui_.text("setStep", formatText("%d/%d", day, daysOfWeek));
    showLevels(day);
}

void WorshopAwardNode::showLevels(int day) {
    ui_.text("tip1", dayName(day) + getLanText("WorshipTip5"));
    const WorshipData::Costs costs = the<WorshipData>().getCost();
    for (size_t level = 0; level < WorshipData::myType.size(); ++level) {
        const Ui column = ui_.part(formatText("level%d", int(level) + 1));
        column.picture("levelTitle", formatText("IMGUI/MainCityRes/WorshipRes/worboxTitle%d.png", int(level) + 1));
        // The button keeps the day for which it was drawn; the page is filled again after each
        // reply, so the next day gets buttons of its own.
        column.button("btnBox", {boxPicture(level)}, [this, level, day] { choose(level, day); });
        column.show("free", costs.coins[level] <= 0);
        column.show("price", costs.coins[level] > 0);
        column.amount("price", "coin", costs.coins[level]);
    }
}

void WorshopAwardNode::choose(size_t level, int day) {
    const WorshipData::Costs costs = the<WorshipData>().getCost();
    const std::string box = costs.items[level];
    const int64_t price = costs.coins[level];
    if (user().uid_ != lordUid_) {
        open<WorshopTipNode>(*this, box);
        return;
    }
    // `yes` carries the payment on, and runs only if the tip closes with `Changed::yes`. Any other
    // way out of the tip buys nothing.
    const auto ask = [this, box](int64_t cost, const Callback<>& yes) {
        open<WorshopTipNode>(*this, box, cost).onClose = [yes](Changed bought) {
            if (bought == Changed::yes) yes();
        };
    };
    pay(*this, {.price = price,
                .ask = ask,
                .asksOnlyWhoCanPay = true,
                .request = Req::WorshipSetWeekAward,
                .data = {{"box_level", std::string(WorshipData::myType[level])}, {"week_day", day}}});
}

void WorshopAwardNode::showWeek() {
    ui_.text("tip1", getLanText("WorshipTip7"));
    const WorshipData& worship = the<WorshipData>();
    for (int day = 1; day <= daysOfWeek; ++day) {
        const Ui column = ui_.part(formatText("day%d", day));
        const std::string level = worship.getSevenData()[std::to_string(day)]["box_level"].toText();
        // A level that isn't in `myType`, such as the empty one of a day without a box, gives the
        // place after the last. The picture below is therefore capped: with three levels, 3
        // becomes 2.
        const auto place = std::ranges::find(WorshipData::myType, level) - WorshipData::myType.begin();
        column.text("dayName", dayName(day));
        column.picture("boxPicture", boxPicture(std::min<size_t>(place, WorshipData::myType.size() - 1)));
        const std::vector<StuffInfo> box = worship.geWorshipId(level);
        column.show("info", !box.empty());
        if (box.empty()) continue;
        auto& info = column.keep<ComStuffHead>("info").updateUI(box.front());
        // The box picture stands for the stuff, so the icon itself stays unseen and only serves
        // the long press.
        info.setStuffOpacity(0);
        info.addLongCall();
    }
}
