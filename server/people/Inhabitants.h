#pragma once

#include "server/people/DailyLife.h"
#include "server/people/Strength.h"

// The made-up players of all areas. Each is drawn from its area's seed when it is first asked for, and none is ever
// saved. Handlers reach them through people/People.h.
class Inhabitants {
public:
    // The uids of those who only live on the map, one for each 4 by 4 of its cells.
    static constexpr int64_t firstFarLord = 910'000, endOfFarLords = firstFarLord + 125 * 125;

    static bool isTheirs(std::string_view uid);
    static bool livesOnTheMapOnly(std::string_view uid);

    const std::vector<Resident>& of(std::string_view areaId, const Content&);  // from the highest level down
    // Also of the lords who only live on the map, and whom `of` doesn't list.
    const Resident* resident(std::string_view areaId, std::string_view uid, const Content&);
    const DailyLife& lifeIn(std::string_view areaId, const Content&);
    // Both make the account at the first question, and keep it: all those that `of` lists for as long as the server
    // runs.
    const Account* find(std::string_view areaId, std::string_view uid, const Content&);
    const Strength* strengthOf(std::string_view areaId, std::string_view uid, const Content&);
    // For the time between two requests, since handlers hold pointers: once somebody has looked at a thousand of those
    // who only live on the map, they are made anew when they are next asked for.
    void forgetFarLords();

private:
    struct Made {
        Account account;
        std::optional<Strength> strength;
    };
    struct Town {
        std::vector<Resident> residents;
        DailyLife life;
        std::map<std::string, Resident, std::less<>> farLords;  // those that somebody has looked at
        std::map<std::string, Made, std::less<>> made, madeFar;
    };

    Town& town(std::string_view areaId, const Content&);
    Made* make(std::string_view areaId, std::string_view uid, const Content&);

    std::map<std::string, Town, std::less<>> towns_;
};
