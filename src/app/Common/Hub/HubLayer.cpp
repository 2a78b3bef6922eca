/*
 * Keeps a hub's tabs and its one open page in step with the entry store. `updateActivity` rebuilds
 * the tabs and then selects one or redraws the selected entry; a selection comes back through
 * `onSelect` to `showEntry`. That updates the page if the id is unchanged, and otherwise replaces
 * it. `keyid_` holds the id of the entry on show, even if it has no page.
 */
#include "app/Common/Hub/HubLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Screens/AfterMerge.h"

void HubLayer::initUI() {
    loadCsbFile(layout_);
    ComFunc::shrinkInFlatWindow(ui_.root());
    addCloseButton(ui_.get("closeNode"));
    list_ = &ui_.get("entries").add<TabList>();
    // The tabs may be older than the store, which any reply may have shortened.
    list_->onSelect = [this](int index) {
        if (const ActivityEntry* entry = store_.getAllActivityInfoById(list_->nameOf(index))) showEntry(*entry);
    };
    // A new day changes the lists behind the hub's back.
    afterMerge(*this, {Req::NewDayInfo}, [this] {
        // An empty id means that no entry has been shown yet, so there is nothing to redraw.
        if (!keyid_.empty()) updateActivity();
    });
}

TabList::Tab HubLayer::tabOf(const ActivityEntry& entry) const {
    return {.text = entry.myName,
            .icon = std::string(bodyOf(entry.myId).icon),
            .tag = store_.getAllActivityStateByTag(entry.myId),
            .red = store_.getRedTip(entry.myId),
            .name = entry.myId};
}

void HubLayer::refreshTabs() {
    std::vector<TabList::Tab> tabs;
    for (const ActivityEntry& entry : store_.getAllActivityInfo()) tabs.push_back(tabOf(entry));
    list_->setTabs(std::move(tabs));
}

void HubLayer::updateActivity() {
    refreshTabs();
    const std::vector<ActivityEntry>& entries = store_.getAllActivityInfo();
    // The wish is emptied as it is used, so later refreshes keep the player's own selection.
    if (!select_.empty()) return list_->select(store_.getActivityIndex(std::exchange(select_, {})));
    if (list_->selected() < 0) return list_->select(0);
    // After the store has changed, the same place may hold another entry; `showEntry` sees that by
    // the id and swaps the page.
    if (list_->selected() < std::ssize(entries)) showEntry(entries[size_t(list_->selected())]);
}

void HubLayer::showActivity(const std::string& id) {
    select_ = id;
    updateActivity();
}

void HubLayer::showEntry(const ActivityEntry& entry) {
    // Stores the new id and compares the old one in a single step.
    if (std::exchange(keyid_, entry.myId) == entry.myId) {
        if (page_) page_->updateUI(entry);
        return;
    }
    const HubBody& body = bodyOf(entry.myId);
    const std::string title = body.title == HubBody::Title::entry ? entry.myNameNew : "";
    ui_.text("activityName", title);
    ui_.show("avOneTitleBg", !title.empty() || body.title == HubBody::Title::groundOnly);

    // `pageLeaves` has to run before the holder is emptied, while `page_` still points to the old
    // page.
    if (page_) pageLeaves();
    Node& holder = ui_.get("page");
    holder.removeChildren();
    if (!body.makePage) return;
    page_ = holder.add(body.makePage(*this));
    page_->after(0.1, [this] {
        // The entry is looked up again by id, because the store may have changed during the delay
        // and the reference from this call may no longer hold.
        if (const ActivityEntry* fresh = store_.getAllActivityInfoById(keyid_)) page_->updateUI(*fresh);
    });
}

void HubLayer::enableTableView(bool on) {
    // The tabs stay locked as long as the token is kept; replacing it with null lets go.
    listRests_ = on ? nullptr : list_->touchLock.hold();
}

void HubLayer::leave() {
    // Emptied before the deletion, so that the opener isn't told.
    onClose = {};
    deleteMe();
}
