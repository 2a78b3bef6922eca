#pragma once

#include "engine/base/WeakCallback.h"
#include "engine/scene/Scene.h"

class CLayerBase;

// What the buildings of the guild's hall open, each once its request has filled its store. Each feature defines its own
// in its own folder. The hall takes the screens' `onClose`, and pushes the scenes. Null: nothing opens.
namespace FromHall {

CLayerBase* ownGuild(Node& hall);
CLayerBase* tripod(Node& hall);  // GuildMyGuildTripod
CLayerBase* redPackets(Node& hall);
Owned<Scene> dragonPulse(WeakCallback<> onBack);  // GuildMyLoongSystem; it calls that before it pops itself
Owned<Scene> monsterTower();                      // GuildMonsTowerInfo
CLayerBase* technology(Node& hall);               // GuildTechInfo
bool technologyRedTip();

}  // namespace FromHall
