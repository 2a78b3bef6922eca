#pragma once

#include "app/Data/Player/UserModule.h"
#include "engine/scene/Node.h"

// How a server and its state are shown, on the title screen and in the chooser.
namespace AreaLook {

// The name with the "Hot" or "New" icon behind it, centred on the answered node and no wider than `room`.
Node& addTitle(Node& holder, const AreaInfo&, Color, float room);
// The name in its state's colour at the left end of the holder, and the state's mark at the right.
void fillRow(Node& holder, const AreaInfo&);
// Clicks, and calls back with the id of a server that is open. A closed one gets an alert instead.
void pick(const AreaInfo&, const Callback<const std::string&>& onChosen);

}  // namespace AreaLook
