#pragma once

#include "server/Call.h"

// The talk of the made-up players: with each other, about what has just happened, and with the real ones. Their talks
// with each other follow from the area's seed and the clock; what they answer stands in the area's state until it is
// due. All of it is said when somebody polls or speaks.
namespace Gossip {

// Says what has become due, each line at its own time.
void catchUp(Call&);

// What they may speak of: an announcement of the area, and what a real player has said.
void hearNews(Call&, const std::vector<std::string>& segments);
void hear(Call&, const std::string& listener, const std::string& said);

}  // namespace Gossip
