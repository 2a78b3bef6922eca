#pragma once

#include "engine/base/Geometry.h"

class Node;

// Small things that screens do to any node.
namespace ComFunc {

void delayRemoveMe(Node*);        // hidden now, removed a moment later; nothing without a node
void runTimeTextAction(Node&);    // it pulses from now on
void fitInto(Node&, float room);  // a wider one is drawn smaller; a layout's label has its style "fit"
void shrinkInFlatWindow(Node&);   // one of the design size, which then shows whole in any window

// Shows "Nothing here yet" on the node while a list has no entries, and hides it otherwise.
void shwNoTip(Node&, Point, size_t count, float scale = 1);

}  // namespace ComFunc
