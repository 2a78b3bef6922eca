#pragma once

#include "engine/base/Json.h"
#include "tools/content/sounds/Samples.h"

// The sound of a row of content/sounds/, given without its name; the same row always gives the same samples. Throws a
// DataError for a wrong one.
Samples perform(const Json& row);
