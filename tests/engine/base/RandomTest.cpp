/*
 * Checks the random numbers for repeatable values from a seed and for even spread. The seeds are
 * fixed, so the tolerances can't fail by chance.
 */
#include <gmock/gmock.h>

#include "engine/base/Random.h"

// Saved battles replay only as long as this holds. The values are the algorithm's published ones.
TEST(Random, ASeedGivesTheSameDrawsEverywhere) {
    Random random(0);
    // The full range holds 2^64 values, so the draw comes out unreduced.
    EXPECT_EQ(uint64_t(random.between(INT64_MIN, INT64_MAX)), 0xe220a8397b1dcdaf);
    EXPECT_EQ(uint64_t(random.between(INT64_MIN, INT64_MAX)), 0x6e789e6aa1b965f4);
}

TEST(Random, DrawsEvenlyWithBothEnds) {
    Random random(1);
    std::map<int64_t, int> counts;
    int hits = 0;
    for (int i = 0; i < 5000; ++i) {
        // The ends may come in either order; five values share 5000 draws.
        ++counts[random.between(2, -2)];
        hits += random.chance(0.2);
        const double real = random.real(-3, -1);
        ASSERT_TRUE(real >= -3 && real < -1 && random.chance(1) && !random.chance(0));
    }
    // Counted before the loop below, whose lookups would add missing values.
    EXPECT_EQ(counts.size(), 5);
    for (int value = -2; value <= 2; ++value) EXPECT_NEAR(counts[value], 1000, 100);
    EXPECT_NEAR(hits, 1000, 100);
}

TEST(Random, ShufflesIntoEveryOrderAlike) {
    Random random(1);
    std::map<std::string, int> counts;
    for (int i = 0; i < 12000; ++i) {
        std::string cards = "abc";
        random.shuffle(cards);
        ++counts[cards];
    }
    // Three cards have 3! = 6 orders, each expected 12000 / 6 = 2000 times.
    EXPECT_EQ(counts.size(), 6);
    for (const auto& [order, count] : counts) EXPECT_NEAR(count, 2000, 150) << order;
}
