#pragma once

#include "app/TestStage.h"

// The army that a player of a level has, and real battles that it fights on auto.
namespace FieldArmy {

// Their stars and skills are modest for that level, and they wear nothing but their first weapons.
void raise(Account&, const Content&, const std::vector<std::string>& cids, int level);

// From the pushed battle scene to its end. Answers whether it was won; with ROOMS in the environment it tells how.
// With the god weapon, which they have wasted just before the first blow was due.
enum class Answer { nothing, greatBlows };
bool fightOut(TestStage&, Request endOfAWin, const std::string& room, Answer = Answer::greatBlows);

}  // namespace FieldArmy
