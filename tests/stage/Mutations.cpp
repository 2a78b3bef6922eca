/*
 * Damages copies of a sample with one to three random changes each; all draws come from one
 * generator, so a copy depends on the seed and on those before it.
 */
#include "stage/Mutations.h"

#include <array>

#include "engine/base/Random.h"

namespace {

void mutate(std::string& bytes, Random& random) {
    enum Kind { flip, edgeValue, cutOut, insert, repeat, cutOff };
    constexpr std::array edgeValues{'\x00', '\x01', '\x7f', '\x80', '\xff', '9', '-'};
    // Needs at least one byte, which the caller checks before each change, since cutting can empty
    // the string.
    const auto at = size_t(random.between(0, std::ssize(bytes) - 1));
    const auto length = size_t(random.between(1, 16));
    switch (Kind(random.between(flip, cutOff))) {
    case flip: bytes[at] ^= char(1 << random.between(0, 7)); break;
    case edgeValue: bytes[at] = random.pick(edgeValues); break;
    case cutOut: bytes.erase(at, length); break;
    // Inserts a short run of one byte value: a length of 16 gives 5, one of 1 gives 1.
    case insert: bytes.insert(at, length / 4 + 1, char(random.between(0, 255))); break;
    case repeat: bytes.insert(at, bytes.substr(at, length)); break;
    case cutOff: bytes.resize(at); break;
    }
}

}  // namespace

std::vector<std::string> mutationsOf(std::string_view sample, int count, uint64_t seed) {
    Random random(seed);
    std::vector<std::string> mutations(size_t(count), std::string{sample});
    for (std::string& bytes : mutations)
        for (auto changes = random.between(1, 3); changes > 0 && !bytes.empty(); --changes) mutate(bytes, random);
    return mutations;
}
