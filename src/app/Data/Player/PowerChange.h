#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Weak.h"

// Remembers the fight power that the player saw last, and raises the banner when a reply changes it. Without a
// baseline a check only takes one. The session owns it.
class PowerChange : public virtual Mortal {
public:
    PowerChange();

    void checkLeader();  // once the player is logged in
    void checkHero();    // while the hero screen is open

    // The end of the login road, with `HASLOGIN` set: the leader takes its form, and its power becomes the baseline.
    void watchLeader();
    // The hero screen has turned to this hero.
    void watchHero(std::string_view cid);

private:
    std::optional<int64_t> oldPower, oldHeroPower;
    std::string nowHeroCid;
};
