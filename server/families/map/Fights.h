#pragma once

#include "server/families/map/Realm.h"

// Those who attack together: one troop, or a rally's members.
struct Attackers {
    struct Part {
        std::string lord;
        Realm::Team* team = nullptr;
        Amounts* loot = nullptr;  // his share of what they plunder
    };

    std::string march;  // its id, which tells its letters from others
    std::string lord;   // the only one, or the leader
    std::vector<Part> parts;

    double strength() const;
};

// What a fight has cost. The wounds of both sides are dealt by then.
struct Fight {
    struct Side {
        double before = 0, after = 0;  // its strength
    };

    bool won = false;  // by the attackers
    Side attackers{}, defenders{};
};
Fight meet(const Attackers&, Realm::Team& defenders);
std::string written(const Call&, const Fight::Side& ours, const Fight::Side& theirs);  // for letters to the former

// They have reached a city. What they plunder is taken from its lord, and all who have fought hear of it. Where nobody
// is to be fought, they hear of that.
void storm(Call&, const Attackers&, const RealmPlace&);

// How strong a city's own heroes, and those who reinforce it, stand there now.
struct Garrison {
    double own = 0, helpers = 0;
};
Garrison garrisonOf(Call&, std::string_view lord);
// What an attacker could carry off now.
Amounts openStoresOf(Call&, std::string_view lord);
int64_t wallOf(Call&, const Realm::City&);  // its hit points now
