#include "server/Accounts.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "server/Content.h"

namespace {

constexpr int64_t firstUid = 1'000'001;

// `read` may have more: members that were added since the file was saved.
bool holdsAllOf(const Json& read, const Json& saved) {
    if (saved.isObject() && read.isObject())
        return std::ranges::all_of(
            saved.members(), [&](const Json::Member& member) { return holdsAllOf(read[member.key], member.value); });
    if (saved.isArray() && read.isArray()) return std::ranges::equal(read.items(), saved.items(), holdsAllOf);
    return !saved.exists() || read == saved;
}

// Nothing unless all of it is understood: saving a damaged account, or a newer server's, would lose the rest.
std::optional<Account> readAccount(const Path& file) {
    const Result<Json> saved = readJsonFile(file);
    if (!saved) return std::nullopt;
    Account account;
    fromJson(*saved, account);
    if (account.uid != file.stem() || !holdsAllOf(toJson(account), *saved)) return std::nullopt;
    return account;
}

}  // namespace

Accounts::Accounts(Path folder) : folder_(std::move(folder)) {
    std::error_code missing;
    for (const Path& file : std::filesystem::directory_iterator(folder_, missing)) {
        if (file.extension() != ".json") continue;
        if (const std::optional<Account> account = readAccount(file))
            accounts_[account->uid] = *account;
        else
            logError("server: can't read the account " + file.filename().string());
    }
}

const Account* Accounts::find(std::string_view openId, std::string_view areaId) const {
    for (const auto& [uid, account] : accounts_)
        if (account.openId == openId && account.areaId == areaId) return &account;
    return nullptr;
}

Account Accounts::draft(std::string_view openId, std::string_view areaId, const Content& content, int64_t now) const {
    int64_t uid = firstUid + int64_t(accounts_.size());
    while (exists(fileOf(std::to_string(uid)))) ++uid;
    Account account{.uid = std::to_string(uid), .openId = std::string(openId), .areaId = std::string(areaId)};
    fromJson(content.own("player").need("purse"), account.purse);
    account.give(content.own("player").need("stuff"), content);
    Property& property = account.property;
    property.refresh_time = property.refresh_ticket_time = property.skill_point_update_time = now;
    account.catchUp(now, content);
    return account;
}

void Accounts::keep(const Account& account) {
    const Status written = writeFile(fileOf(account.uid), toJson(account).dump(), Readers::ownerOnly);
    if (!written) throw std::runtime_error(written.error());
    accounts_[account.uid] = account;
}
