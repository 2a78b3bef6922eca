/*
 * Checks that renew() puts a new object in place at once, while the old one lasts out the frame.
 */
#include <gtest/gtest.h>

#include "app/Session.h"
#include "app/TestStage.h"

TEST(Session, ARenewedObjectLastsUntilTheFramesEnd) {
    struct Battle : Mortal {};
    TestStage stage;
    const Weak<Battle> first = renew<Battle>();
    Battle& second = renew<Battle>();
    EXPECT_EQ(&the<Battle>(), &second);
    EXPECT_TRUE(first);
    stage.frame();
    EXPECT_FALSE(first);
}
