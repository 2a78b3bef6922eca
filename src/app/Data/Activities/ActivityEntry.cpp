/*
 * Builds hub entries from server values and keeps them with their corner tags and red flags. A
 * store fills its list through `setEntries`, which rebuilds the tags in the same pass; the flags
 * have their own life and survive a new list. Lookups walk the list by kind, so the first entry of
 * a kind wins.
 */
#include "app/Data/Activities/ActivityEntry.h"

#include "app/Data/Rules/Awards.h"
#include "app/Language/Language.h"

std::vector<ClaimRow> ClaimRow::listOf(const Json& rows) {
    std::vector<ClaimRow> list;
    if (!rows.isArray()) return list;
    for (const Json& row : rows.items())
        list.push_back({row, row["award_id"], row["can_get"].toBool(), row["has_got"].toBool(),
                        ComFunc::NotCloneTidyAwardData(row["award"])});
    return list;
}

ActivityEntry ActivityEntry::of(std::string_view kind, std::string_view title, const Json& value, const Json& rows) {
    ActivityEntry entry{std::string(kind), std::string(title), std::string(title), ClaimRow::listOf(rows), value};
    // Only `myNameNew` is flattened: a title "Gift\nDay" stays so in `myName` and becomes "Gift
    // Day" here.
    std::ranges::replace(entry.myNameNew, '\n', ' ');
    return entry;
}

const ActivityEntry* EntryStore::getAllActivityInfoById(std::string_view kind) const {
    const auto entry = std::ranges::find(entries_, kind, &ActivityEntry::myId);
    return entry == entries_.end() ? nullptr : &*entry;
}

int EntryStore::getActivityIndex(std::string_view kind) const {
    const ActivityEntry* entry = getAllActivityInfoById(kind);
    // The pointer lies inside `entries_`, so the difference is the index.
    return entry ? int(entry - entries_.data()) : 0;
}

std::string EntryStore::getAllActivityStateByTag(std::string_view kind) const {
    return tags_[kind].toText("normal");
}

std::string EntryStore::titleIn(std::string_view titles, std::string_view kind) {
    return Language::getLanTable(titles)[kind].toText(Language::getLanText("activeNothing"));
}

void EntryStore::setEntries(std::vector<ActivityEntry> entries, const Json& tags) {
    entries_ = std::move(entries);
    if (!entries_.empty()) firstKey_ = entries_.front().myId;
    tags_ = Json::object();
    // Tags come as an array counted from 0 or as an object keyed from "1": the third entry reads
    // `tags[2]` or `tags["3"]`.
    for (size_t place = 0; place < entries_.size(); ++place)
        tags_ = tags_.with(entries_[place].myId, tags.isArray() ? tags[place] : tags[std::to_string(place + 1)]);
}

void EntryStore::setRedTip(std::string_view kind, bool on) {
    // Erasing first keeps a kind in the list at most once, so switching it on twice still takes
    // one switch off.
    std::erase(redTips_, kind);
    if (on) redTips_.emplace_back(kind);
}

bool EntryStore::getRedTip(std::string_view kind) const {
    return std::ranges::find(redTips_, kind) != redTips_.end();
}

void EntryStore::setRedTips(const Json& flagsByKind) {
    redTips_.clear();
    for (const auto& [kind, on] : flagsByKind.members()) setRedTip(kind, on.toBool());
}
