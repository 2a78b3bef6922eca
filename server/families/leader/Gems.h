#pragma once

#include "server/Call.h"
#include "server/families/leader/Leader.h"

// A gem's row of the item table.
struct GemKind {
    std::string id, name, colour;
    int level = 1, minPlayerLevel = 1;
};
std::vector<GemKind> gemKinds(const Content&);  // the lowest levels first

void takeOutGems(Account&, Leader::Holes&);  // back into the bag

// The area hears of a gem of a rare level. `how` reads " has dug up ".
void announceIfRare(Call&, std::string_view how, const GemKind&);
