#pragma once

#include <vector>

#include "engine/scene/Node.h"

// Whom a touch at that point of the running scene would come to, front-most first, up to who would swallow it and the
// lists that hold him. Nobody hears of the question.
std::vector<Node*> touchOrder(Point world);

// Of those, the one who would swallow it, if any.
Node* touchTaker(Point world);

// Taps the node there, if a finger could: nothing in front of it, or of what it holds, would swallow the touch.
void tapIfReachable(const Node&, Point world);
