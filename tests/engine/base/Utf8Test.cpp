#include <gtest/gtest.h>

#include "engine/base/Utf8.h"

TEST(Utf8, CountsAndCutsByCharacters) {
    const std::string text = "aé关😀";
    EXPECT_TRUE(Utf8::decode(text) == U"aé关😀");
    EXPECT_EQ(Utf8::encode(U"aé关😀"), text);
    EXPECT_EQ(Utf8::length(text), 4u);
    EXPECT_EQ(Utf8::prefix(text, 3), "aé关");
    EXPECT_EQ(Utf8::prefix(text, 9), text);
}

TEST(Utf8, ReplacesEachByteOfWhatIsMalformed) {
    const std::pair<std::string, std::string> cases[] = {
        {"\x80z", "�z"},               // a continuation alone
        {"\xE5\x85", "��"},            // cut off
        {"\xE5z\x85", "�z�"},          // interrupted
        {"\xC0\xAF", "��"},            // a slash, written too long
        {"\xED\xA0\x80", "���"},       // a surrogate
        {"\xF4\x90\x80\x80", "����"},  // beyond the last character
        {"\xFF", "�"},
    };
    for (const auto& [bytes, mended] : cases) EXPECT_EQ(Utf8::encode(Utf8::decode(bytes)), mended);
}
