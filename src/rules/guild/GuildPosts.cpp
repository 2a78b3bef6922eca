/*
 * Answers whether a post may use a right by looking it up in one table of post ranges; a right
 * without a row is refused.
 */
#include "rules/guild/GuildPosts.h"

#include <iterator>

namespace {

using GuildPosts::Right;

struct Row {
    Right right;
    int fromPost, toPost;                      // who has it
    int othersFromPost = 0, othersToPost = 0;  // over whom; 0: it concerns no other member
};

constexpr Row rights[]{
    {Right::setCondition, 1, 2},
    {Right::advertise, 1, 2},
    {Right::review, 1, 3},
    {Right::editNotice, 1, 3},
    {Right::dissolve, 1, 1},
    {Right::leave, 2, 5},
    {Right::appoint, 1, 1, 2, 5},
    {Right::removePost, 1, 1, 2, 4},
    {Right::abdicate, 1, 1, 2, 2},
    {Right::expel, 1, 2, 5, 5},
    {Right::replaceMaster, 2, 2, 1, 1},
};

}  // namespace

bool GuildPosts::may(Right right, int post, std::optional<int> othersPost) {
    // The first row for the right decides, so a second one would have no effect. The other
    // member's post must be given exactly when the row has a range for it: post 2 may expel post
    // 5, but not post 4, and not with none given.
    for (const Row& row : rights)
        if (row.right == right)
            return post >= row.fromPost && post <= row.toPost && othersPost.has_value() == (row.othersFromPost > 0) &&
                   (!othersPost || (*othersPost >= row.othersFromPost && *othersPost <= row.othersToPost));
    return false;
}
