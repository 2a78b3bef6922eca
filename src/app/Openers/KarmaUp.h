#pragma once

#include "engine/base/Callback.h"

class Json;
struct KarmaOrigin;

// One bond's change, for two seconds on the running scene; then `next`. The entry has "org_lv", "new_lv" and "index",
// the bond's place among its hero's, counted from 1.
void openHeroKarmaUp(const Json& entry, const KarmaOrigin&, Callback<> next);
