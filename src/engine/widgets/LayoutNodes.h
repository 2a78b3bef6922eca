#pragma once

#include "engine/widgets/Layout.h"

// What a layout file may refer to outside itself.
struct LayoutKit {
    Layouts::Translate translate;
    std::string font;
    Json styles;
    std::function<Result<Json>(std::string_view name)> read;  // another layout
};

// Builds the tree of nodes that a layout file describes; throws a DataError at its first fault.
Owned<Node> buildLayoutNodes(const Json& root, const LayoutKit&);
