#pragma once

#include "tools/content/figures/Rig.h"

// An animation as a figure file holds it, from its entry in the table: the rig's motion, stretched to the entry's
// length so that a blow lands on each of its events.
Json animate(const Rig&, const Json& entry);
