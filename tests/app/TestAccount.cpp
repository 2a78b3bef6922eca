/*
 * Records how a test's player differs as a list of functions, which wait until applyTo plays them
 * in order on an account. The builders return the same object, so calls chain, and of two that set
 * the same thing the later wins: lv(5).lv(12) ends at 12. Arguments are captured by value, so they
 * outlive the call.
 */
#include "app/TestAccount.h"

#include "server/Routes.h"
#include "server/families/battles/Campaign.h"

TestAccount& TestAccount::with(Change change) {
    changes_.push_back(std::move(change));
    return *this;
}

TestAccount& TestAccount::with(std::function<void(Account&)> change) {
    return with([=](Account& account, const Content&) { change(account); });
}

TestAccount& TestAccount::full() {
    // Goes to the front, so full() may stand anywhere in the chain: stuff("coin", 5).full() still
    // ends with 5 coins, not with a veteran's.
    changes_.insert(changes_.begin(), [](Account& account, const Content& content) {
        Area elsewhere;
        makeFull(account, content, elsewhere);
    });
    return *this;
}

TestAccount& TestAccount::stuff(std::string id, int64_t count) {
    return with([=](Account& account) { account.amountOf(id) = count; });
}

TestAccount& TestAccount::given(std::string id, int64_t count) {
    return with([=](Account& account, const Content& content) { account.give({{id, count}}, content); });
}

TestAccount& TestAccount::lv(int level) {
    return with([=](Account& account) { account.property.lv = level; });
}

TestAccount& TestAccount::vip(int level) {
    return with([=](Account& account) { account.vipLv = level; });
}

TestAccount& TestAccount::inTutorial(int step) {
    return with([=](Account& account) {
        account.property.newbie = true;
        account.property.newbie_step = step;
    });
}

TestAccount& TestAccount::room(std::string id) {
    return with([=](Account& account, const Content& content) { standAtRoom(account, content, id); });
}

void TestAccount::applyTo(Account& account, const Content& content) const {
    for (const Change& change : changes_) change(account, content);
}
