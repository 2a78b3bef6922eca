#pragma once

#include "engine/base/Files.h"
#include "server/Account.h"

// All characters of all areas, each saved in a file of its own. A file that can't be read whole is left alone.
class Accounts {
public:
    explicit Accounts(Path folder);

    const std::map<std::string, Account, std::less<>>& byUid() const { return accounts_; }
    const Account* find(std::string_view openId, std::string_view areaId) const;
    // A character without a leader and with an unused uid; it exists once it is kept.
    Account draft(std::string_view openId, std::string_view areaId, const Content&, int64_t now) const;
    // Writes the file, and only then takes the account in. Throws when it can't be written.
    void keep(const Account&);

private:
    Path fileOf(const std::string& uid) const { return folder_ / (uid + ".json"); }

    Path folder_;
    std::map<std::string, Account, std::less<>> accounts_;
};
