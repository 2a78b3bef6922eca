/*
 * Runs each input check over strings it must accept and strings it must refuse, then compares the
 * percent-encoding of one mixed string. The table pairs a function pointer with its two lists, so
 * a new case is one more string.
 */
#include <gtest/gtest.h>

#include "rules/protocol/InputChecks.h"

TEST(InputChecks, PassAndFailWhatTheAccountScreensAreTyped) {
    using namespace ComFunc;
    const struct {
        bool (*check)(std::string_view);
        std::vector<std::string_view> passing, failing;
    } cases[]{
        {isRightEmail,
         {"ab@c.d", "liu_bei.1@shu-han .a.b.c"},
         {"", "a@c.d", "@shu.cn", "abc.def", "a-b@c.d", "a+b@c.d", "ab@cde", "ab@.c.d", "ab@c.d.", "ab@c..d",
          "ab@c@d.e", "ab@a.b.c.d.e", "abcde@"}},
        {isRightPassWord, {"!23456", "~23456789012345"}, {"12345", "1234567890123456", "123 456", "12345\xC3\xA9"}},
        {twIsRightNum, {"912345678"}, {"", "91234567", "9123456789", "812345678", "+91234567", "91234 678"}},
        {hkIsRightNum, {"51234567", "61234567", "91234567"}, {"21234567", "912345678", "6123-567"}},
        {mcIsRightNum, {"61234567"}, {"51234567"}},
    };
    for (const auto& [check, passing, failing] : cases) {
        for (const std::string_view text : passing) EXPECT_TRUE(check(text)) << text;
        for (const std::string_view text : failing) EXPECT_FALSE(check(text)) << text;
    }
    // A space becomes a plus, so a real plus has to be escaped as %2B. The lone byte 0xE5 is
    // escaped by itself.
    EXPECT_EQ(encodeURI("aZ9.- _~%+\xE5"), "aZ9.-+%5F%7E%25%2B%E5");
}
