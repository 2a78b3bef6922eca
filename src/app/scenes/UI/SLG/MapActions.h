#pragma once

#include "app/Data/WorldMap/MapEvents.h"
#include "app/Network/RequestTarget.h"

class CLayerBase;

// What the player does with a march or a place from more than one screen. Each asks first, and sends for `host`.
namespace MapActions {

std::string nameOf(const MapPlace&);  // "Lv. 5 Iron", a monster, the lord, empty land

void speedUp(RequestTarget& host, const EventLine&);  // halves the rest of its way
void withdraw(RequestTarget& host, const EventLine&, std::string_view question);
void showOnMap(const EventLine&);  // its target, with what lies there

// A report on who stands there; beyond the day's scouts for diamonds. Null once nothing is asked any more: the screen
// that hides behind the question shows again when it is gone.
CLayerBase* scout(RequestTarget& host, const MapPlace&, const std::string& holder);

// Goes on at once, or asks whether the player's own peace shield may end by it.
CLayerBase* endPeace(RequestTarget& host, std::string_view question, Callback<> then);
// The same before heroes are sent there, alone or to a rally: only against other lords.
CLayerBase* setOut(RequestTarget& host, const MapPlace& target, Callback<> then);

// What a lord does with his own city. Each uses up an item, but for the times that are free.
enum class WithCity { moveAnywhere = 1, chooseSite, raiseShield };
std::string itemFor(WithCity);
bool isFree(WithCity);
std::string priced(std::string_view question, WithCity);  // and says which it is now

}  // namespace MapActions
