#pragma once

// What is used up on the world map.
namespace MapItems {

inline constexpr char chosenMove[] = "120_item", randomMove[] = "121_item", peace[] = "122_item";

}  // namespace MapItems
