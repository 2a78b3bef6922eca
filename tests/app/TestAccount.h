#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct Account;
class Content;

// How the player of a test differs from one who has just created a leader: `account().gold(500).lv(12)`. What only one
// feature knows is a `Change` made in that feature's own test files: `account().with(rankedAt(3))`.
class TestAccount {
public:
    using Change = std::function<void(Account&, const Content&)>;

    TestAccount& with(Change);
    TestAccount& with(std::function<void(Account&)>);
    // A veteran who has some of everything. The other changes come on top of that.
    TestAccount& full();
    TestAccount& stuff(std::string id, int64_t count);      // has just that many
    TestAccount& given(std::string id, int64_t count = 1);  // as by an award: also heroes and gear
    TestAccount& gold(int64_t count) { return stuff("gold", count); }
    TestAccount& coin(int64_t count) { return stuff("coin", count); }
    TestAccount& lv(int level);
    TestAccount& vip(int level);
    TestAccount& inTutorial(int step);
    // Has won the normal rooms before it with three stars, has its level, and only the features that open by then.
    TestAccount& room(std::string id);

    void applyTo(Account&, const Content&) const;

private:
    std::vector<Change> changes_;
};

inline TestAccount account() {
    return {};
}
