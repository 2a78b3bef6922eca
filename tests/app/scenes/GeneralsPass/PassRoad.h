#pragma once

#include "app/TestStage.h"
#include "app/scenes/Fight/Soldier/Soldiers.h"

// A player on the generals' pass, with its real screens and server.
namespace PassRoad {

void enter(TestStage&);  // as from the city
void ask(TestStage&, Request, const Json& fields = {});
// From the map into the battle with the next general, whose button "auto" is left alone.
void challenge(TestStage&, const std::vector<std::string>& heroes);
void comeBack(TestStage&);   // from the battle's end to the map
void takeBoxes(TestStage&);  // but for the golden ones

std::vector<std::string> fitHeroes();  // the strongest first

}  // namespace PassRoad
