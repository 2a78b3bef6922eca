/*
 * Keeps the list of private chat partners and which of them is selected. The server's answer fills
 * friends_, the panel hands in strangers_, and redraw() merges both into rows_, from which the
 * grid's callbacks draw. Each redraw ends with onSelect, so the panel follows the selection. While
 * the list is closed, rows_ isn't rebuilt, but a selection is still taken and reported.
 */
#include "app/scenes/UI/MainCity/Chat/ChatFriendBtnList.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Data/Player/User.h"
#include "app/Data/Social/FriendData.h"
#include "engine/widgets/GridView.h"

namespace {

constexpr float rowHeight = 90;

// Talks are marked under two joined uids, and either may stand first, so both orders are asked.
bool isUnread(const std::string& partner) {
    const WebSocketProxy& chat = the<WebSocketProxy>();
    return chat.getRedTip(partner + user().uid_) || chat.getRedTip(user().uid_ + partner);
}

}  // namespace

void ChatFriendBtnList::init() {
    list_ = &add<GridView>(view_, GridShape{view_.width, rowHeight});
    list_->itemCount = [this] { return rows_.size(); };
    list_->makeCell = [] { return make<UiNode>("CSB/MainCity/Chat/PartnerCell.csb"); };
    list_->onFillCell = [this](Node& cell, int row) { fill(static_cast<UiNode&>(cell).ui(), rows_[size_t(row)]); };
    list_->onRowTapped = [this](int row) {
        MusicDirector::playUISure();
        // A tap redraws without scrolling, so the list stays where the finger is.
        selectUid_ = rows_[size_t(row)].uid;
        redraw();
    };
    the<WebSocketProxy>().addListene(*this, WebSocketProxy::wbFirendListPort);
}

void ChatFriendBtnList::doRequire() {
    WebSocketProxy::getInstance().sendRequest({.reqType = WebSocketProxy::wbFirendListPort});
}

void ChatFriendBtnList::cbWebRequest(std::string_view, const Json& list) {
    // An answer that is no array counts as an empty list.
    friends_ = list.isArray() ? list.items() : std::vector<Json>();
    // Not before: the player may have turned to a friend whom the last list didn't have.
    if (friends_.empty() && strangers_.empty()) selectUid_.clear();
    updateUI();
}

ChatFriendBtnList::Partner ChatFriendBtnList::partnerOf(const Json& record) {
    const std::string uid = record["uid"].toText();
    // The level stays Json so that fill() can tell a missing one, shown as nothing, from a number.
    return {.uid = uid,
            .name = record["name"].toText("???"),
            .lv = record["lv"],
            .head = record,
            .online = record["online"].toBool(),
            .myfrend = the<FriendData>().getIsMyFriend(uid)};
}

void ChatFriendBtnList::collectRows() {
    rows_.clear();
    for (const Json& record : friends_) rows_.push_back(partnerOf(record));
    std::ranges::sort(rows_, [](const Partner& a, const Partner& b) {
        // A friend online scores 150, a friend offline 100, and a record that is no friend by now
        // 50 or 0. Equal scores go by uid, so the order is the same at every redraw.
        return a.order() != b.order() ? a.order() > b.order() : a.uid > b.uid;
    });
    // Added after the sort, so strangers stand last, by uid. Whoever is a friend or already has a
    // row is left out, which avoids a double.
    for (const auto& [uid, record] : strangers_)
        if (!the<FriendData>().getIsMyFriend(uid) && std::ranges::count(rows_, uid, &Partner::uid) == 0)
            rows_.push_back(partnerOf(record));
}

void ChatFriendBtnList::updateUI(std::string_view uid) {
    if (!uid.empty()) selectUid_ = uid;
    redraw();
    // A selected uid without a row is kept, and the list goes to its top.
    const auto selected = std::ranges::find(rows_, selectUid_, &Partner::uid);
    list_->scrollToItem(selected == rows_.end() ? 0 : int(selected - rows_.begin()));
}

std::string ChatFriendBtnList::onlyPartner() const {
    // strangers_ holds whoever has written, so a single writer wins even over several friends in
    // the rows.
    if (strangers_.size() == 1) return strangers_.begin()->first;
    return rows_.size() == 1 ? rows_.front().uid : std::string();
}

void ChatFriendBtnList::redraw() {
    if (open_) {
        collectRows();
        // Chosen only while the list can be seen; otherwise a talk nobody looked at would become
        // the selected one.
        if (selectUid_.empty() && shown()) selectUid_ = onlyPartner();
        list_->refresh();
    }
    onSelect();
}

void ChatFriendBtnList::clear() {
    rows_.clear();
    list_->reload();
}

void ChatFriendBtnList::fill(const Ui& cell, const Partner& partner) {
    constexpr Color online{255, 255, 1}, offline{255, 1, 1};
    const bool selected = partner.uid == selectUid_;
    cell.root().setScale(0.9f);
    cell.picture("plate",
                 selected ? "IMGUI/MainCityRes/ActivityRes/avBtnOn.png" : "IMGUI/MainCityRes/ActivityRes/avBtnOff.png");
    auto& head = cell.keep<ComLeaderHead>("head");
    // The head takes no touches of its own, so the tap is left for the row.
    head.touch = TouchMode::off;
    head.updateUI(PlayerHead{PlayerHead::of(partner.head).avatar_info});
    head.setScale(selected ? 0.6f : 0.5f);
    cell.get("words").setScale(selected ? 1 : 0.85f);
    cell.text("name", partner.name);
    cell.text("lv", partner.lv.exists() ? "Lv." + partner.lv.toText() : "");
    cell.text("state",
              getLanText(!partner.myfrend ? "ChatTip3"
                         : partner.online ? "ChatTip1"
                                          : "ChatTip2"),
              !partner.myfrend ? Color::white
              : partner.online ? online
                               : offline);
    // The selected talk is on view, so it gets no badge.
    UIRedTipEx::extend(cell.root(), {196, 74}, !selected && isUnread(partner.uid));
}
