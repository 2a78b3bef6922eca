#pragma once

#include "server/families/map/Realm.h"

// Those who attack together: one troop, or a rally's members.
struct Attackers {
    std::string lord;                  // the only one, or the leader
    std::vector<std::string> lords{};  // whom a report reaches
    std::vector<Realm::Team*> teams{};

    double strength() const;
};

// How a city has stood an attack. All wounds are dealt, and what was plundered is taken from its lord.
struct Siege {
    bool won = false;
    Amounts loot{};
};
Siege besiege(Call&, const Attackers&, const RealmPlace& city);

// A team that meets another: the wounds of both are dealt. Answers whether the attackers have won.
bool meet(const Attackers&, Realm::Team& defenders);

// How strong a city's own heroes, and those who reinforce it, stand there now.
struct Garrison {
    double own = 0, helpers = 0;
};
Garrison garrisonOf(Call&, std::string_view lord);
// What an attacker could carry off now.
Amounts openStoresOf(Call&, std::string_view lord);
int64_t wallOf(Call&, const Realm::City&);  // its hit points now
