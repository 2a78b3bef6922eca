#pragma once

#include "app/TestAccount.h"
#include "rules/Calendar.h"
#include "server/Activities.h"

// The event hub lists that activity for the player, whatever the calendar says: `account().with(running("charge"))`.
inline TestAccount::Change running(const std::string& id, int64_t days = 3) {
    return [id, days](Account& account, const Content&) {
        const int64_t now = account.caughtUpTo;
        account.state<Participations>().running[id] = {.start = now, .end = now + days * Calendar::day};
    };
}
