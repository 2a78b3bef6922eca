/*
 * Compares the digests and the cipher with known results, then checks that deciphering gives back
 * the text for the right key and bytes and nothing at all otherwise.
 */
#include <gtest/gtest.h>

#include "engine/base/Digest.h"
#include "engine/base/Xxtea.h"
#include "stage/Mutations.h"

using namespace std::string_literals;

TEST(Digest, MatchesThePublishedValues) {
    EXPECT_EQ(md5Hex({}), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(md5Hex("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(md5Hex("\0"s), "93b885adfe0da089cdf634904fd59f71");
    EXPECT_EQ(sha1Hex("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
}

// The empty text is two zero words, which with a zero key is the cipher's first published vector.
TEST(Xxtea, MatchesThePublishedVector) {
    EXPECT_EQ(xxteaEncipher("", ""), "\xab\x04\x37\x05\x80\x8c\x5d\x57");
}

TEST(Xxtea, RestoresTextsOfEveryLengthWithItsKeyOnly) {
    // The text grows byte by byte up to 69, so it ends at every position within a 32-bit word. Its
    // first byte is zero, and later ones go above 127.
    for (std::string text; text.size() < 70; text += char(text.size() * 37)) {
        const std::string enciphered = xxteaEncipher(text, "0123456789abcdef");
        EXPECT_EQ(xxteaDecipher(enciphered, "0123456789abcdef"), text);
        EXPECT_EQ(xxteaDecipher(enciphered, "0123456789abcdeX"), std::nullopt);
    }
}

TEST(Xxtea, RefusesDamagedBytes) {
    const std::string sample = xxteaEncipher(R"({"1_card": {"name": "Liu Bei"}})", "key");
    // A mutation may happen to equal the sample, and only then may it decipher.
    for (const std::string& bytes : mutationsOf(sample, 2000))
        EXPECT_EQ(xxteaDecipher(bytes, "key").has_value(), bytes == sample);
}
