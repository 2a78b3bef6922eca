/*
 * Shows a ranking in a dialog, filled once in initUI() from the reply held by ActivityData. The
 * rows come from "rank_info", the top prize from "top_award", and the button passes "award_info"
 * on to a layer of its own. ranking_ is kept after the drawing because showAwards() reads it again
 * on each tap.
 */
#include "app/scenes/UI/MainCity/Activity/Luck/WheelRankLayer.h"

#include "app/Common/Awards/RankAwardsLayer.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Lists/RankRow.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Rules/Awards.h"

void WheelRankLayer::initUI() {
    loadDialog("CSB/MainCity/Activity/WheelRankLayer.csb", Outside::never);
    ranking_ = the<ActivityData>().wheelRank;
    players_ = ranking_["rank_info"].items();
    ComFunc::shwNoTip(ui_.get("empty"), {}, players_.size());
    ui_.grid("viewNode", {776, 100}, "CSB/MainCity/Activity/WheelRankCellNode.csb", players_,
             [](const Ui& row, const Json& player) {
                 showRank(row, player["rank"].toInt());
                 row.keep<ComLeaderHead>("head").updateUI(PlayerHead::of(player));
                 row.made<ComLeaderHead>("head").showLevel(false);
                 row.text("name", player["name"]);
                 row.text("lv_label", getLanText("LuckLevel", player["lv"].toInt()));
                 row.text("fightPower", player["total_strength"].toInt());
                 row.text("score_label", getLanText("LuckPoints", player["point"].toInt()));
             });
    // The top award may be empty; front() is then not touched, and the icon and its label are not
    // filled in.
    if (const auto first = ComFunc::TidyAwardData(ranking_["top_award"]); !first.empty()) {
        ui_.keep<ComStuffHead>("award_node", first.front()).showNum().setNumScale(1.25f).addLongCall();
        ui_.text("award_label", first.front().fullName());
    }
    ui_.button("info", {.picture = "IMGUI/Common/helpIcon.png", .scale = 0.75f},
               [] { CommonRules::showDlg("WheelRank"); });
    ui_.button("scoreAward", {anniu(2), getLanText("PrayOrderRewards"), 28, Click::sure, 0.8f},
               [this] { showAwards(); });
}

void WheelRankLayer::showAwards() {
    RankAwardsLayer::Awards awards;
    // The order of the reply is kept, and an award that comes out empty still takes its slot.
    // Skipping it would move each later award up by one place.
    for (const Json& award : ranking_["award_info"].items()) awards.push_back(ComFunc::TidyAwardData(award));
    open<RankAwardsLayer>(*this, std::move(awards));
}
