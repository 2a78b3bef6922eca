#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/WorldMap/MapEvents.h"

// Shows a rally, or the reinforcements of a city, in the "muster" panel beside what a cell's screen tells; without one
// the panel is hidden and the screen stands in the middle. When its phase ends, the screen closes.
void showMuster(CLayerBase& screen, const Ui&, const Muster*);

// Has the map asked for news while the screen of a cell is open, and the screen redrawn by them: mates come and go.
void followMusters(CLayerBase& screen, Callback<> redraw);

// The rally of the player or his guild against that place. Null when there is none, or while the map asks for it.
const Muster* rallyAgainst(const MapPlace&);
