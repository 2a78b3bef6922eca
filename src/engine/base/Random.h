#pragma once

#include <cstdint>
#include <ranges>
#include <utility>

// Uniform random numbers. The game has one, `the<Random>()`, seeded once; a seed gives the same draws everywhere.
class Random {
public:
    Random();  // seeded by the device
    explicit Random(uint64_t seed) : state_(seed) {}
    void seed(uint64_t seed) { state_ = seed; }

    int64_t between(int64_t a, int64_t b);  // both ends included, in either order
    double real(double low = 0, double high = 1);
    bool chance(double probability) { return real() < probability; }

    // Of a list that is not empty.
    template <std::ranges::random_access_range List>
    auto pick(const List& list) {
        return list[size_t(between(0, std::ranges::ssize(list) - 1))];
    }
    template <std::ranges::random_access_range List>
    void shuffle(List& list) {
        for (auto i = std::ranges::ssize(list) - 1; i > 0; --i) std::swap(list[size_t(i)], list[size_t(between(0, i))]);
    }

private:
    uint64_t next();

    uint64_t state_;
};
