/*
 * Draws the prize of a good into a prepared layout, and adds a won prize to a line of coloured
 * text.
 */
#include "app/scenes/UI/MainCity/Snatch/SnatchParts.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/Awards.h"

void SnatchParts::showPrize(const Ui& ui, const SnatchGood& good) {
    const StuffInfo& award = good.award;
    auto& icon = ui.keep<ComStuffHead>("icon");
    icon.updateUI(award);
    icon.addLongCall();
    ui.text("name", getLanText("SnatchInfoCellNodeTip1", good.cycle) + good.name);
    ui.text("prizeLabel", getLanText("SnatchInfoCellNodeTip2"));
    ui.text("prize", award.name_ + " x " + std::to_string(good.award_value), StageColor[award.quality_]);
    ui.text("desc", good.desc);
    // The bar runs on shares: 30 taken of a goal of 120 fill a quarter.
    ui.bar("bar", good.now_pledged, good.pledge_goal);
}

// Only the first prize of the award is named. With none, the line stays as it was.
void SnatchParts::addPrize(ColorLabel& line, const Json& award) {
    const std::vector<StuffInfo> prizes = ComFunc::NotCloneTidyAwardData(award);
    if (prizes.empty()) return;
    line.addString(prizes.front().name_ + " x " + std::to_string(prizes.front().num_), Palette::bad, 22);
}
