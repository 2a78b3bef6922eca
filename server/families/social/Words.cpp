/*
 * Finds whole words and phrases in what somebody says, by bringing it into small letters with one
 * space around each word and searching for the wanted words with a space on both sides.
 */
#include "server/families/social/Words.h"

#include <algorithm>
#include <cctype>

namespace {

// " how do i get heroes ? "
std::string sentenceOf(std::string_view said) {
    std::string sentence = " ";
    const auto endWord = [&] {
        if (sentence.back() != ' ') sentence += ' ';
    };
    for (const char letter : said) {
        // Bytes above 127 count as letters, so that UTF-8 characters are not torn apart.
        if (std::isalnum(uint8_t(letter)) || letter == '\'' || letter == '-' || uint8_t(letter) > 127)
            sentence += char(std::tolower(uint8_t(letter)));
        else
            endWord();
        // A question mark becomes a word of its own: "Why?!" gives " why ? ".
        if (letter == '?') sentence += "? ";
    }
    endWord();
    return sentence;
}

}  // namespace

bool Words::names(std::string_view said, const Json& words) {
    const std::string sentence = sentenceOf(said);
    return std::ranges::any_of(
        words.items(), [&](const Json& word) { return sentence.find(' ' + word.toText() + ' ') != sentence.npos; });
}

// The order of the rows matters: one without words hides all that follow.
Json Words::rowFor(const Json& rows, std::string_view said) {
    for (const Json& row : rows.items())
        if (row["words"].empty() || names(said, row["words"])) return row["lines"];
    return {};
}
