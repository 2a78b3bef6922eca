#pragma once

#include "app/Data/Campaign/Deck.h"
#include "app/TestStage.h"

// Fills the stores as the start of a fight in the guild's tower does, and pushes the battle. The server will agree to
// its end. Answers the life of the room's guard, of which `left` still stands.
int64_t pushTowerBattle(TestStage&, const std::string& wow, const Deck&, double left = 1);
