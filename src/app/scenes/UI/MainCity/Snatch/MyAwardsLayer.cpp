/*
 * Lists the player's lottery wins, read once from the store when the dialog opens. Each row is a
 * single label put together from coloured pieces: the cycle, the good's name, the prize and the
 * time.
 */
#include "app/scenes/UI/MainCity/Snatch/MyAwardsLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Events/SnatchData.h"
#include "app/Data/Rules/GameTime.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchParts.h"

void MyAwardsLayer::initUI() {
    loadDialog("CSB/MainCity/Snatch/MyAwardsLayer.csb");
    wins_ = the<SnatchData>().getMyHitLog();
    ComFunc::shwNoTip(ui_.get("empty"), {}, wins_.size());
    ui_.grid("list", {ui_.get("list").size.width, 40}, "CSB/MainCity/Snatch/WinRow.csb", wins_,
             [](const Ui& row, const Json& win) {
                 constexpr float fontSize = 22;
                 auto& line = row.keep<ColorLabel>("line");
                 // The label stays with its row, so a refilled row must be emptied first or the
                 // new text would follow the old.
                 line.cleanUp();
                 line.addString(getLanText("MyAwardsLayerTip4"), {}, fontSize);
                 line.addString(getLanText("SnatchAwardInfoLayerTip6", win["cycle"].toInt()), StageColor[2], fontSize);
                 line.addString(getLanText("MyAwardsLayerTip2", win["name"].toText()), {}, fontSize);
                 line.addString(getLanText("MyAwardsLayerTip3"), {}, fontSize);
                 // The order of these calls is the order of the sentence; the prize comes after
                 // its lead-in and before the date, whose format starts with two spaces to set it
                 // apart.
                 SnatchParts::addPrize(line, win["award"]);
                 line.addString(ComFunc::getDateWithZone("  %Y-%m-%d %H:%M:%S", win["end_time"].toInt()),
                                Palette::aside, fontSize);
             });
}
