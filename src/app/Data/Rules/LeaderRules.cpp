/*
 * Writes one stat bonus as its name and a signed amount.
 */
#include "app/Data/Rules/LeaderRules.h"

#include "app/Data/Dict/DICT.h"

std::string LeaderRules::bonusText(std::string_view key, double amount) {
    return DICT::getTypeText(key) + ":+" + Json(amount).toText();
}
