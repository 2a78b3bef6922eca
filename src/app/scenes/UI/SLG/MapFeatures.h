#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/WorldMap/MapPlace.h"

// The screens over the world map. Each defines its own function in its own file; null: nothing opens. They find the map
// by `SLGScene::current()`, and send through `the<SLGData>()`.
namespace FromMap {

// What lies on a cell. `holder` is the answer to `MainUserDetailMessage`, or nothing for a place that nobody holds.
CLayerBase* city(Node& map, const MapPlace&, const Json& holder);
CLayerBase* monster(Node& map, const MapPlace&);
CLayerBase* ore(Node& map, const MapPlace&, const Json& holder);

// Up to five heroes who are at home and unhurt enough. `chosen` is given their ids, or none when it was closed.
using Chosen = Callback<const std::vector<std::string>&>;
CLayerBase* marchDeck(Node& map, int64_t leastPower, Chosen);

CLayerBase* wall(Node& map);
CLayerBase* rallies(Node& map);
CLayerBase* reinforcements(Node& map);

// The player looks for a place, from this cell on. `chosen` is given none when he has closed it.
CLayerBase* overview(Node& map, MapCell shown, Callback<MapCell> chosen);
CLayerBase* search(Node& map, MapCell shown, Callback<MapCell> chosen);

CLayerBase* resources(Node& map);  // packs of them, for diamonds

}  // namespace FromMap
