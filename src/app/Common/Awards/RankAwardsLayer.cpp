/*
 * Draws a ranking's prizes as a list in which the position of an entry is its place: index 0 is
 * shown as rank 1.
 */
#include "app/Common/Awards/RankAwardsLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Lists/RankRow.h"
#include "app/Common/Toolkit.h"

void RankAwardsLayer::initUI() {
    loadDialog("CSB/Common/RankAwardsLayer.csb", Outside::never);
    ui_.grid("list", {776, 100}, "CSB/Common/RankAwardsRow.csb", awards_,
             [](const Ui& row, const std::vector<StuffInfo>& awards, int index) {
                 showRank(row, index + 1);
                 // A row may have shown another place before, so its old icons go first.
                 row.get("awards").removeChildren();
                 for (ComStuffHead* icon : ComFunc::showItem(row.get("awards"), awards, 46))
                     icon->showNum().setNumScale(1.3f);
             });
}
