/*
 * Shows the day's tasks below the points bar and its chests. Points come from the user's data,
 * chests from the activity store and tasks from the entry, and showEntry draws them again at each
 * refresh. A task's button claims, shares, jumps to another screen or only explains, depending on
 * the row's state and its "ui" text. Claims and finished shares go through the host.
 */
#include "app/scenes/UI/MainCity/Award/Pages/DailyTaskLayer.h"

#include "app/Common/Prompts/JumpFunction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityAwardData.h"
#include "app/Data/Player/UserData.h"
#include "app/Host/Host.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/Award/Pages/DailyTaskBox.h"
#include "app/scenes/UI/MainCity/Award/Pages/ShareButton.h"

namespace {

constexpr int64_t pointsOfAFullBar = 150;
// One look for each chest, in order of position; the length of this array also sets how many
// chests are shown.
constexpr int chestLooks[]{3, 3, 2, 1};

// Positions count from 1. Where the store has fewer chests, a default row stands in, so the button
// can still be drawn. The row is a copy and outlives a change of the store.
ClaimRow chestAt(int position) {
    const std::vector<ClaimRow>& chests = the<ActivityAwardData>().getDailyTaskBox();
    return position <= std::ssize(chests) ? chests[position - 1] : ClaimRow();
}

}  // namespace

void DailyTaskLayer::showEntry() {
    const int64_t points = the<UserData>().getUserInfo().taskToken_;
    ui_.show("header");
    ui_.text("points", points);
    // The bar is full at 150 points, so 75 fill half of it.
    ui_.bar("pointsBar", points, pointsOfAFullBar);
    for (int position = 1; position <= std::ssize(chestLooks); ++position) showChest(position);
    ClaimListPage::showEntry();

    // This runs after the rows are shown, since the guide needs a claim button to point at.
    if (NewbieDialog::getOpenStep() != "2_6" || NewbieDialog::getMyOpenStep() != 2) return;
    if (!firstClaimButton()) return NewbieDialog::forceRemoveOpen();  // on a new day no task may be done yet
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{{.serverStep = "2_6",
                           .myStep = 3,
                           .touchNode = firstClaimButton(),
                           .text = getLanText("AwardTip4"),
                           .tableView = list_,
                           .myEnd = true}};
    });
}

void DailyTaskLayer::showChest(int position) {
    // The button must be the same one at each refresh: its remembered lid decides whether a claim
    // plays the burst.
    auto& chest = ui_.keep<DailyTaskBoxBtn>(formatText("chest%d", position), chestLooks[position - 1]);
    chest.updateUI(chestAt(position));
    chest.onClick = [this, position] {
        MusicDirector::playUISure();
        // The chest is read anew at the tap, so the dialog shows its present state and not that of
        // the last refresh.
        const ClaimRow row = chestAt(position);
        open<DailyTaskBoxInfo>(*this, row).onClose = [this, row](Changed claimed) {
            // Chests are claimed under an award type of their own, not under the id of this entry.
            if (claimed == Changed::yes) host_.requestToGetAward({"taskToken_award", row.award_id});
        };
    };
}

void DailyTaskLayer::showRow(const Ui& cell, const ClaimRow& row) {
    cell.text("desc", row["desc"]);
    ClaimRows::showProgress(cell, getLanText("AwardProgress"), row["now_cnt"].toInt(), row["need_cnt"].toInt());
    ClaimRows::showAwards(cell, row);
    // This sets up the button for a claim, and the code below replaces it for rows that are still
    // ahead. The order matters, as the later setting must win.
    ClaimRows::showClaim(cell, row, [this, row] { claim(row); });

    const std::string ui = row["ui"].toText("null");
    if (!row.ahead()) return;
    // A missing "ui" also reads as "null": such a task has no screen to go to, and its button only
    // shows a toast.
    if (ui == "null") {
        cell.button("btnNode", {anniu(6), getLanText("LingQue"), 30}, [] { showToast(getLanText("elseactGet")); });
        return;
    }
    if (ui == "share" || ui == "url_share") return showShareButton(cell, [this, row] { share(row); });
    cell.button("btnNode", {anniu(2), getLanText("GogoTo")}, [this, ui] { jump(ui); });
}

void DailyTaskLayer::jump(const std::string& ui) {
    // "guild_monster" is reached through the guild: the jump goes to "guild" and passes
    // "guild_monster" on as the last argument. Other names are the target themselves, with that
    // argument empty.
    const bool toTower = ui == "guild_monster";
    // Holds the hub and not this page, so the callback does not need the page to be there still.
    const Callback<> leave = [&hub = host_] { hub.leave(); };
    ComFunc::jumpFunction(toTower ? "guild" : ui, leave, toTower ? ui : "");
}

void DailyTaskLayer::share(const ClaimRow& row) {
    const Host::SharedLink link{row["url"].toText(), row["iconUrl"].toText(), row["title"].toText(),
                                row["shareContentDesc"].toText()};
    // Only the host's callback sends the request, so a tap alone does not count as a share.
    Host::shareFacebook(link, *this, [this, id = row.award_id] { host_.requestToSendShareDaily(id); });
}
