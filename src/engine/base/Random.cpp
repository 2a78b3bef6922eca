#include "engine/base/Random.h"

#include <random>

Random::Random() {
    std::random_device device;
    state_ = uint64_t(device()) << 32 | device();
}

// SplitMix64. The standard distributions differ between libraries, and battles must replay on every phone.
uint64_t Random::next() {
    uint64_t bits = state_ += 0x9e3779b97f4a7c15;
    bits = (bits ^ (bits >> 30)) * 0xbf58476d1ce4e5b9;
    bits = (bits ^ (bits >> 27)) * 0x94d049bb133111eb;
    return bits ^ (bits >> 31);
}

int64_t Random::between(int64_t a, int64_t b) {
    if (a > b) std::swap(a, b);
    const uint64_t count = uint64_t(b) - uint64_t(a) + 1;
    if (count == 0) return int64_t(next());
    uint64_t bits = next();
    while (bits < -count % count) bits = next();  // the uneven rest would favour small numbers
    return int64_t(uint64_t(a) + bits % count);
}

double Random::real(double low, double high) {
    return low + (high - low) * (double(next() >> 11) * 0x1p-53);
}
