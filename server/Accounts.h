#pragma once

#include "server/Account.h"
#include "server/Area.h"
#include "server/people/Strength.h"
#include "server/records/Database.h"

// All characters and all areas' records. They are read from the database once, and written to it as they change. What
// can't be read whole is left alone.
class Accounts {
public:
    explicit Accounts(const Path& folder);  // throws when another program has them

    // As of a new folder: it holds nothing, not even what can't be read.
    bool none() const { return accounts_.empty() && areas_.empty() && unreadable_.empty(); }
    const std::map<std::string, Account, std::less<>>& byUid() const { return accounts_; }
    // None for who has no character there; refuses, with a sentence, whose character can't be read.
    const Account* find(std::string_view openId, std::string_view areaId) const;
    // An area where his character can't be read; none when all can be.
    Json lockedAreaOf(std::string_view openId) const;
    // Worked out once for each time that he is saved. None for whom the content no longer knows well enough.
    const Strength& strengthOf(const Account& saved, const Content&) const;
    // A character without a leader and with an unused uid; it exists once it is kept.
    Account draft(std::string_view openId, std::string_view areaId, const Content&, int64_t now) const;
    Area area(std::string_view id) const;  // throws when it can't be read
    bool canRead(const Area& area) const { return !unreadable_.contains(ownerOf(area)); }

    // Saves what has changed in them, all of it or, throwing, nothing; only then are they taken in.
    void keep(const std::vector<const Account*>&, const std::vector<const Area*>& = {});
    void keep(const Account& account) { keep({&account}); }
    void keep(const Area& area) { keep({}, {&area}); }

    static Json saved(const Account&);
    static Json saved(const Area&);
    static std::string ownerOf(const Account&);  // of its rows
    static std::string ownerOf(const Area&);

private:
    template <class T>
    using ById = std::map<std::string, T, std::less<>>;

    template <class T>
    void read(const std::vector<Database::Row>&, std::string T::*id, ById<T>& into);
    void leaveAlone(const std::string& owner, const Json& record);  // as far as that is understood
    void takeOverFiles(const Path& folder);
    template <class T>
    void takeOverFiles(const Path& folder, const char* below, std::string T::*id, const ById<T>& known);

    Database database_;
    ById<Account> accounts_;
    ById<Area> areas_;
    std::set<std::string, std::less<>> unreadable_;                      // owners of rows
    std::map<std::pair<std::string, std::string>, std::string> locked_;  // those, by open id and area
    mutable std::map<std::string, Strength, std::less<>> strengths_;     // by uid
};
