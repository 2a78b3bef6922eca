#include "server/Accounts.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "server/Content.h"

namespace {

constexpr int64_t firstUid = 1'000'001;

// A change of several files is written here first, in one step. From then on it has happened.
constexpr char journalFile[] = "journal";

std::string accountFile(const std::string& uid) {
    return uid + ".json";
}

std::string areaFile(std::string_view id) {
    if (!isPlainName(id)) throw std::logic_error("an area's id is no plain name");
    return "areas/" + std::string(id) + ".json";
}

void orThrow(const Status& status) {
    if (!status) throw std::runtime_error(status.error());
}

// `read` may have more: members that were added since the file was saved.
bool holdsAllOf(const Json& read, const Json& saved) {
    if (saved.isObject() && read.isObject())
        return std::ranges::all_of(
            saved.members(), [&](const Json::Member& member) { return holdsAllOf(read[member.key], member.value); });
    if (saved.isArray() && read.isArray()) return std::ranges::equal(read.items(), saved.items(), holdsAllOf);
    return !saved.exists() || read == saved;
}

// Only what is understood whole: saving a damaged file, or a newer server's, would lose the rest.
template <class T>
void readAll(const Path& folder, std::string T::*id, std::map<std::string, T, std::less<>>& into) {
    std::error_code missing;
    for (const Path& file : std::filesystem::directory_iterator(folder, missing)) {
        if (file.extension() != ".json") continue;
        const Json saved = Json::parse(readFile(file).value_or(""));
        T read;
        fromJson(saved, read);
        read.readStates(saved);
        if (read.*id == file.stem() && holdsAllOf(Accounts::saved(read), saved))
            into[read.*id] = read;
        else
            logError("server: can't read " + file.filename().string());
    }
}

}  // namespace

Accounts::Accounts(Path folder) : folder_(std::move(folder)) {
    if (readFile(folder_ / journalFile)) journal_ = *readJsonFile(folder_ / journalFile);
    orThrow(finishJournal());
    readAll(folder_, &Account::uid, accounts_);
    readAll(folder_ / "areas", &Area::id, areas_);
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
    return nullptr;
}

Account Accounts::draft(std::string_view openId, std::string_view areaId, const Content& content, int64_t now) const {
    int64_t uid = firstUid + int64_t(accounts_.size());
    while (accounts_.contains(std::to_string(uid)) || exists(folder_ / accountFile(std::to_string(uid)))) ++uid;
    Account account;
    account.uid = std::to_string(uid);
    account.openId = openId;
    account.areaId = areaId;
    fromJson(content.own("player").need("purse"), account.purse);
    account.give(content.own("player").need("stuff"), content);
    Property& property = account.property;
    property.refresh_time = property.refresh_ticket_time = property.skill_point_update_time = now;
    account.catchUp(now, content);
    return account;
}

Area Accounts::area(std::string_view id) const {
    if (const auto known = areas_.find(id); known != areas_.end()) return known->second;
    if (exists(folder_ / areaFile(id))) throw std::runtime_error("can't read " + areaFile(id));
    Area area;
    area.id = id;
    return area;
}

void Accounts::keep(const std::vector<const Account*>& accounts, const std::vector<const Area*>& areas) {
    std::vector<Json::Member> files;
    for (const Account* account : accounts) files.push_back({accountFile(account->uid), saved(*account)});
    for (const Area* area : areas) files.push_back({areaFile(area->id), saved(*area)});
    if (files.empty()) return;

    // A journal that stayed would undo this change at the next start.
    orThrow(finishJournal());
    if (files.size() == 1) {
        orThrow(writeFile(folder_ / files[0].key, files[0].value.dump(), Readers::ownerOnly));
    } else {
        orThrow(writeFile(folder_ / journalFile, Json::object(files).dump(), Readers::ownerOnly));
        journal_ = Json::object(files);
        if (const Status finished = finishJournal(); !finished) logError("server: " + finished.error());
    }
    for (const Account* account : accounts) accounts_[account->uid] = *account;
    for (const Area* area : areas) areas_[area->id] = *area;
}

Status Accounts::finishJournal() {
    if (!journal_.exists()) return Done{};
    for (const auto& [name, record] : journal_.members()) {
        if (!staysInside(name)) return Failure{"the journal names a file outside its folder"};
        if (Status written = writeFile(folder_ / name, record.dump(), Readers::ownerOnly); !written) return written;
    }
    std::error_code error;
    remove(folder_ / journalFile, error);
    if (error) return Failure{"can't remove the journal: " + error.message()};
    journal_ = {};
    return Done{};
}
