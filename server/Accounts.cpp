/*
 * Holds all readable accounts and areas in memory, as they stand in the database. The constructor
 * gathers the rows of each owner and takes a record whole or sets it aside. Changes are made on
 * copies, such as draft() and area() return, and count only once keep() has written the
 * differences and replaced what is in memory. Ratings are worked out when asked for and dropped
 * when their account is kept.
 */
#include "server/Accounts.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "server/Content.h"
#include "server/Refusal.h"

namespace {

constexpr int64_t firstUid = 1'000'001;

// Its own members are saved as the row without a name and the entries of that.
template <class T>
bool take(T& owner, std::string_view row, const Json& saved) {
    if (!row.empty() && row.front() != '/') return owner.readStateRow(row, saved);
    // Drops the slash: "/stuff" is read as "stuff", while the row without a name stays so.
    return readRow(owner, row.substr(!row.empty()), saved);
}

template <class T>
void addChanges(const T& now, const T* known, std::vector<Database::Row>& rows) {
    static const T none;
    // An owner not kept before is compared with an empty one.
    const T& before = known ? *known : none;
    const auto add = [&](const std::string& name, const Json& value) {
        rows.push_back({Accounts::ownerOf(now), name, value.exists() ? value.dump() : ""});
    };
    writeChanges("", now, before, add);
    now.writeChangedStates(before, add);
}

const auto* knownIn(const auto& all, std::string_view id) {
    const auto known = all.find(id);
    return known == all.end() ? nullptr : &known->second;
}

}  // namespace

// The constructor tells accounts from areas by this prefix, and read() checks the whole name
// against the record.
std::string Accounts::ownerOf(const Account& account) {
    return "account/" + account.uid;
}

std::string Accounts::ownerOf(const Area& area) {
    return "area/" + area.id;
}

Accounts::Accounts(const Path& folder) : database_(folder / "accounts.db") {
    std::string owner;
    std::vector<Database::Row> rows;
    const auto readOwner = [&] {
        if (owner.starts_with("account/"))
            read(rows, &Account::uid, accounts_);
        else if (!owner.empty())
            read(rows, &Area::id, areas_);
        rows.clear();
    };
    // A change of owner closes the record before it, so the rows of one owner must come together.
    // The last owner has none after him and needs the call below.
    database_.eachRow([&](const Database::Row& row) {
        if (row.owner != owner) readOwner();
        owner = row.owner;
        rows.push_back(row);
    });
    readOwner();
    takeOverFiles(folder);
}

// Only what is understood whole: saving a damaged record, or a newer server's, would lose the rest.
template <class T>
void Accounts::read(const std::vector<Database::Row>& rows, std::string T::*id, ById<T>& into) {
    T read;
    const auto understands = [&](const Database::Row& row) { return take(read, row.name, Json::parse(row.text)); };
    if (std::ranges::all_of(rows, understands) && ownerOf(read) == rows[0].owner)
        into[read.*id] = std::move(read);
    else
        leaveAlone(rows[0].owner, Json::parse(rows[0].name.empty() ? rows[0].text : ""));
}

// The name in unreadable_ keeps draft() from reusing the uid and area() from starting afresh,
// either of which could write over the record. Where the openId is still legible, find() can tell
// the player.
void Accounts::leaveAlone(const std::string& owner, const Json& record) {
    logError("server: can't read " + owner);
    unreadable_.insert(owner);
    if (record["openId"].exists()) locked_[{record["openId"].toText(), record["areaId"].toText()}] = owner;
}

Json Accounts::saved(const Account& account) {
    return account.savedStates().with(toJson(account));
}

Json Accounts::saved(const Area& area) {
    return area.savedStates().with(toJson(area));
}

const Account* Accounts::find(std::string_view openId, std::string_view areaId) const {
    for (const auto& [uid, account] : accounts_)
        if (account.openId == openId && account.areaId == areaId) return &account;
    const auto locked = locked_.find({std::string(openId), std::string(areaId)});
    // Null means that there is no such character. A locked one throws instead, so that it is not
    // taken for missing.
    if (locked == locked_.end()) return nullptr;
    throw Refusal{"This version of the game can't read your character (" + locked->second +
                      "). It is kept as it is. Please play with the newest version.",
                  ReturnCode::dialog};
}

Json Accounts::lockedAreaOf(std::string_view openId) const {
    // Pairs are sorted by openId first, so this finds the player's first locked area, or else an
    // entry of somebody after him.
    const auto locked = locked_.lower_bound({std::string(openId), ""});
    return locked != locked_.end() && locked->first.first == openId ? locked->first.second : Json();
}

const Strength& Accounts::strengthOf(const Account& saved, const Content& content) const {
    // The rating is stored by uid alone, so it must be asked for with the saved account, not a
    // changed copy. If rating fails, the empty entry stays, and the error is not logged again
    // until the account is kept.
    const auto [known, isNew] = strengths_.try_emplace(saved.uid);
    if (!isNew) return known->second;
    try {
        known->second = Strength::of(saved, content);
    } catch (const std::exception& error) {
        logError("server: can't rate " + ownerOf(saved) + ": " + error.what());
    }
    return known->second;
}

Account Accounts::draft(std::string_view openId, std::string_view areaId, const Content& content, int64_t now) const {
    Account account;
    // With 3 accounts the first try is 1000004, and it counts on past uids in use. Nothing is
    // reserved until keep().
    int64_t uid = firstUid + int64_t(accounts_.size());
    do account.uid = std::to_string(uid++);
    while (accounts_.contains(account.uid) || unreadable_.contains(ownerOf(account)));
    account.openId = openId;
    account.areaId = areaId;
    // The purse comes first, because give() can add only to currencies that it already holds.
    fromJson(content.own("player").need("purse"), account.purse);
    account.give(content.own("player").need("stuff"), content);
    Property& property = account.property;
    property.refresh_time = property.refresh_ticket_time = property.skill_point_update_time = now;
    account.catchUp(now, content);
    return account;
}

Area Accounts::area(std::string_view id) const {
    if (const Area* known = knownIn(areas_, id)) return *known;
    Area area;
    area.id = id;
    if (unreadable_.contains(ownerOf(area))) throw std::runtime_error("can't read " + ownerOf(area));
    return area;
}

void Accounts::keep(const std::vector<const Account*>& accounts, const std::vector<const Area*>& areas) {
    std::vector<Database::Row> rows;
    for (const Account* account : accounts) addChanges(*account, knownIn(accounts_, account->uid), rows);
    for (const Area* area : areas) addChanges(*area, knownIn(areas_, area->id), rows);
    // Written before memory changes: if this throws, the accounts and areas here still match what
    // later differences are measured against.
    database_.write(rows);
    for (const Account* account : accounts) {
        accounts_[account->uid] = *account;
        strengths_.erase(account->uid);
    }
    for (const Area* area : areas) areas_[area->id] = *area;
}
