#pragma once

#include "engine/widgets/Layout.h"

// Builds the tree of nodes that a layout file describes; throws a DataError at its first fault.
Owned<Node> buildLayoutNodes(const Json& root, const Layouts::Translate&);
