/*
 * Draws an entry's rows as a list and chooses where it stands after each redraw. `showEntry`
 * either refreshes in place or reloads and scrolls to the row from `firstRowShown`; the grid calls
 * the subclass's `showRow` for its cells. Those can be put together from the `ClaimRows` helpers,
 * which draw the claim button, awards and progress.
 */
#include "app/Common/Hub/ClaimList.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Toolkit.h"

void ClaimListPage::initUI() {
    list_ = &ui_.grid("list", {ui_.get("list").size.width, rowHeight}, rowLayout_, entry_.myData,
                      [this](const Ui& cell, const ClaimRow& row) { showRow(cell, row); });
}

void ClaimListPage::showEntry() {
    // A row that can be claimed several times must not slip away under the player's finger, so the
    // list isn't scrolled.
    if (lastIsClaimable()) return list_->refresh();
    list_->reload();
    list_->scrollToItem(firstRowShown());
}

bool ClaimListPage::lastIsClaimable() const {
    const auto last = std::ranges::find(entry_.myData, lastClaimed_, &ClaimRow::award_id);
    // If the claimed row has gone from the entry, this is false and the list scrolls as usual.
    return last != entry_.myData.end() && last->claimable();
}

int ClaimListPage::firstRowThat(const std::function<bool(const ClaimRow&)>& test) const {
    const std::vector<ClaimRow>& rows = entry_.myData;
    auto row = std::ranges::find_if(rows, test);
    if (row == rows.end()) row = std::ranges::find_if(rows, &ClaimRow::ahead);
    // An empty list gives 0 too, so the result isn't proof that a row exists.
    return row == rows.end() ? 0 : int(row - rows.begin());
}

Node* ClaimListPage::firstClaimButton() const {
    // A claimable row without a cell is passed over, even if it comes first in the data.
    for (size_t row = 0; row < entry_.myData.size(); ++row)
        if (Node* cell = list_->cellAt(int(row)); cell && entry_.myData[row].claimable())
            return &static_cast<UiNode*>(cell)->ui().get("btnNode");
    return nullptr;
}

ButtonLook ClaimRows::claimLook(bool live) {
    return {anniu(live ? 5 : 6), getLanText("LingQue"), 30, Click::award};
}

void ClaimRows::showClaim(const Ui& cell, const ClaimRow& row, Callback<> claim) {
    cell.show("isHave", row.has_got);
    cell.show("btnNode", !row.has_got);
    const Callback<> tooEarly = [] { showToast(getLanText("elseactGet")); };
    // The button takes the press in both states; only a claimable row passes it on to `claim`.
    cell.button("btnNode", claimLook(row.can_get), row.can_get ? claim : tooEarly);
}

void ClaimRows::showAwards(const Ui& cell, const ClaimRow& row) {
    auto& strip =
        cell.keep<AwardListNode>("awards", row.awardList, AwardListNode::Params{.width = 475, .spaced = true});
    strip.upDateList(row.awardList);
}

void ClaimRows::showProgress(const Ui& cell, std::string_view before, int64_t now, int64_t need,
                             std::string_view unit) {
    auto& line = cell.keep<ColorLabel>("progress");
    // The label may still hold the text of an earlier call, and `addString` appends.
    line.cleanUp();
    line.addString(before, Palette::aside, 22);
    // With 3 of 5 the "3" is white; with 5 of 5 the first "5" turns green.
    line.addString(std::to_string(now), now >= need ? Palette::good : Color::white, 22);
    line.addString(formatText("/%d%s", need, unit), Color::white, 22);
    line.setCenter();
}
