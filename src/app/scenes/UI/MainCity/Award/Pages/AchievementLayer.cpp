/*
 * Draws the achievement rows and offers the newbie guide a claim button to point at. Each row
 * shows its awards and either a mark or a button, and the button claims or shares. Both ways end
 * at the host, which sends the request.
 */
#include "app/scenes/UI/MainCity/Award/Pages/AchievementLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Host/Host.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/Award/Pages/ShareButton.h"
#include "engine/base/Files.h"

namespace {

// The task type becomes part of a path, so it must be a plain name before the file is looked up. A
// type without a picture of its own gets the dungeon icon.
std::string iconOf(const std::string& taskType) {
    const std::string own = "IMGUI/MainCityRes/Award/" + taskType + ".png";
    return isPlainName(taskType) && the<Files>().exists(own) ? own : "IMGUI/MainCityRes/Award/dungeon.png";
}

}  // namespace

void AchievementLayer::showEntry() {
    ClaimListPage::showEntry();
    // The guide goes on only from this exact pair of steps, and only if a row can be claimed. The
    // rows are shown first because the button is sought among them.
    if (NewbieDialog::getServerStep() != 13 || NewbieDialog::getMyStep() != 3 || !firstClaimButton()) return;
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{{.serverStep = 13,
                           .myStep = 4,
                           .touchNode = firstClaimButton(),
                           .callback = NewbieDialog::hideNewbieTouch,
                           .tableView = list_}};
    });
}

void AchievementLayer::showRow(const Ui& cell, const ClaimRow& row) {
    const std::string type = row["task_type"].toText();
    cell.text("nameLabel", row["name"]);
    cell.text("descLabel", row["desc"]);
    cell.picture("iconNode", iconOf(type));
    std::string awards;
    for (const StuffInfo& award : row.awardList)
        awards += formatText(awards.empty() ? "%s+%d" : ",%s+%d", award.fullName(), award.num_);
    cell.text("awardNum", awards);

    const bool toShare = row.ahead() && type == "share";
    // A claimed row is marked as such whatever its other flags say. A row with a button gets an
    // empty picture, which leaves the mark to the rows that are still out of reach.
    cell.picture("mark", row.has_got              ? "IMGUI/MainCityRes/Award/isHave.png"
                         : row.can_get || toShare ? ""
                                                  : "IMGUI/MainCityRes/Award/NoAchievement.png");
    cell.show("btnNode", row.can_get || toShare);
    if (toShare) return showShareButton(cell, [this, row] { share(row); });
    cell.button("btnNode", ClaimRows::claimLook(true), [this, row] { claim(row); });
}

void AchievementLayer::share(const ClaimRow& row) {
    if (Host::ClientHelp() < "a1.500") return showToast(getLanText("AwardShareTooOld"));
    // The hub is told from the host's callback, not at the tap. The id is copied because the row
    // may be gone by then.
    Host::shareWX(row["url"].toText(), *this, [this, id = row.award_id] { host_.requestToSendShare(id); });
}
