#pragma once

#include "server/Call.h"

// A state that was only looked at is no change.
template <class T>
bool differs(const T& now, const T& before) {
    return !alike(now, before) || !now.hasStatesLike(before);
}

// What a call has changed beside its sender.
struct Changes {
    explicit Changes(Call&);  // the players among them will be told of their whole account

    std::vector<const Account*> accounts;
    std::vector<const Area*> areas;

    bool none() const { return accounts.empty() && areas.empty(); }
};
