/*
 * Lists the numbers handed to the constructor, one to a row, with a notice for when there are
 * none; it asks neither the store nor the server.
 */
#include "app/scenes/UI/MainCity/Snatch/MySnatchNumberLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Toolkit.h"

void MySnatchNumberLayer::initUI() {
    loadDialog("CSB/MainCity/Snatch/MySnatchNumberLayer.csb");
    ComFunc::shwNoTip(ui_.get("empty"), {}, numbers_.size());
    ui_.grid("list", {ui_.get("list").size.width, 60}, "CSB/MainCity/Snatch/NumberRow.csb", numbers_,
             [](const Ui& row, int64_t number) { row.text("number", number); });
}
