#include "rules/trade/Bag.h"

#include <charconv>

std::string Bag::nextGradeId(std::string_view itemId) {
    constexpr int lines = 3;
    short number = 0;
    const char* end = itemId.data() + itemId.size();
    const char* rest = std::from_chars(itemId.data(), end, number).ptr;
    return std::to_string(number + lines) + std::string(rest, end);
}
