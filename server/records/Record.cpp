/*
 * Gives counted entries ids whose order as text is that of their numbers, and checks that a save
 * was read without loss.
 */
#include "server/records/Record.h"

#include <algorithm>

#include "engine/base/Format.h"

std::string numberId(int64_t number) {
    // Leading zeros make 7 into 000000000007, which sorts before 000000000010; as plain text, 10
    // would come before 7.
    return formatText("%012d", number);
}

// Objects may have gained members, but arrays must match in length and order: {"a":1,"b":2} holds
// all of {"a":1}, while [1,2] doesn't hold all of [1].
bool holdsAllOf(const Json& read, const Json& saved) {
    if (saved.isObject() && read.isObject())
        return std::ranges::all_of(
            saved.members(), [&](const Json::Member& member) { return holdsAllOf(read[member.key], member.value); });
    if (saved.isArray() && read.isArray()) return std::ranges::equal(read.items(), saved.items(), holdsAllOf);
    return !saved.exists() || read == saved;
}
