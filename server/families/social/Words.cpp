#include "server/families/social/Words.h"

#include <algorithm>
#include <cctype>
#include <set>

namespace {

std::set<std::string, std::less<>> wordsOf(std::string_view said) {
    std::set<std::string, std::less<>> words;
    std::string word;
    for (const char letter : std::string(said) + ' ') {
        if (letter == '?') words.insert("?");
        if (std::isalnum(uint8_t(letter)) || letter == '\'' || letter == '-' || uint8_t(letter) > 127)
            word += char(std::tolower(uint8_t(letter)));
        else if (!word.empty())
            words.insert(std::exchange(word, {}));
    }
    return words;
}

}  // namespace

Json Words::rowFor(const Json& rows, std::string_view said) {
    const auto words = wordsOf(said);
    for (const Json& row : rows.items())
        if (row["words"].empty() ||
            std::ranges::any_of(row["words"].items(), [&](const Json& word) { return words.contains(word.toText()); }))
            return row["lines"];
    return {};
}
