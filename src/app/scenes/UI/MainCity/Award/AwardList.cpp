/*
 * Turns the store's entries into tabs and settles which one is selected. Tabs are set before the
 * selection, which is checked against the new rows.
 */
#include "app/scenes/UI/MainCity/Award/AwardList.h"

#include "app/Data/Activities/ActivityAwardData.h"
#include "app/Session.h"
#include "app/scenes/UI/MainCity/Award/AwardKinds.h"

void AwardList::updateUI(std::optional<int> select) {
    const ActivityAwardData& store = the<ActivityAwardData>();
    std::vector<Tab> tabs;
    for (const ActivityEntry& entry : store.getAllActivityInfo()) {
        const bool chestWaits = entry.myId == "month_award" && store.getRedTip("full_sign_award");
        tabs.push_back({.text = entry.myName,
                        .icon = std::string(AwardKind::of(entry.myId).icon),
                        .tag = store.getAllActivityStateByTag(entry.myId),
                        .red = store.isRed(entry.myId) || chestWaits,
                        .name = entry.myId});
    }
    setTabs(std::move(tabs));
    // With 3 selected, updateUI(1) moves to 1 and updateUI() reports 3 again. With nothing
    // selected yet, the first entry is taken.
    if (select || selected() < 0) return TabList::select(select.value_or(0));
    // If the list has shrunk to 3 rows, an old selection of 3 is out of range and is not reported.
    if (selected() < rows()) onSelect(selected());
}
