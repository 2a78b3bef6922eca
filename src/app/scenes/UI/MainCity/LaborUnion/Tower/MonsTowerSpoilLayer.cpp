/*
 * Lists the guild's spoils, lets a member queue for one, and lets the master accept or reject
 * whoever stands first in a queue. The three layers read the same spoil data in MonsTowerData. The
 * list sends its requests through ask(), and a reply rebuilds the rows through updateUI. The
 * confirm dialog merely calls back, so its request goes through ask() too. The queue window shows
 * one item's applicants as they stood when it opened.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerSpoilLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Lists/RankRow.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Guild/MonsTowerData.h"
#include "app/Data/Rules/Awards.h"
#include "engine/scene/Input.h"

namespace {

const Json& spoilData() {
    return the<MonsTowerData>().getSpoilData();
}

// Falls back to a default StuffInfo if TidyAwardData yields nothing for the id, so callers get a
// value either way.
StuffInfo oneOf(const std::string& itemId) {
    const std::vector<StuffInfo> found = ComFunc::TidyAwardData({{itemId, 1}});
    return found.empty() ? StuffInfo() : found.front();
}

// Both tabs yield the same kind of row, one per item. Items with an empty queue are left out of
// the requests, because uid here and the name in fill() come from entry 0 of the queue. left_cnt
// is read from mon_spoil in both cases.
std::vector<SpoilRow> rowsOf(bool requests) {
    std::vector<SpoilRow> rows;
    for (const auto& [item, value] : spoilData()[requests ? "application" : "mon_spoil"].members()) {
        if (requests && value.empty()) continue;
        rows.push_back({.item_id = item,
                        .left_cnt = spoilData()["mon_spoil"][item].toInt(),
                        .item_info = oneOf(item),
                        .uid = requests ? value[0]["uid"].toText() : ""});
    }
    // Highest quality first. Equals keep their order: qualities 3, 5, 3 become 5, 3, 3 with the
    // first 3 still ahead of the second.
    std::ranges::stable_sort(rows, std::greater{}, [](const SpoilRow& row) { return row.item_info.quality_; });
    return rows;
}

bool isMaster() {
    const GuildMember* me = the<LaborUnionData>().getMyself();
    return me && me->position == int(GuildPost::master);
}

}  // namespace

void MonsTowerSpoilLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MonsTowerSpoilLayer.csb");
    const auto choose = [this](int tab) {
        tab_ = Tab(tab);
        // The rows must match tab_ before the grid reloads, as fill() treats spoils and requests
        // differently.
        rows_ = rowsOf(tab_ == requests);
        if (list_) list_->reload();
        updateUI();
    };
    if (isMaster())
        ui_.keep<BtnListNode>(
               "tabs",
               BtnListNode::Items{
                   {.itag = spoils, .text = getLanText("MonsTowerSpoils"), .fucb = choose},
                   {.itag = requests, .pt = {190, 0}, .text = getLanText("MonsTowerRequests"), .fucb = choose}})
            .setState(spoils);
    else
        ui_.get("list").size.height += ui_.get("tabs").size.height;
    list_ = &ui_.grid("list", {570, 140}, "CSB/MainCity/LaborUnion/MonsTowerSpoilCellNode.csb", rows_,
                      [this](const Ui& cell, const SpoilRow& row) { fill(cell, row); });
}

void MonsTowerSpoilLayer::updateUI() {
    // Rebuilt first, as both the note for an empty list and the grid depend on the rows.
    rows_ = rowsOf(tab_ == requests);
    ComFunc::shwNoTip(*ui_.get("list").parent(), ui_.get("list").pos + ui_.get("list").size.center(), rows_.size());
    if (list_) list_->refresh();
}

void MonsTowerSpoilLayer::ask(Request request, const Json& data) {
    if (the<Input>().repeatsDeed()) return;  // by now another member may stand in this row
    // One request in flight blocks all four kinds, since its reply may move the queues.
    for (const Request one :
         {Req::GuildSpoilApply, Req::GuildSpoilCancel, Req::GuildSpoilAccept, Req::GuildSpoilReject})
        if (isSending(one)) return;
    send(request, data);
}

void MonsTowerSpoilLayer::fill(const Ui& cell, const SpoilRow& row) {
    // Copies the item id, because row may be gone once updateUI replaces rows_, while the tap can
    // come later.
    const auto showQueue = [this, item = row.item_id] { open<MonsTowerQueueLayer>(*this, item); };
    auto& icon = cell.keep<ComStuffHead>("itemNode").updateUI(row.item_info);
    icon.addLongCall();
    icon.onClick = showQueue;
    cell.text("itemName", row.item_info.fullName());
    cell.onTap("queue", showQueue);
    std::string line = formatText(getLanText("MonsTowerTip13"), row.left_cnt);
    // Entry 0 can be read here: rowsOf has dropped the items with an empty queue.
    if (tab_ == requests)
        line += formatText(getLanText("MonsTowerTip20"), spoilData()["application"][row.item_id][0]["name"].toText());
    else if (spoilData()["my_application"].toText() == row.item_id)
        line += formatText(getLanText("MonsTowerTip19"), spoilData()["my_application_pos"].toInt());
    cell.text("leftNum", line);
    // Visibility is set both ways, so a cell drawn for one tab doesn't keep the other's buttons.
    cell.show("btnTake", tab_ == spoils);
    cell.show("btnAccept", tab_ == requests);
    cell.show("btnReject", tab_ == requests);
    tab_ == requests ? addMastersButtons(cell, row) : addTaker(cell, row);
}

// my_application holds the member's one wish. On that item's row the button withdraws it; on
// another row it asks before the place is given up; with no wish at all it applies at once.
void MonsTowerSpoilLayer::addTaker(const Ui& cell, const SpoilRow& row) {
    const std::string wish = spoilData()["my_application"].toText();
    if (wish == row.item_id) {
        cell.button("btnTake", {anniu(3), getLanText("MonsTowerTip16")}, [this] { ask(Req::GuildSpoilCancel); });
        return;
    }
    // The row is copied, and whether to ask is settled when the cell is drawn, not at the tap.
    cell.button("btnTake", {anniu(2), getLanText("MonsTowerTip14")}, [this, row, asks = !wish.empty()] {
        const auto apply = [this](const std::string& item) { ask(Req::GuildSpoilApply, {{"item", item}}); };
        asks ? void(open<MonsTowerApplyLayer>(*this, row, Callback<std::string>(apply))) : apply(row.item_id);
    });
}

// Both requests name the member and not the item. The uid is fixed when the cell is drawn, so the
// answer concerns the one whose name the master saw. With nothing left, accepting gives a toast,
// while rejecting still goes out.
void MonsTowerSpoilLayer::addMastersButtons(const Ui& cell, const SpoilRow& row) {
    cell.button("btnReject", {anniu(3), getLanText("MonsTowerTip18")}, [this, uid = row.uid] {
        ask(Req::GuildSpoilReject, {{"target", uid}});
    });
    cell.button("btnAccept", {anniu(2), getLanText("MonsTowerTip17")}, [this, uid = row.uid, left = row.left_cnt] {
        left > 0 ? ask(Req::GuildSpoilAccept, {{"target", uid}}) : showToast(getLanText("MonsTowerTip21"));
    });
}

void MonsTowerApplyLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MonsTowerApplyLayer.csb");
    const std::string present = oneOf(spoilData()["my_application"].toText()).name_;
    // Builds a line from a text, an item's name in another colour and a closing text, then centres
    // the whole.
    const auto write = [this](std::string_view line, std::string_view before, std::string_view name,
                              const std::string& after) {
        auto& label = ui_.keep<ColorLabel>(line);
        label.addString({.text = getLanText(before), .color = StageColor[1], .size = 26});
        label.addString({.text = std::string(name), .color = StageColor[6], .size = 26});
        label.addString({.text = after, .color = StageColor[1], .size = 26});
        label.setCenter();
    };
    // present is empty if no item is found for the application; the three lines are then left
    // unwritten.
    if (!present.empty()) {
        write("line1", "MonsTowerTip22", present,
              formatText(getLanText("MonsTowerTip23"), spoilData()["my_application_pos"].toInt()));
        write("line2", "MonsTowerTip24", present, getLanText("MonsTowerTip25"));
        write("line3", "MonsTowerTip26", row_.item_info.name_, getLanText("MonsTowerTip27"));
    }
    ui_.button("btnCancle", {anniu(3), getLanText("T_cancel")}, [this] { dismiss(); });
    ui_.button("btnConfirm", {anniu(2), getLanText("T_sure")}, [this] {
        // The callback runs before deleteMe(), as both it and row_ belong to this layer.
        onConfirm_(row_.item_id);
        deleteMe();
    });
}

void MonsTowerQueueLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MonsTowerQueueLayer.csb");
    // Copied into a member, as the grid goes on using the list after initUI has returned.
    members_ = spoilData()["application"][itemId_].items();
    Node& list = ui_.get("list");
    ComFunc::shwNoTip(list, list.size.center(), members_.size());
    ui_.grid("list", {570, 140}, "CSB/MainCity/LaborUnion/MonsTowerQueueCellNode.csb", members_,
             [](const Ui& cell, const Json& member, int index) {
                 // The place in the queue is the order of the data, counted from 1.
                 showRank(cell, index + 1);
                 cell.keep<ComLeaderHead>("leaderNode").updateUI(PlayerHead::of(member));
                 cell.text("userName", member["name"]);
             });
}
