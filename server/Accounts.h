#pragma once

#include "engine/base/Files.h"
#include "server/Account.h"
#include "server/Area.h"

// All characters and all areas' records, each saved in a file of its own. A file that can't be read whole is left
// alone.
class Accounts {
public:
    explicit Accounts(Path folder);  // finishes what a kill has cut short

    const std::map<std::string, Account, std::less<>>& byUid() const { return accounts_; }
    const Account* find(std::string_view openId, std::string_view areaId) const;
    // A character without a leader and with an unused uid; it exists once it is kept.
    Account draft(std::string_view openId, std::string_view areaId, const Content&, int64_t now) const;
    Area area(std::string_view id) const;  // throws when its file can't be read

    // Saves all of them or, throwing, none; only then are they taken in.
    void keep(const std::vector<const Account*>&, const std::vector<const Area*>& = {});
    void keep(const Account& account) { keep({&account}); }
    void keep(const Area& area) { keep({}, {&area}); }

    static Json saved(const Account&);
    static Json saved(const Area&);

private:
    Status finishJournal();

    Path folder_;
    std::map<std::string, Account, std::less<>> accounts_;
    std::map<std::string, Area, std::less<>> areas_;
    Json journal_;  // the files of a change that is saved, but perhaps not yet in all of them
};
