/*
 * Lists the latest results, two coloured lines and a date to each row. updateUI takes the results
 * from SnatchData into the vector that the grid was given, then scrolls to the end.
 */
#include "app/scenes/UI/MainCity/Snatch/SnatchRecord.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Events/SnatchData.h"
#include "app/Data/Rules/GameTime.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchParts.h"

void SnatchRecord::initUI() {
    const Size view = ui_.get("list").size;
    list_ = &ui_.grid("list", {view.width, 80}, "CSB/MainCity/Snatch/SnatchRecordRow.csb", results_,
                      [](const Ui& row, const Json& result) {
                          constexpr float fontSize = 22;
                          auto& first = row.keep<ColorLabel>("first");
                          // The row keeps its labels when it is filled again, so old text must go
                          // before new text is added.
                          first.cleanUp();
                          first.addString(getLanText("SnatchInfoCellNodeTip1", result["cycle"].toInt()), StageColor[2],
                                          fontSize);
                          first.addString(result["good_name"].toText(), {}, fontSize);
                          auto& second = row.keep<ColorLabel>("second");
                          second.cleanUp();
                          second.addString(result["username"].toText(), StageColor[6], fontSize);
                          second.addString(getLanText("SnatchRecordTip1"), {}, fontSize);
                          SnatchParts::addPrize(second, result["award"]);
                          // The limit is in the label's own units, before its scale: a row 606
                          // wide and a scale of 0.5 allow 1200.
                          second.fitInto((row.root().size.width - 6) / row.get("second").scaleX);
                          row.text("date", ComFunc::getDateWithZone("%Y-%m-%d %H:%M:%S", result["end_time"].toInt()));
                      });
}

void SnatchRecord::updateUI() {
    results_ = the<SnatchData>().getLotteryInfoRecord();
    list_->reload();
    // The last index is the size less one, so an empty list must not get here.
    if (!results_.empty()) list_->scrollToItem(int(results_.size()) - 1);
}
