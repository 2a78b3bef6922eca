#pragma once

#include "app/Data/WorldMap/MapEvents.h"

class CLayerBase;

// A rally, or the reinforcements of a city: when its present phase ends, and what the player may do with it.
namespace MusterActions {

enum class Act { none, join, withdraw, sendNow };

Act actOf(const Muster&);
std::string nameOf(Act);
std::string phaseText(const Muster&);  // with a rally's countdown
// When the server is to be asked again; 0 when nothing of the player's ends there.
int64_t endOfPhase(const Muster&);
bool isOver(const Muster&);  // the phase that is known

// Asks what is to be asked and sends for `host`, whose `cbRequest` hears of the reply.
void carryOut(CLayerBase& host, const Muster&, Act);

}  // namespace MusterActions
