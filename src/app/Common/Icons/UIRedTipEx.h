#pragma once

#include "engine/scene/Node.h"

// Badges on any node. The first call for a node makes the badge, a child named "redTip", "greenTip", "haveDoubleTip" or
// "haveDownTip"; later calls update it. Places are in the node's own space.
namespace UIRedTipEx {

// The red dot: something can be done behind this button.
void extend(Node&, Point, bool show, float scale = 1);
// The green dot, of lower rank: it stays hidden when the red dot shows at this moment, so set the red one first.
void extendGreen(Node&, Point, bool show, float scale = 1);

// The two pulsing badges of double-reward periods. They keep the place and scale of the first call.
void extendHaveDouble(Node&, Point, bool show, float scale = 1);
void extendDownDouble(Node&, Point, bool show, float scale = 1);
// By a period's `tip_icon`: 1 shows the down-double badge blinking, 2 the have-double badge; 0 hides both.
void extendDouble(Node&, Point, int tipIcon);

// These change a badge that the node has, and do nothing on a node without it.
enum class Badge { red, green, haveDouble, downDouble };
void setPosition(Node&, Badge, Point);
void setShow(Node&, Badge, bool show);
void showHideOutHave(Node&, bool blinks);  // a badge that stops blinking keeps the opacity that it has
void showHideOutDown(Node&, bool blinks);

}  // namespace UIRedTipEx
