#pragma once

#include <algorithm>

#include "rules/Calendar.h"

namespace SignIn {

// How many days of that month open a chest that is named after so many. A short month's last one opens with its last
// day.
inline int64_t daysFor(int64_t chest, const DateTable& month) {
    const int64_t end = Calendar::momentOf({.year = month.year, .month = month.month + 1});
    return std::min<int64_t>(chest, Calendar::dateOf(end - 1).day);
}

}  // namespace SignIn
