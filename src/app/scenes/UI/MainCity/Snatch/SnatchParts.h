#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Events/SnatchData.h"

class ColorLabel;

// What the lottery's screens show alike.
namespace SnatchParts {

// The part "CSB/MainCity/Snatch/SnatchPrize.csb": what a cycle of a good raffles, and how many of its shares are taken.
void showPrize(const Ui&, const SnatchGood&);
void addPrize(ColorLabel& line, const Json& award);  // "Diamonds x 1000" in red

}  // namespace SnatchParts
