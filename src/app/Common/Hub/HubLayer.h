#pragma once

#include "app/Common/Hub/ActivityPage.h"
#include "app/Common/Lists/TabList.h"
#include "app/Common/Screens/CLayerBase.h"

// How a hub shows the entries of one id: a row of its table.
struct HubBody {
    enum class Title { entry, groundOnly, none };

    std::string_view id;
    std::string_view icon{};
    Title title = Title::entry;
    Owned<ActivityPage> (*makePage)(ActivityHost&) = nullptr;

    template <class Page>
    static Owned<ActivityPage> page(ActivityHost& host) {
        return make<Page>(host);
    }
};

// A hub: the entries of a store on the left, and the page of the selected one. The selection follows the place, not the
// id. It shows nothing before the first `updateActivity`, perhaps with the entry `select`; its opener doesn't hear when
// a page sends the player elsewhere.
class HubLayer : public CLayerBase, public ActivityHost {
public:
    void updateActivity() override;

protected:
    HubLayer(const EntryStore& store, std::string_view layout, std::string select)
        : CLayerBase{{.bDark = true}}, store_(store), layout_(layout), select_(std::move(select)) {}

    void initUI() override;
    void refreshTabs();  // of the store's entries; no page is touched
    void showActivity(const std::string& id) override;
    void enableTableView(bool) override;
    void closeHub() override { deleteMe(); }
    void leave() override;

    virtual const HubBody& bodyOf(std::string_view id) const = 0;  // an unknown id has one without a page
    virtual TabList::Tab tabOf(const ActivityEntry&) const;
    virtual void pageLeaves() {}  // another takes its place

    const EntryStore& store_;
    TabList* list_ = nullptr;
    Weak<ActivityPage> page_;

private:
    void showEntry(const ActivityEntry&);

    std::string layout_;
    std::string select_;  // until the next refresh
    std::string keyid_;   // of the page that shows
    Lock::Token listRests_;
};
