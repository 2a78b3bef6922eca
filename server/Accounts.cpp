#include "server/Accounts.h"

#include "engine/base/Log.h"
#include "server/Content.h"

namespace {
constexpr int64_t firstUid = 1'000'001;
}

Accounts::Accounts(Path folder) : folder_(std::move(folder)) {
    std::error_code missing;
    for (const Path& file : std::filesystem::directory_iterator(folder_, missing)) {
        if (file.extension() != ".json") continue;
        Account account;
        if (const Result<Json> saved = readJsonFile(file)) fromJson(*saved, account);
        if (account.uid == file.stem())
            accounts_[account.uid] = account;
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
