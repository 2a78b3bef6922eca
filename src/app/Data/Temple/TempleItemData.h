#pragma once

#include "app/Data/Module/Catalogue.h"
#include "app/Data/Temple/TempleModule.h"
#include "engine/base/Weak.h"

// The items that raise the temple's gods: how many the player holds, and which can be composed. The session owns it.
class TempleItemData : public virtual Mortal {
public:
    TempleItemData();

    void addTempleItemWithTab(const Json& counts);  // all that are held
    void setTempleItemIsCom();

    const Catalogue<TempleItemModule>& getAllUserTempleItems() { return items(); }
    const TempleItemModule* getAllUserTempleItemsByItemId(std::string_view id) { return findIn(items(), id); }
    int64_t returnTempleItemNumById(std::string_view id) { return countOf(getAllUserTempleItemsByItemId(id)); }

private:
    using Verdicts = std::map<const TempleItemModule*, bool>;

    Catalogue<TempleItemModule>& items();
    bool isObtainable(const StuffCount& needed, Verdicts& composable);

    Catalogue<TempleItemModule> items_;
};
