#pragma once

#include <string>

class RequestTarget;

// The star rooms in their order, and their locks.
namespace StarRooms {

inline constexpr int count = 4;

std::string idOf(int number);  // from 1
int numberOf(const std::string& roomId);
std::string beside(const std::string& roomId, int steps);  // after the last comes the first

bool isOpen(const std::string& roomId);
bool enter(const std::string& roomId);  // false for a closed one, and a toast says what opens it

bool maySellFight();  // one more today; false with a toast when none is left for sale
// Asks, with the text of that key, whether to buy one more fight.
void buyFight(RequestTarget& host, std::string_view question);

}  // namespace StarRooms
