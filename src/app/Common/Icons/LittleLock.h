#pragma once

#include "engine/base/Geometry.h"

class Node;

// The small lock on the button of a feature that is still closed.
namespace ComFunc {

// Darkens the node and shows the lock at `position` of it, or takes both back. Does nothing without a node.
void showLittleLock(Node*, Point position, bool locked, float scale = 1);

// Move, show or hide the lock of a node that has been given one, and leave the node's colour alone.
void lockSetPosition(Node&, Point position = {});
void lockSetShow(Node&, bool shown);

}  // namespace ComFunc
