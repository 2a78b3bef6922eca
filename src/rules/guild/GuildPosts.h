#pragma once

#include <cstdint>
#include <optional>

// The posts of a guild, and what each may do. The client offers by this table, and the server refuses by it.
namespace GuildPosts {

inline constexpr int master = 1, deputy = 2, warGod = 3, tiger = 4, ordinary = 5;

enum class Right {
    // On the guild as a whole.
    setCondition,
    advertise,
    review,  // applications, one by one or all at once
    editNotice,
    dissolve,
    leave,
    // On another member.
    appoint,
    removePost,
    abdicate,  // hand the mastership over
    expel,
    replaceMaster,  // one who has long been away
};

bool may(Right, int post, std::optional<int> othersPost = {});

// How many may hold it. Who is appointed to a post with one holder takes his place.
constexpr int holdersOf(int post) {
    return post == tiger ? 5 : post == ordinary ? 1000 : 1;
}

inline constexpr int64_t highestCondition = 1'000'000'000;  // of strength
inline constexpr int mostToDissolve = 10;                   // members
inline constexpr int expulsionsADay = 100;
inline constexpr int longAway = 7 * 24 * 3600;  // after so many seconds a master may be replaced

}  // namespace GuildPosts
