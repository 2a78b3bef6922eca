#pragma once

#include "server/FullAccount.h"

// How the player of a test differs from one who has just created a leader: `account().gold(500).lv(12)`.
class TestAccount {
public:
    using Change = std::function<void(Account&)>;

    TestAccount& with(Change change) {
        changes_.push_back(std::move(change));
        return *this;
    }
    // A veteran who has some of everything. The other changes come on top of that.
    TestAccount& full() {
        full_ = true;
        return *this;
    }
    TestAccount& stuff(std::string id, int64_t count) {
        return with([=](Account& account) { account.amountOf(id) = count; });
    }
    TestAccount& gold(int64_t count) { return stuff("gold", count); }
    TestAccount& coin(int64_t count) { return stuff("coin", count); }
    TestAccount& lv(int level) {
        return with([=](Account& account) { account.property.lv = level; });
    }
    TestAccount& vip(int level) {
        return with([=](Account& account) { account.vipLv = level; });
    }

    void applyTo(Account& account, const Content& content) const {
        if (full_) makeFull(account, content);
        for (const Change& change : changes_) change(account);
    }

private:
    std::vector<Change> changes_;
    bool full_ = false;
};

inline TestAccount account() {
    return {};
}
