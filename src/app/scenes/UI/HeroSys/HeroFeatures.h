#pragma once

#include <string_view>

#include "engine/scene/Node.h"

class CLayerBase;
class HeroLayerNew;

// All that the hero screens need of other features, each of which defines its own.
namespace FromHero {

// The popups of the shown hero's gear, opened on the screen. The growth tab takes their `onClose`, and has the arrows
// shown; each is a `HeroPage`. Null: nothing opens.
CLayerBase* weaponInfo(HeroLayerNew&);
CLayerBase* treasureInfo(HeroLayerNew&);
CLayerBase* treasureChange(HeroLayerNew&);

// Tabs, each a `HeroPage`. Null: the open one stays.
Owned<Node> armorTab(HeroLayerNew&);
Owned<Node> positionTab(HeroLayerNew&);

bool positionRedTip(std::string_view cid);  // its office can be raised
bool positionGuideIsDue();                  // true once for each player

}  // namespace FromHero
