/*
 * Fills one grid with the entries of the chosen tab and opens a detail dialog for a tapped icon. A
 * tab press goes through updateUI, which rebuilds entries_, redraws the grid, clears the tab's red
 * mark and then paints the marks of the tab buttons. A detail that closes as changed runs the same
 * path again on the current tab. The composition tab has no entries and puts a composer in place
 * of the grid's content.
 */
#include "app/scenes/UI/MainCity/Pack/PackLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Pack/MessageCompositionNode.h"
#include "app/scenes/UI/MainCity/Pack/PackContentNode.h"
#include "app/scenes/UI/MainCity/Pack/PackPatchNode.h"

namespace {

constexpr int shardLesson = 9;

}  // namespace

CLayerBase* FromCity::bag(Node& city) {
    return &open<PackLayer>(city);
}

void PackLayer::initUI() {
    ui_ = Ui::load(*conetenttNode, "CSB/MainCity/Pack/PackLayer.csb");
    grid_ = &ui_.grid("list", {144, 150}, "CSB/MainCity/Pack/PackCellNode.csb", entries_,
                      [this](const Ui& cell, const Entry& entry) { fill(cell, entry); });
    // Set before the first update, so the lesson opens straight on the shards without passing the
    // unlock check of a tab press.
    if (NewbieDialog::getServerStep() == shardLesson) tab_ = shards;
    addTabs();
}

void PackLayer::addTabs() {
    const auto choose = [this](int tab) {
        if (tab == shards && !ComFunc::checkOpen(Feature::heroCompound)) return;
        updateUI(Tab(tab));
    };
    BtnListNode::Items tabs;
    // Tabs count from 1 but places and labels from 0: the shards, tab 3, sit at x 360 and take the
    // third label.
    for (int tab = items; tab <= (BUYSERVER ? composition : shards); ++tab)
        tabs.push_back({.itag = tab,
                        .pt = {180.f * float(tab - 1), 0},
                        .text = Language::getLanTable("PackTabs")[size_t(tab - 1)].toText(),
                        .fontsiz = 26,
                        .autoSelect = false,
                        .fucb = choose});
    tabs_ = &ui_.get("tabs").add<BtnListNode>(tabs);
}

std::vector<PackLayer::Entry> PackLayer::entriesOfTab() const {
    const ItemData& store = the<ItemData>();
    std::vector<Entry> entries;
    if (tab_ == items) {
        entries.reserve(store.getBoxItem().size());
        // An item with openTip_ gets the red mark instead of the new mark, never both.
        for (const ItemModule* item : store.getBoxItem())
            entries.push_back({*item, item->isNew_ && !item->openTip_, item->openTip_ || item->item_id_ == "96_item"});
    } else if (tab_ == tokens) {
        for (const HeroTokens* held : store.getMessageItem()) entries.push_back({*held, held->isNew_});
        // Descending by star, then by id, so equal stars still have a fixed order.
        std::ranges::sort(entries, std::greater{},
                          [](const Entry& entry) { return std::tie(entry.stuff.init_star_, entry.stuff.id_); });
    } else if (tab_ == shards) {
        for (const Shards& held : store.getAllPatch()) entries.push_back({held, false, held.isRed_});
    }
    return entries;
}

void PackLayer::updateUI(Tab tab) {
    // The old tab is swapped out first because entriesOfTab reads tab_. A repeat of the same tab
    // refreshes the grid; a change of tab reloads it.
    const bool sameTab = std::exchange(tab_, tab) == tab;
    tabs_->setState(tab);
    entries_ = entriesOfTab();
    sameTab ? grid_->refresh() : grid_->reload();
    // Composition counts as 1 because its list is empty by design and must not bring up the empty
    // notice.
    ComFunc::shwNoTip(ui_.get("empty"), {}, tab == composition ? 1 : entries_.size());
    ui_.get("composition").removeChildren();
    if (tab == composition) ui_.put<TokenComposer>("composition", TokenEvent::normal);

    // Cleared before showRedTips reads the store, so the mark of the tab being looked at goes out
    // in this same update.
    if (tab == items) sawItems_ = true, the<ItemData>().setBoxItemRedTip(false);
    if (tab == tokens) sawTokens_ = true, the<ItemData>().setMessageItemRedTip(false);
    showRedTips();
    if (tab == shards) myNewBie();
}

void PackLayer::showRedTips() {
    ItemData& store = the<ItemData>();
    // In tab order from items on; composition has no mark, and shards join those of heroes and
    // weapons.
    const bool red[] = {store.getBoxItemRedTip(), store.getMessageItemRedTip(),
                        store.getCardPatchItemRedTip() || store.getWeaponPatchItemRedTip()};
    for (size_t i = 0; i < std::size(red); ++i) UIRedTipEx::extend(*tabs_->myBtnList()[i], {74, 24}, red[i], 0.8f);
}

void PackLayer::fill(const Ui& cell, const Entry& entry) {
    auto& icon = cell.keep<ComStuffHead>("icon").updateUI(entry.stuff).showNum().setNumScale(1.25f);
    icon.setNewTip(entry.isNew);
    // The handler keeps its own copy, since entries_ is replaced on each update while the detail
    // may still need the data.
    icon.onClick = [this, stuff = entry.stuff] { openDetail(stuff); };
    UIRedTipEx::extend(cell.get("marks"), {}, entry.isRed);
}

void PackLayer::openDetail(const StuffInfo& stuff) {
    MusicDirector::playUISure();
    CLayerBase* detail = nullptr;
    if (tab_ == shards)
        detail = &open<PackPatchNode>(*this, stuff, WeakCallback<>{*this, [this] { deleteMe(); }});
    else
        detail = &open<PackContentNode>(*this, stuff);
    // A detail closed without a change leaves the grid as it is.
    detail->onClose = [this](Changed changed) {
        if (changed == Changed::yes) updateUI();
    };
}

void PackLayer::myNewBie() {
    NewbieDialog::offer(*this, [this] {
        // The guide points at a grid cell, so the entries and the grid must be filled first.
        // Without a "20_card" entry the cell is null.
        const auto taught = std::ranges::find(entries_, "20_card", [](const Entry& entry) { return entry.stuff.id_; });
        Node* cell = taught == entries_.end() ? nullptr : grid_->cellAt(int(taught - entries_.begin()));
        return GuideSteps{{.serverStep = shardLesson,
                           .myStep = 4,
                           .touchNode = cell,
                           .text = getLanText("PackTip5"),
                           .tableView = grid_}};
    });
}

// The new marks go out for the tabs that were shown in this visit; a bag opened and left on the
// shards clears neither.
void PackLayer::tellOpener() {
    if (sawTokens_) the<ItemData>().setMessageNewTip(false);
    if (sawItems_) the<ItemData>().setBoxItemNewTip(false);
    BaseDlg1::tellOpener();
}
