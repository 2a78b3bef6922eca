/*
 * Builds the data of draw requests and works out item ids.
 */
#include "rules/trade/Bag.h"

#include <charconv>

Json Bag::drawBy(std::string_view order, int count) {
    return order == tenDrawOrder ? Json{{"is_ten", 9}, {"use_item", 1}} : Json{{"is_ten", 0}, {"use_item", count}};
}

// Only the leading number changes: "12_item" becomes "15_item". Without one it counts as 0, so
// "card" gives "3card".
std::string Bag::nextGradeId(std::string_view itemId) {
    constexpr int lines = 3;
    short number = 0;
    const char* end = itemId.data() + itemId.size();
    const char* rest = std::from_chars(itemId.data(), end, number).ptr;
    return std::to_string(number + lines) + std::string(rest, end);
}
