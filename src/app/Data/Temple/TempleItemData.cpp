#include "app/Data/Temple/TempleItemData.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

TempleItemData::TempleItemData() {
    the<Replies>().take(*this, Merge::gitem, [this](const Json& counts) { addTempleItemWithTab(counts); });
}

Catalogue<TempleItemModule>& TempleItemData::items() {
    return builtOnce(items_, the<DICT>().getAllBaseTempleItem());
}

void TempleItemData::addTempleItemWithTab(const Json& counts) {
    if (!counts.exists()) return;
    for (auto& [id, item] : items()) item.num_ = 0;
    updateEach(items_, counts);
    setTempleItemIsCom();
}

void TempleItemData::setTempleItemIsCom() {
    Verdicts composable;
    for (auto& [id, item] : items()) item.iscom_ = isObtainable({id, 1}, composable);
}

// One of each missing ingredient counts as enough, and stock is not shared out between ingredients.
bool TempleItemData::isObtainable(const StuffCount& needed, Verdicts& composable) {
    const TempleItemModule* item = findIn(items_, needed.id);
    if (!item) return false;
    if (item->num_ >= needed.num) return true;
    // An item counts as not composable while it is being judged, so a recipe that leads back to itself ends.
    const auto [verdict, isFirst] = composable.try_emplace(item, false);
    if (isFirst && !item->mychild_.empty())
        verdict->second =
            std::ranges::all_of(item->mychild_, [&](const StuffCount& part) { return isObtainable(part, composable); });
    return verdict->second;
}
