/*
 * Enciphers a text as 32-bit words, the last of which holds its length in bytes. Both directions
 * share `mix`: deciphering goes through rounds and words backwards and subtracts what enciphering
 * added, then tests the length word against the number of words.
 */
#include "engine/base/Xxtea.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <vector>

namespace {

static_assert(std::endian::native == std::endian::little);

using Words = std::vector<uint32_t>;
constexpr uint32_t delta = 0x9e3779b9;

Words wordsOf(std::string_view bytes, size_t count) {
    Words words(count);
    if (!bytes.empty()) std::memcpy(words.data(), bytes.data(), std::min(bytes.size(), count * 4));
    return words;
}

std::string bytesOf(const Words& words, size_t count) {
    return {reinterpret_cast<const char*>(words.data()), count};
}

size_t wordsFor(size_t length) {
    // Data words plus the length word: 0 to 4 bytes give 2 words, 5 bytes give 3.
    return std::max<size_t>((length + 3) / 4, 1) + 1;
}

uint32_t roundsFor(const Words& words) {
    // Short texts take more rounds: 2 words get 32, and 53 words or more get 6.
    return uint32_t(6 + 52 / words.size());
}

// What a round adds to the word at `at`, from its two neighbours.
uint32_t mix(const Words& words, size_t at, uint32_t sum, const Words& key) {
    // The neighbours wrap around: the first word's left one is the last word.
    const uint32_t z = words[at ? at - 1 : words.size() - 1], y = words[at + 1 < words.size() ? at + 1 : 0];
    return ((z >> 5 ^ y << 2) + (y >> 3 ^ z << 4)) ^ ((sum ^ y) + (key[(at ^ sum >> 2) & 3] ^ z));
}

}  // namespace

std::string xxteaEncipher(std::string_view plain, std::string_view key) {
    const Words keyWords = wordsOf(key, 4);
    Words words = wordsOf(plain, wordsFor(plain.size()));
    words.back() = uint32_t(plain.size());
    for (uint32_t round = 1; round <= roundsFor(words); ++round)
        for (size_t at = 0; at < words.size(); ++at) words[at] += mix(words, at, round * delta, keyWords);
    return bytesOf(words, words.size() * 4);
}

std::optional<std::string> xxteaDecipher(std::string_view enciphered, std::string_view key) {
    if (enciphered.size() < 8 || enciphered.size() % 4 != 0) return {};
    const Words keyWords = wordsOf(key, 4);
    Words words = wordsOf(enciphered, enciphered.size() / 4);
    for (uint32_t round = roundsFor(words); round > 0; --round)
        for (size_t at = words.size(); at-- > 0;) words[at] -= mix(words, at, round * delta, keyWords);
    // Three words, for example, can only hold a length of 5 to 8; anything else is refused before
    // `bytesOf` takes it as a size.
    if (wordsFor(words.back()) != words.size()) return {};
    return bytesOf(words, words.back());
}
