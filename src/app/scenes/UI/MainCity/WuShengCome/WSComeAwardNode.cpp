/*
 * Fills one page of the ranking with a list, either the awards by rank or the lords in their
 * order. `initUI` ties the grid to `awards_` or `lords_` according to the tab, and `updateUI`
 * fills both again from the configuration and the leaderboard before it refreshes the grid. The
 * two vectors therefore have to stay members, and a new page shows its rows only after `updateUI`.
 */
#include "app/scenes/UI/MainCity/WuShengCome/WSComeAwardNode.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Lists/RankRow.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Openers/Players.h"

namespace {

constexpr size_t iconsOfRow = 4;

// The heroes first, with their stars; the rest with its counts.
void fillAwards(const Ui& row, const Json& awards) {
    std::vector<StuffInfo> things = ComFunc::TidyAwardData(awards["award_card"], AwardOrder::bestFirst);
    // Everything before this index is a hero. With one hero and two other things, award1 gets
    // stars, award2 and award3 get counts, and award4 is hidden. What goes beyond the four places
    // isn't shown.
    const size_t heroes = things.size();
    for (const StuffInfo& thing : ComFunc::TidyAwardData(awards["other_award"], AwardOrder::bestFirst))
        things.push_back(thing);
    for (size_t i = 0; i < iconsOfRow; ++i) {
        const std::string name = "award" + std::to_string(i + 1);
        row.show(name, i < things.size());
        if (i >= things.size()) continue;
        const Ui place = row.part(name);
        // A row can be filled again for another rank. With the place emptied, `keep` has to build
        // the icon from this thing instead of handing back the former one.
        place.get("icon").removeChildren();
        auto& icon = place.keep<ComStuffHead>("icon", things[i]);
        icon.addLongCall();
        place.show("stars", i < heroes);
        if (i >= heroes) {
            icon.showNum().setNumScale(1.2f);
            continue;
        }
        icon.noShowCardStar();
        // All heroes of a rank share the one `award_star`, which counts as 1 when it is absent.
        ComFunc::showUpStar(place.family<Sprite>("star", 5), int(awards["award_star"].toInt(1)));
    }
}

}  // namespace

void WSComeAwardNode::initUI() {
    const bool ofLords = tab_ == Tab::ranking;
    ui_.show("standing", ofLords);
    const std::string place = ofLords ? "list" : "listTall";
    const GridShape shape{ui_.get(place).size.width, 102};
    list_ = ofLords ? &ui_.grid(place, shape, "CSB/MainCity/WuShengCome/WSComeRankCell.csb", lords_,
                                [this](const Ui& row, const Leaderboard::Row& lord, int index) {
                                    // The rows are in the order of rank and the index counts from
                                    // 0, so index 0 is rank 1. The other list does the same.
                                    showRank(row, index + 1);
                                    fillRank(row, lord);
                                })
                    : &ui_.grid(place, shape, "CSB/MainCity/WuShengCome/WSComeAwardCell.csb", awards_,
                                [](const Ui& row, const Json& awards, int index) {
                                    showRank(row, index + 1);
                                    fillAwards(row, awards);
                                });
}

void WSComeAwardNode::updateUI() {
    const Leaderboard& board = the<OrderData>().getSingleInfo();
    const Json& awards = the<DICT>().serverCardGodAwardCfg;
    lords_ = board.top50;
    awards_.clear();
    // The ranks are keys "1", "2" and so on, and the first one that is absent ends the list. A gap
    // in the configuration would hide all ranks after it.
    for (size_t rank = 1; awards[std::to_string(rank)].exists(); ++rank)
        awards_.push_back(awards[std::to_string(rank)]);
    // A rank of 0 or less means that the player has no place, and a text stands in for the number.
    ui_.text("mine", getLanText("WSComeTip1", board.me["total_strength"].toInt(),
                                board.me_rank > 0 ? std::to_string(board.me_rank) : getLanText("Nothing")));
    ui_.text("least", getLanText("WSComeTip2", the<DICT>().serverCardGodCfg["min_total_strength"].toInt()));
    list_->refresh();
}

void WSComeAwardNode::fillRank(const Ui& row, const Leaderboard::Row& lord) {
    auto& head = row.keep<ComLeaderHead>("head");
    head.updateUI(PlayerHead::of(lord.record));
    // The handler keeps its own copy of the record, since `lords_` is replaced with each
    // `updateUI`. A touch on the player's own head does nothing.
    head.onClick = [this, player = lord.record] {
        if (player["uid"].toText() != user().uid_) openPlayerMenu(*this, player);
    };
    row.text("name", lord.record["name"]);
    row.text("power", lord.record["value"]);
}
