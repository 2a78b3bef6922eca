#pragma once

#include "server/Account.h"

// What is known of someone without looking at the account.
struct Resident {
    std::string uid, name, leader;
    int lv = 1;
};

// The made-up players of all areas. Each is drawn from its area's seed when it is first asked for, and none is ever
// saved. Handlers reach them through people/People.h.
class Inhabitants {
public:
    static bool isTheirs(std::string_view uid);

    const std::vector<Resident>& of(std::string_view areaId, const Content&);  // from the highest level down
    const Account* find(std::string_view areaId, std::string_view uid, const Content&);

private:
    struct Town {
        std::vector<Resident> residents;
        std::map<std::string, Account, std::less<>> accounts;
    };

    Town& town(std::string_view areaId, const Content&);

    std::map<std::string, Town, std::less<>> towns_;
};
