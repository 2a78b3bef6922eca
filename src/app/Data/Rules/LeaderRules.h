/*
 * Adds a bonus's display text to the included leader stat rules.
 */
#pragma once

#include "rules/leader/LeaderStats.h"

namespace LeaderRules {

std::string bonusText(std::string_view key, double amount);  // "ATK:+120"

}  // namespace LeaderRules
