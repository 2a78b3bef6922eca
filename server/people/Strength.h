#pragma once

#include "server/Account.h"

// The fight powers that players are ranked by.
struct Strength {
    struct Hero {
        int64_t power = 0;
        std::string cid;
    };

    int64_t leader = 0;
    std::vector<Hero> heroes;  // the strongest first

    int64_t ofHeroes() const;
    int64_t total() const { return leader + ofHeroes(); }

    static Strength of(const Account&, const Content&);
};
