#pragma once

#include <vector>

class Node;

// The six dice of a throw at the guild's tripod, in a row from the node's origin to the right. The first call for a
// node makes them; later ones turn them. Without faces they show 1 to 6; a face that is lacking shows 1.
namespace ComFunc {

Node& createTHead(Node& row, const std::vector<int>& faces = {});
Node& createTEx(Node& row, const std::vector<int>& faces = {});  // small

}  // namespace ComFunc
