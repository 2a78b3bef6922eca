#pragma once

#include "rules/leader/LeaderStats.h"
#include "server/Account.h"

// The fight powers that players are ranked by.
struct Strength {
    struct Hero {
        int64_t power = 0;
        std::string cid;
    };

    int64_t leader = 0;
    std::vector<Hero> heroes;  // the strongest first

    int64_t ofHeroes(size_t strongest = SIZE_MAX) const;
    int64_t ofBestTeam() const { return leader + ofHeroes(LeaderRules::bestTeamHeroes); }

    static Strength of(const Account&, const Content&);
};
