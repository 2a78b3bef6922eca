#pragma once

#include <string>

struct Bond;

// What a bond gives at one of its levels, as it is shown.
struct BondBonus {
    std::string icon;  // of its stat; empty when the bond has no bonus at all
    std::string text;  // "+7.5%"

    static BondBonus of(const Bond&, int level);  // a level without a bonus gives "+0%" of the first level's stat
};
