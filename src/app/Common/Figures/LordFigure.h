#pragma once

#include "app/Common/Figures/ComHeroArmature.h"

// The leader of any player, by that player's record for lists and cards.
std::string lordArmatureId(const Json& player);
// It stands in `parent` with its god weapon, pet, title and guild; `titleAt` is over its head.
ComHeroArmature& addLord(Node& parent, const Json& player, Point titleAt, ComHeroArmature::Options = {});
