/*
 * Applies one name rule, directly or as a function value.
 */
#include "app/Data/Rules/PlayerName.h"

#include "rules/protocol/TypedText.h"

std::string setNameRule(std::string_view typed, size_t longest) {
    return TypedText::name(typed, longest);
}

std::function<std::string(std::string_view)> nameRule(size_t longest) {
    // Captured by value, since the function outlives this call.
    return [longest](std::string_view typed) { return setNameRule(typed, longest); };
}
